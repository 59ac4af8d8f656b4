import { pointAround } from '#adventure/ground-geometry';
import type { RegionId } from '#adventure/world/catalog/region-records';
import { regionLayouts } from '#adventure/world/terrain/region-layouts';
import { sampleRegionHeight } from '#adventure/world/terrain/region-terrain';
import { cos, sin } from '#core/kernel/deterministic-math';
import type { ScenePoint } from '#core/sessions/arena-scene';

/** The surface is at height 0. Nearer to the bank, feet stay dry. */
const WET_BELOW = -0.1;
/** How far a walker turns to follow a bank, in the order of preference. */
const TURNS = [0.4, -0.4, 0.8, -0.8, 1.2, -1.2];
const BESIDE = [0, 1, 2, 3, 4, 5, 6, 7].map((turn) => (turn * Math.PI) / 4);
const BESIDE_M = 4;

export function isInLiquid(regionId: RegionId, x: number, z: number): boolean {
  return sampleRegionHeight(regionId, x, z) < WET_BELOW;
}

export function hasLava(regionId: RegionId): boolean {
  return regionLayouts[regionId].atmosphere.waterType === 'magma';
}

/** The wanted place, or one beside the walker if that lies in water or lava. */
export function findDryPlace(regionId: RegionId, wanted: ScenePoint, walker: ScenePoint): ScenePoint {
  const beside = BESIDE.map((angle) => pointAround(walker, angle, BESIDE_M));
  return [wanted, ...beside, walker].find(({ x, z }) => !isInLiquid(regionId, x, z)) ?? wanted;
}

/**
 * Nobody walks into water: returns how far a walker gets along the bank. Whoever has landed in it can leave on any
 * side. Lava holds nobody back.
 */
export function keepOnBank(regionId: RegionId, from: ScenePoint, to: ScenePoint): ScenePoint {
  const isFree =
    !isInLiquid(regionId, to.x, to.z) || hasLava(regionId) || isInLiquid(regionId, from.x, from.z);
  if (isFree) return to;
  const dx = to.x - from.x;
  const dz = to.z - from.z;
  for (const turn of TURNS) {
    const x = from.x + cos(turn) * (dx * cos(turn) - dz * sin(turn));
    const z = from.z + cos(turn) * (dx * sin(turn) + dz * cos(turn));
    if (!isInLiquid(regionId, x, z)) return { x, z };
  }
  return from;
}
