import { isPointUnderEnemyTurretUnsafe } from '#core/bots/behaviours/toolkit/turret-safety';
import { hasMinionCoverAtTurret } from '#core/lanes/structures/turret-threat';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Whether turrets let a bot through. */

/** Whether the team's minions draw the turret's fire for a while; a melee hero, who has to stay, asks for more. */
export function hasDurableTurretCover(world: World, team: PlayTeam, turret: Unit, hero?: Unit): boolean {
  return hasMinionCoverAtTurret(world.spatialHash, team, turret, hero?.stats.rangeType === 'melee');
}

/** Bots on the move keep farther away than those that only judge a point. */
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

/** Whether the hero may attack the structure now; inhibitors and nexuses do not shoot. */
export function isStructureSafeToHit(world: World, hero: Unit, structure: Unit): boolean {
  if (structure.kind !== 'turret') return true;
  const team = hero.team === 'red' ? 'red' : 'blue';
  if (structure.turretData?.currentTargetId === hero.id) return false;
  return hasDurableTurretCover(world, team, structure, hero);
}
