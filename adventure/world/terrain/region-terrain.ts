/*
 * Answers how high the ground is and where a figure may stand. A region's terrain is built from
 * its layout on first use and then kept: a grid of heights, and circles for whatever blocks the
 * way. Both lookups go through getRegionTerrain, so ids with and without a prefix share one
 * terrain. Moving figures are clamped to the rim first, then pushed out of obstacles, and only
 * then given the height of the ground.
 */
import { STAGE_ARENA_RADIUS, stageArenaPillars } from '#adventure/common/arena-geometry';
import { isRegionId, type RegionId } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import { landformHeight } from '#adventure/world/terrain/landform';
import { regionLayouts } from '#adventure/world/terrain/region-layouts';
import { placeRegionProps } from '#adventure/world/terrain/region-props';
import { hypot } from '#core/kernel/deterministic-math';
import { clamp01, lerp } from '#core/kernel/geometry';
import type { ScenePoint } from '#core/sessions/arena-scene';

export interface TerrainObstacle extends Readonly<ScenePoint> {
  readonly r: number;
}

export interface RegionTerrain {
  /** Number of samples along each side. */
  readonly gridSize: number;
  readonly halfSize: number;
  /** In rows along x, starting at (-halfSize, -halfSize). */
  readonly heightsCm: ArrayLike<number>;
  readonly playableRadius: number;
  readonly obstacles: readonly TerrainObstacle[];
}

export interface GroundPoint extends ScenePoint {
  groundY: number;
  /** Whether the requested point was blocked. */
  blocked: boolean;
}

export const PLAYER_RADIUS = 0.75;

const GRID_SIZE = 121;
/**
 * Keeps the limit positive for a figure nearly as wide as the region or wider.
 */
const LEAST_PLAYABLE_RADIUS = 8;
const ON_CENTRE = 0.0001;

/**
 * A flat floor needs just one sample: with a gridSize of 1, every index in the height lookup
 * becomes 0. All arenas share this object.
 */
const ARENA_FLOOR: RegionTerrain = {
  gridSize: 1,
  halfSize: 40,
  heightsCm: [0],
  playableRadius: STAGE_ARENA_RADIUS,
  obstacles: stageArenaPillars,
};

/** Regions are added when they are first used. */
const terrains = new Map<string, RegionTerrain>(
  ['arena_jade', 'arena_flame', 'arena_celestial'].map((id) => [id, ARENA_FLOOR]),
);

/** By region id or map id. */
export function getRegionTerrain(id: string): RegionTerrain | undefined {
  const known = terrains.get(id);
  if (known) return known;
  const bareId = id.replace(/^(world|stage)_/, '');
  // The terrain is stored only after it has been built. Code that runs during the build must
  // therefore use landformHeight, since sampleRegionHeight would start the same build again
  // without end.
  if (isRegionId(bareId) && !terrains.has(bareId)) terrains.set(bareId, buildTerrain(bareId));
  return terrains.get(bareId);
}

/** Outside the map, returns the height at its edge. */
export function sampleRegionHeight(id: string, x: number, z: number): number {
  const terrain = getRegionTerrain(id);
  if (!terrain) return 0;
  const { gridSize, halfSize, heightsCm } = terrain;
  const last = gridSize - 1;
  const gx = clamp01((x + halfSize) / (2 * halfSize)) * last;
  const gz = clamp01((z + halfSize) / (2 * halfSize)) * last;
  const west = Math.floor(gx);
  const east = Math.min(last, west + 1);
  const row = Math.floor(gz);
  const north = row * gridSize;
  const south = Math.min(last, row + 1) * gridSize;
  // Blends the four samples around the point. With 200 cm and 240 cm to the west and east and gx
  // at 3.25, this side gives 210 cm. On the far edge, east and south fall back to the last sample.
  const alongNorth = lerp(heightsCm[north + west] ?? 0, heightsCm[north + east] ?? 0, gx - west);
  const alongSouth = lerp(heightsCm[south + west] ?? 0, heightsCm[south + east] ?? 0, gx - west);
  return lerp(alongNorth, alongSouth, gz - row) * 0.01;
}

/** The nearest position that is free for a figure with this radius. */
export function clampToRegion(
  id: string,
  x: number,
  z: number,
  radius = PLAYER_RADIUS,
  ignoreObstacles = false,
): GroundPoint {
  const point = { x, z, groundY: 0, blocked: false };
  const terrain = getRegionTerrain(id);
  if (!terrain) return point;
  // The rim holds back the figure's edge, not its centre, and applies to flying figures too.
  const limit = Math.max(LEAST_PLAYABLE_RADIUS, terrain.playableRadius - radius);
  const fromCentre = hypot(x, z);
  if (fromCentre > limit) {
    point.x *= limit / fromCentre;
    point.z *= limit / fromCentre;
    point.blocked = true;
  }
  // One pass is enough for a player if obstacles are at least two player radii apart: pushed to
  // the edge of one, the player cannot overlap another.
  if (!ignoreObstacles) for (const obstacle of terrain.obstacles) pushOut(point, obstacle, radius);
  point.groundY = sampleRegionHeight(id, point.x, point.z);
  return point;
}

function pushOut(point: GroundPoint, obstacle: TerrainObstacle, radius: number): void {
  const dx = point.x - obstacle.x;
  const dz = point.z - obstacle.z;
  const clearance = obstacle.r + radius;
  if (dx * dx + dz * dz >= clearance * clearance) return;
  const distance = hypot(dx, dz);
  // On the centre there is no direction to push in, and dividing by 0 would give NaN, so the point
  // leaves along x.
  const isOnCentre = distance <= ON_CENTRE;
  // With an obstacle of radius 1.6 at x = 10 and a figure of radius 0.75 at x = 11 on the same z,
  // the clearance is 2.35 and x becomes 12.35.
  point.x = obstacle.x + (isOnCentre ? clearance : (dx / distance) * clearance);
  point.z = obstacle.z + (isOnCentre ? 0 : (dz / distance) * clearance);
  point.blocked = true;
}

function buildTerrain(regionId: RegionId): RegionTerrain {
  const { halfSize, playableRadius } = worldRegions[regionId];
  const layout = regionLayouts[regionId];
  const along = (index: number) => lerp(-halfSize, halfSize, index / (GRID_SIZE - 1));
  // Index 122 is column 1 of row 1, the order in which the lookup reads. Whole centimetres in 16
  // bits hold heights up to about 327 m; beyond that they would wrap round.
  const heightsCm = Int16Array.from({ length: GRID_SIZE * GRID_SIZE }, (_, index) =>
    Math.round(100 * landformHeight(layout, along(index % GRID_SIZE), along(Math.floor(index / GRID_SIZE)))),
  );
  // Only pools with their own depth become obstacles; the others can be waded through.
  const wells = layout.pools
    .filter(({ depth }) => depth)
    .map(({ at: [x, z], radius }) => ({ x, z, r: radius }));
  const props = placeRegionProps(regionId)
    .filter(({ r }) => r > 0)
    .map(({ x, z, r }) => ({ x, z, r }));
  return { gridSize: GRID_SIZE, halfSize, heightsCm, playableRadius, obstacles: [...wells, ...props] };
}
