/*
 * Turns the wish to attack a unit into a command, unless the attack would expose the hero. The
 * kind of target decides which check applies; for ordinary targets, the place from which the hero
 * would strike is estimated and compared with the ring and the enemy turrets. A refused attack is
 * also stopped if it is already under way.
 */
import type { BotWorld } from '#core/bots/agent/bot-world';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { staysInRing } from '#core/bots/awareness/places/ring-sense';
import { hasDurableTurretCover, isStructureSafeToHit } from '#core/bots/turrets/turret-cover';
import { dist, distSq } from '#core/kernel/geometry';
import { turretThreatRadius } from '#core/lanes/structures/turret-reach';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/**
 * All bots attack through this function. It avoids repeating the current order and attacking within range
 * of a dangerous turret.
 */
export function issueAttackUnitIfNeeded(world: BotWorld, hero: Unit, targetId: number): void {
  const target = world.getUnit(targetId);
  if (!target?.alive) return;
  const memory = botMemory(hero);
  const isAttacking = hero.autoAttack.targetId === targetId;
  // Neutral units and heroes committed to a dive skip the danger check. It comes last because it
  // may go through all structures.
  if (
    hero.team !== 'neutral' &&
    world.timeSec >= memory._diveCommitUntil &&
    isUnderFire(world, hero, target)
  ) {
    // Stops only an attack on this target; other orders continue.
    if (isAttacking) world.applyUnitCommand(hero, { type: 'Stop' });
    return;
  }
  // A hero that still has waypoints gets the order again, even if it already has this target.
  if (isAttacking && hero.moveWaypoints.length === 0) return;
  memory._lastAttackMoveAt = world.timeSec;
  world.applyUnitCommand(hero, { type: 'AttackUnit', targetId });
}

/** The nexus may always be attacked, and allies are never attacked. */
export function isUnderFire(world: BotWorld, hero: Unit, target: Unit): boolean {
  if (target.kind === 'nexus' || target.team === hero.team) return false;
  if (target.kind === 'turret') return !isStructureSafeToHit(world, hero, target);
  return leadsIntoFire(world, hero, target);
}

const SPOT_MARGIN = 15;
const TURRET_MARGIN = 45;

/**
 * Whether the hero would have to attack from, or walk through, the range of a turret that would shoot at
 * it, or leave the shrinking ring.
 */
function leadsIntoFire(world: World, hero: Unit, target: Unit): boolean {
  const distance = dist(hero.x, hero.y, target.x, target.y);
  // Measured between centres, hence both radii.
  const reach = hero.stats.range + hero.radius + target.radius;
  let spotX = hero.x;
  let spotY = hero.y;
  // A hero well within reach attacks from where it stands, and the ring is not checked. The second
  // condition prevents a division by zero.
  if (distance > reach - 10 && distance > 0.0001) {
    // The spot lies on the line to the target, slightly inside reach. With a reach of 560 and a
    // distance of 800, the share is 545 / 800, so the hero stops 545 from the target.
    const share = Math.max(0, reach - SPOT_MARGIN) / distance;
    spotX = target.x + (hero.x - target.x) * share;
    spotY = target.y + (hero.y - target.y) * share;
    if (!staysInRing(world, spotX, spotY, 0)) return true;
  }
  // The walk is sampled at its middle and its end. If the hero stays put, both are its own
  // position.
  const midX = (hero.x + spotX) / 2;
  const midY = (hero.y + spotY) / 2;
  const { allStructures } = world;
  for (let i = 0; i < allStructures.length; i++) {
    const turret = allStructures[i]!;
    if (turret.kind !== 'turret' || !turret.alive || turret.team === hero.team) continue;
    const threat = turretThreatRadius(turret, hero.radius, TURRET_MARGIN);
    const threatSq = threat * threat;
    const isReached =
      distSq(turret.x, turret.y, spotX, spotY) <= threatSq ||
      distSq(turret.x, turret.y, midX, midY) <= threatSq;
    if (!isReached) continue;
    // Cover does not help once the turret has chosen this hero.
    if (turret.turretData?.currentTargetId === hero.id) return true;
    if (!hasDurableTurretCover(world, hero.team as PlayTeam, turret, hero)) return true;
  }
  return false;
}
