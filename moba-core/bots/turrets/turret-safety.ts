import { turretReach } from '#core/lanes/structures/turret-reach';
import { isPointThreatenedByEnemyTurret } from '#core/lanes/structures/turret-threat';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';
import { STRUCTURE_VISION_RADIUS } from '#core/vision/vision-config';

/** Whether an enemy turret that nobody draws fire from reaches the point. */
export function isPointUnderEnemyTurretUnsafe(
  world: World,
  team: PlayTeam,
  x: number,
  y: number,
  margin = 70,
): boolean {
  return isPointThreatenedByEnemyTurret(world.allStructures, world.spatialHash, team, x, y, margin);
}

/** Distance from an enemy turret at which a hero may stand still for long: out of its reach and its sight. */
export function turretSafeDistance(turret: Unit, unitRadius: number): number {
  return Math.max(STRUCTURE_VISION_RADIUS + 420, turretReach(turret, unitRadius) + 560);
}
