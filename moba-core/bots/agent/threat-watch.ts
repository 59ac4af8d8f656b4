import type { BotSeat } from '#core/bots/agent/bot-seat';
import { canHeroSeePoint } from '#core/bots/awareness/enemies/perception';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { distSq } from '#core/kernel/geometry';
import { turretThreatRadius } from '#core/lanes/structures/turret-reach';
import type { Missile } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/**
 * Situations in which a bot decides before its next regular turn. Checked every tick for every seat, so
 * nothing is allocated.
 */

const MISSILE_RADIUS = 1050;
const ZONE_MARGIN = 320;
const TURRET_MARGIN = 140;
const FINISH_CHANNEL_HEALTH = 0.22;

export function hasSkillshotInFlight({ primitives }: World): boolean {
  const { missiles } = primitives;
  for (let i = 0; i < missiles.length; i++) if (isSkillshot(missiles[i]!)) return true;
  return false;
}

/** Homing missiles and turret shots cannot be dodged. */
function isSkillshot({ alive, kind, isTurretShot }: Missile): boolean {
  return alive && kind !== 'homing' && !isTurretShot;
}

/**
 * Whether another unit's skillshot is near the hero and visible. A healthy hero finishes its channel
 * instead of reacting.
 */
export function isMissileNear(world: World, { team }: BotSeat, hero: Unit): boolean {
  if (!hero.alive) return false;
  if (hero.channelState?.kind === 'ability' && healthRatio(hero) > FINISH_CHANNEL_HEALTH) return false;
  const { missiles } = world.primitives;
  for (let i = 0; i < missiles.length; i++) {
    const missile = missiles[i]!;
    if (missile.team === team || !isSkillshot(missile)) continue;
    if (distSq(hero.x, hero.y, missile.x, missile.y) > MISSILE_RADIUS * MISSILE_RADIUS) continue;
    if (canHeroSeePoint(world, hero, missile)) return true;
  }
  return false;
}

/** Whether the hero is in or near a visible area created by another unit. */
export function isZoneNear(world: World, { team }: BotSeat, hero: Unit): boolean {
  const { areas } = world.primitives;
  for (let i = 0; i < areas.length; i++) {
    const area = areas[i]!;
    if (!area.alive || area.team === team || area.targetFilter === 'ally') continue;
    const reach = area.radius + ZONE_MARGIN;
    if (distSq(hero.x, hero.y, area.x, area.y) > reach * reach) continue;
    if (canHeroSeePoint(world, hero, area)) return true;
  }
  return false;
}

/** Whether the hero is recalling or within range of an enemy turret. */
export function isInDanger(world: World, seat: BotSeat, hero: Unit): boolean {
  if (seat.retreating || seat.recallReposition || hero.channelState?.kind === 'recall') return true;
  const structures = world.allStructures;
  for (let i = 0; i < structures.length; i++) {
    const turret = structures[i]!;
    if (turret.kind !== 'turret' || !turret.alive || turret.team === seat.team) continue;
    if (turret.turretData?.currentTargetId === hero.id) return true;
    const reach = turretThreatRadius(turret, hero.radius, TURRET_MARGIN);
    if (distSq(hero.x, hero.y, turret.x, turret.y) <= reach * reach) return true;
  }
  return false;
}
