import type { BotWorld } from '#core/bots/agent/bot-world';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { isInTurretReach, turretAttackRange, turretReach } from '#core/lanes/structures/turret-reach';
import { computeTurretDamageToMinion } from '#core/lanes/structures/turret-shots';
import {
  COVER_MINIONS,
  COVER_SHOTS,
  hasMinionCoverAtTurret,
  isPointThreatenedByEnemyTurret,
} from '#core/lanes/structures/turret-threat';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';
import { STRUCTURE_VISION_RADIUS } from '#core/vision/vision-config';

/** Whether turrets allow a bot to pass or attack. */

/**
 * Whether the team's minions keep the turret busy for a while; melee heroes, who must stay longer, require
 * more.
 */
export function hasDurableTurretCover(world: World, team: PlayTeam, turret: Unit, hero?: Unit): boolean {
  return hasMinionCoverAtTurret(world.spatialHash, team, turret, hero?.stats.rangeType === 'melee');
}

/** Whether the point is in range of an enemy turret without another target. */
export function isPointUnderEnemyTurretUnsafe(
  world: World,
  team: PlayTeam,
  x: number,
  y: number,
  margin = 70,
): boolean {
  return isPointThreatenedByEnemyTurret(world.allStructures, world.spatialHash, team, x, y, margin);
}

/**
 * The distance from an enemy turret at which a hero can stay for a long time: outside its range and vision.
 */
export function turretSafeDistance(turret: Unit, unitRadius: number): number {
  return Math.max(STRUCTURE_VISION_RADIUS + 420, turretReach(turret, unitRadius) + 560);
}

/** Extra distance for moving heroes. */
const WALKING_ALLOWANCE = 40;

export function isPointUnderUnsafeEnemyTurret(
  world: World,
  team: PlayTeam,
  x: number,
  y: number,
  margin = 70,
): boolean {
  return isPointUnderEnemyTurretUnsafe(world, team, x, y, margin + WALKING_ALLOWANCE);
}

/** Whether the hero may attack the structure now. Inhibitors and nexuses do not shoot. */
export function isStructureSafeToHit(world: BotWorld, hero: Unit, structure: Unit): boolean {
  if (structure.kind !== 'turret') return true;
  const team = hero.team === 'red' ? 'red' : 'blue';
  const { _turretEscapeUntil, _turretNoReenterUntil } = botMemory(hero);
  if (world.timeSec < _turretEscapeUntil || structure.turretData?.currentTargetId === hero.id) return false;
  return world.timeSec < _turretNoReenterUntil
    ? hasStrongCover(world, team, structure)
    : hasDurableTurretCover(world, team, structure, hero);
}

const PIONEER_MARGIN = 30;

/** A hero that just escaped from a turret only returns behind several healthy minions. */
function hasStrongCover({ spatialHash, ai }: BotWorld, team: PlayTeam, turret: Unit): boolean {
  const around = ai.spatialScratch;
  const reach = turretAttackRange(turret) + PIONEER_MARGIN;
  const count = spatialHash.queryRadius(turret.x, turret.y, reach, around);
  let minions = 0;
  for (let i = 0; i < count; i++) {
    const unit = around[i]!;
    if (!unit.alive || unit.team !== team) continue;
    if (unit.summonData?.siegePioneer) return true;
    if (unit.kind !== 'minion' || !isInTurretReach(turret, unit)) continue;
    if (unit.hp > COVER_SHOTS * computeTurretDamageToMinion(turret, unit)) minions++;
  }
  return minions >= COVER_MINIONS;
}
