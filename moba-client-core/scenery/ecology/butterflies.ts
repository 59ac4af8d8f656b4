/*
 * Places butterflies near flowers or bushes and moves them along looping paths around their homes.
 * Building fixes each one's home, orbit and rhythm from its position in the list, so the same
 * input gives the same swarm. Each step then adds up home, orbit and a scare offset that nearby
 * units feed and time wears off. The position of the previous step is kept, since both the
 * distance to units and the heading depend on it.
 */
import type { AnimationAction, AnimationMixer, Object3D } from 'three';
import type { ScenePoint } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import {
  type CritterModel,
  createCritter,
  createFallbackButterfly,
  findClip,
  playClip,
} from '#client/scenery/ecology/critter-models';
import type { EcologySceneOptions } from '#client/scenery/ecology/ecology-options';
import { BUTTERFLY_WING_COLORS } from '#client/scenery/ecology/flora-tables';
import type { EcologyFlower } from '#client/scenery/ecology/spirit-flowers';
import type { Vec2 } from '#core/model/basics';

export interface EcologyButterfly extends ScenePoint {
  root: Object3D;
  mixer: AnimationMixer | null;
  action: AnimationAction | null;
  homeX: number;
  homeY: number;
  homeZ: number;
  orbitRx: number;
  orbitRz: number;
  freqA: number;
  freqB: number;
  phase: number;
  /** How far units have driven it away from its usual path, in metres. */
  scareOffsetX: number;
  scareOffsetY: number;
  scareOffsetZ: number;
}

const MOST_ON_FLOWERS = 16;
const MOST_ON_BUSHES = 8;
const SCARE_M = 4.5;
const HIGHEST_LIFT_M = 2.2;

/** There is one at every second flower, or above bushes on maps without flowers. */
export function buildButterflies(
  options: EcologySceneOptions,
  model: CritterModel,
  flowers: readonly EcologyFlower[],
): EcologyButterfly[] {
  // Without a clip of that name the first one is used. Without any clip, mixer and action are null
  // and the butterfly still flies, but its wings don't beat.
  const clip = findClip(model.clips, 'flap');
  return findHomes(options, flowers).map(({ x, y }, t) => {
    const color = BUTTERFLY_WING_COLORS[t % BUTTERFLY_WING_COLORS.length]!;
    // The word 'Wing' also matches the mesh name of the fallback butterfly, so both kinds get
    // their colour the same way.
    const root = createCritter(options, model, () => createFallbackButterfly(color), {
      name: `critter_butterfly_${t}`,
      receivesShadow: false,
      colored: {
        part: 'Wing',
        recolour(material) {
          material.color.set(color);
          material.emissive.set(color);
          material.emissiveIntensity = 0.42;
        },
      },
    });
    root.scale.setScalar(0.95 + 0.14 * (t % 3));
    // Map coordinates count 100 to a metre, and map y runs against world z: (250, 400) becomes x
    // 2.5 and z -4.
    const [homeX, homeZ] = [x / 100, -y / 100];
    const homeY = restingHeight(x, y, t);
    root.position.set(homeX, homeY, homeZ);
    return {
      root,
      ...playClip(root, clip, clip ? (0.13 * t) % clip.duration : 0),
      homeX,
      homeY,
      homeZ,
      x: homeX,
      y: homeY,
      z: homeZ,
      orbitRx: 1.6 + 0.65 * (t % 3),
      orbitRz: 1.4 + 0.65 * ((t + 1) % 3),
      freqA: 0.48 + 0.08 * (t % 4),
      freqB: 0.72 + 0.11 * (t % 3),
      phase: 1.43 * t,
      scareOffsetX: 0,
      scareOffsetY: 0,
      scareOffsetZ: 0,
    };
  });
}

/**
 * Recomputes the home height from the terrain. Pass the index used when building, or the butterfly
 * changes its height above ground. The new height shows at the next stepButterfly.
 */
export function seatButterfly(butterfly: EcologyButterfly, t: number): void {
  butterfly.homeY = restingHeight(butterfly.homeX * 100, -butterfly.homeZ * 100, t);
}

/**
 * Hovers 1.05 to 1.77 above the terrain, in four levels that repeat with the index.
 */
function restingHeight(x: number, y: number, t: number): number {
  return terrainElevationAtCore(x, y) + 1.05 + 0.24 * (t % 4);
}

/**
 * Returns map coordinates in both cases, so flowers are converted back from world metres. 24
 * flowers give 12 homes, and 40 give 16 because of the limit.
 */
function findHomes({ riftMap }: EcologySceneOptions, flowers: readonly EcologyFlower[]): Vec2[] {
  if (flowers.length === 0) return riftMap.bushes.slice(0, MOST_ON_BUSHES).map(({ center }) => center);
  return flowers
    .filter((_, index) => index % 2 === 0)
    .slice(0, MOST_ON_FLOWERS)
    .map(({ worldX, worldZ }) => ({ x: worldX * 100, y: -worldZ * 100 }));
}

/** Called in every frame for each visible butterfly; allocates nothing. */
export function stepButterfly(
  butterfly: EcologyButterfly,
  step: number,
  elapsedSec: number,
  threats: readonly ScenePoint[],
): void {
  const isScared = avoidUnits(butterfly, step, threats);
  // The offset shrinks more slowly while units are near: a step of 0.1 s keeps 0.955 of it,
  // against 0.885 in calm. The lower bound of 0 stops a long step from flipping the offset to the
  // other side.
  const rest = Math.max(0, 1 - step * (isScared ? 0.45 : 1.15));
  butterfly.scareOffsetX *= rest;
  butterfly.scareOffsetY *= rest;
  butterfly.scareOffsetZ *= rest;
  const a = elapsedSec + butterfly.phase;
  const { freqA, freqB, root } = butterfly;
  const x = butterfly.homeX + Math.sin(freqA * a) * butterfly.orbitRx + butterfly.scareOffsetX;
  const z =
    butterfly.homeZ +
    Math.sin(freqB * a) * Math.cos(0.5 * freqA * a) * butterfly.orbitRz +
    butterfly.scareOffsetZ;
  const y = butterfly.homeY + 0.24 * Math.sin(2.2 * a) + butterfly.scareOffsetY;
  const dx = x - butterfly.x;
  const dz = z - butterfly.z;
  // Turns towards the direction of travel. If it has hardly moved, the old heading stays, as the
  // angle of a tiny vector would be arbitrary.
  if (dx * dx + dz * dz > 0.000001) root.rotation.y = Math.atan2(dx, dz);
  butterfly.x = x;
  butterfly.y = y;
  butterfly.z = z;
  root.position.set(x, y, z);
  // Set before the mixer advances, so that the faster wingbeat applies in this very step.
  if (butterfly.action) butterfly.action.timeScale = isScared ? 1.65 : 1;
  butterfly.mixer?.update(step);
}

/** Moves it away from units that are close. Returns whether there were any. */
function avoidUnits(butterfly: EcologyButterfly, step: number, threats: readonly ScenePoint[]): boolean {
  let isScared = false;
  for (let k = 0; k < threats.length; k += 1) {
    const threat = threats[k]!;
    const dx = butterfly.x - threat.x;
    const dz = butterfly.z - threat.z;
    const distanceSq = dx * dx + dz * dz;
    // A unit at almost the same spot gives no direction to flee in, and the division below would
    // blow up, so it is ignored. Height plays no part in the distance.
    if (distanceSq <= 0.001 || distanceSq >= SCARE_M * SCARE_M) continue;
    isScared = true;
    const distance = Math.sqrt(distanceSq);
    // The speed falls in a straight line from 4.2 m/s close by to 0 at 4.5 m; at 1.5 m it is 2.8
    // m/s. Dividing by the distance turns dx and dz into a unit direction.
    const push = ((1 - distance / SCARE_M) * 4.2 * step) / distance;
    butterfly.scareOffsetX += dx * push;
    butterfly.scareOffsetZ += dz * push;
    butterfly.scareOffsetY = Math.min(HIGHEST_LIFT_M, butterfly.scareOffsetY + 2.6 * step);
  }
  return isScared;
}
