import { getMotionClearance } from '#core/combat/unit-motions';
import { dist } from '#core/kernel/geometry';
import type { PrimitiveRecords, TerrainRingWall, TerrainRingWallSpec } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import { isSmallMotionUnit } from '#core/model/unit-kinds';
import type { PrimCtx } from '#core/model/world-contexts';
import { NAV_HERO_CLEARANCE } from '#core/navigation/nav-constants';

// Temporary ring-shaped walls in the navigation grid that trap the units inside.

/** Gap left between a unit that was moved and the wall. */
const EJECT_GAP = 8;
const MIN_INWARD_RADIUS = 50;
/** Units up to this far outside the wall are still pulled inside. */
const CATCH_MARGIN = 10;
/** Units within this distance of the wall replan their paths. */
const REPLAN_MARGIN = 100;

export function spawnTerrainRingWall(
  prims: PrimitiveRecords,
  ctx: PrimCtx,
  spec: TerrainRingWallSpec,
): TerrainRingWall {
  const { cx, cy, innerR, thickness, blockedTeam, ownerId, team, key } = spec;
  const wall: TerrainRingWall = {
    id: prims.ids.nextRecordId++,
    navObstacleId: ctx.navGrid.addDynamicCircleWall(cx, cy, innerR, thickness, blockedTeam, true, false),
    ownerId,
    team,
    blockedTeam,
    key,
    cx,
    cy,
    innerR,
    thickness,
    expireAt: ctx.timeSec + spec.durationSec,
  };
  prims.terrainWalls.push(wall);
  const inwardRadius =
    spec.ejectInwardRadius ?? Math.max(MIN_INWARD_RADIUS, innerR - NAV_HERO_CLEARANCE - EJECT_GAP);
  for (let i = 0; i < ctx.units.length; i++) {
    const unit = ctx.units[i] as Unit;
    if (isCaughtBy(wall, unit)) moveOutOfWall(ctx, wall, unit, inwardRadius);
  }
  invalidatePaths(ctx, wall);
  return wall;
}

/** Returns whether a wall with that id existed. */
export function removeTerrainWall(prims: PrimitiveRecords, ctx: PrimCtx, id: number): boolean {
  const index = prims.terrainWalls.findIndex((wall) => wall.id === id);
  const wall = prims.terrainWalls[index];
  if (!wall) return false;
  ctx.navGrid.removeDynamicObstacle(wall.navObstacleId);
  prims.terrainWalls.splice(index, 1);
  invalidatePaths(ctx, wall);
  return true;
}

export function stepTerrainWalls(prims: PrimitiveRecords, ctx: PrimCtx): void {
  for (let i = prims.terrainWalls.length - 1; i >= 0; i--) {
    const wall = prims.terrainWalls[i];
    if (wall && wall.expireAt <= ctx.timeSec) removeTerrainWall(prims, ctx, wall.id);
  }
}

function isCaughtBy(wall: TerrainRingWall, unit: Unit): boolean {
  if (!unit.alive || unit.monsterData?.isEpic) return false;
  if (wall.blockedTeam !== 'all' && unit.team !== wall.blockedTeam) return false;
  switch (unit.kind) {
    case 'turret':
    case 'inhibitor':
    case 'nexus':
    case 'ward':
      return false;
    default:
      return true;
  }
}

/** Moves a unit that overlaps the wall inside the ring, or outside it if it stands at the outer edge. */
function moveOutOfWall(ctx: PrimCtx, wall: TerrainRingWall, unit: Unit, inwardRadius: number): void {
  const { cx, cy, innerR } = wall;
  const outerR = innerR + wall.thickness;
  const clearance = getMotionClearance(unit);
  const distance = dist(cx, cy, unit.x, unit.y);
  if (distance < innerR - clearance || distance > outerR + clearance) return;
  const radius = distance <= outerR + CATCH_MARGIN ? inwardRadius : outerR + clearance + EJECT_GAP;
  const isAtCentre = distance <= 1e-4;
  const dirX = isAtCentre ? 1 : (unit.x - cx) / distance;
  const dirY = isAtCentre ? 0 : (unit.y - cy) / distance;
  const x = cx + dirX * radius;
  const y = cy + dirY * radius;
  const point = ctx.navGrid.clampToWalkable(x, y, unit.team, isSmallMotionUnit(unit));
  unit.x = point.x;
  unit.y = point.y;
}

function invalidatePaths(ctx: PrimCtx, wall: TerrainRingWall): void {
  ctx.onInvalidatePaths(wall.blockedTeam, wall.cx, wall.cy, wall.innerR + wall.thickness + REPLAN_MARGIN);
}
