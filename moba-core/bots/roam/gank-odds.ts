import { countWithin } from '#core/bots/awareness/enemies/heroes-around';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { armorDamageFactor } from '#core/bots/fight/attack-damage';
import { wayToNextCamp } from '#core/bots/jungle/jungle-camps';
import { estimateSkillDamage } from '#core/bots/skills/skill-damage';
import { getKitSkillRecord, isSkillReady } from '#core/bots/skills/skills';
import { findNearestOwnTurret } from '#core/bots/turrets/own-turrets';
import { hasSmite } from '#core/content/items/shop';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { clamp, dist } from '#core/kernel/geometry';
import { turretReach } from '#core/lanes/structures/turret-reach';
import { type PlayTeam, SKILL_KEYS } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The information used to evaluate a gank. */
export interface GankScene {
  readonly world: World;
  /** The hero who starts the gank. */
  readonly hero: Unit;
  readonly tier: BotDifficultyProfile;
  readonly tactical: TacticalMap;
  readonly allies: readonly Unit[];
}

/**
 * Minimum odds. Leaving other work requires better odds, and more so for longer distances; a jungler
 * without other work accepts less.
 */
const LEAST_ODDS = { idle: 0.55, busy: 0.65, perWay: 1 / 10000 };

/** A target with less health will recall before a distant ganker arrives. */
const LEAVING_HEALTH = 0.45;
const FAR = 2800;

export function isGankWorthTheWay(scene: GankScene, target: Unit): boolean {
  const { world, hero } = scene;
  const way = dist(hero.x, hero.y, target.x, target.y);
  if (way > FAR && healthRatio(target) < LEAVING_HEALTH) return false;
  return estimateGankOdds(scene, target) >= leastOdds(world, hero, way);
}

function leastOdds(world: World, hero: Unit, way: number): number {
  const { idle, busy, perWay } = LEAST_ODDS;
  const isIdle = hasSmite(hero) && wayToNextCamp(world, hero) === Number.POSITIVE_INFINITY;
  return isIdle ? idle : busy + perWay * way;
}

const HELPER = { range: 1500, health: 0.4 };
/** Limits how long a target that has noticed the ganker can be attacked while fleeing. */
const CHASE = { leastSec: 1, mostSec: 7, controlSec: 1, flashSec: 1.5, attackShare: 0.5 };
/** Each enemy near the target reduces the attackers' time by this share. */
const GUARD = { range: 1200, share: 0.3 };

/**
 * Expected damage to the target before it reaches its turret, as a share of its health. From 1 on, a kill
 * is expected.
 */
function estimateGankOdds(scene: GankScene, target: Unit): number {
  const { world, hero, tactical, allies } = scene;
  let chaseSec = wayToShelter(world, target) / Math.max(1, target.stats.ms);
  if (!tactical.isEnemyFlashOnCd(target.id, world.timeSec)) chaseSec -= CHASE.flashSec;
  let burst = 0;
  let damagePerSec = 0;
  for (const ally of allies) {
    if (ally !== hero && !isHelper(ally, target)) continue;
    burst += readySkillDamage(scene, ally, target);
    damagePerSec += ally.stats.ad * ally.stats.as * armorDamageFactor(ally, target);
    if (getBotHeroProfile(ally.heroId ?? '').hasHardCc) chaseSec += CHASE.controlSec;
  }
  const attackSec = CHASE.attackShare * clamp(chaseSec, CHASE.leastSec, CHASE.mostSec);
  return (burst + damagePerSec * attackSec) / (target.hp * (1 + GUARD.share * countGuards(scene, target)));
}

function isHelper(ally: Unit, { x, y }: Unit): boolean {
  return ally.alive && healthRatio(ally) >= HELPER.health && dist(ally.x, ally.y, x, y) <= HELPER.range;
}

function countGuards({ world, tactical }: GankScene, target: Unit): number {
  const seen = world.heroes.filter(
    (enemy) =>
      enemy !== target && enemy.team === target.team && world.isUnitVisibleToTeam(tactical.team, enemy),
  );
  return countWithin(seen, target, GUARD.range);
}

/** How far a hero must run to reach the protection of a turret. */
export function wayToShelter(world: World, target: Unit): number {
  const turret = findNearestOwnTurret(world, target.team as PlayTeam, target);
  if (!turret) return Number.POSITIVE_INFINITY;
  return Math.max(0, dist(turret.x, turret.y, target.x, target.y) - turretReach(turret, target.radius));
}

function readySkillDamage({ world, tier }: GankScene, attacker: Unit, target: Unit): number {
  let damage = 0;
  for (const slot of SKILL_KEYS) {
    if (!isSkillReady(world, attacker, slot)) continue;
    const record = getKitSkillRecord(attacker, slot);
    damage += estimateSkillDamage(attacker, target, attacker.skills![slot], record, tier);
  }
  return damage;
}
