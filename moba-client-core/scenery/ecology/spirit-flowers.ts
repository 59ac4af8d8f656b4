/*
 * Places blooming flowers on the map and runs their cycle, letting petals fall near its end.
 * Building a flower gives it a model, a phase and a speed of its own and then sets it on the
 * terrain; the per-frame step reads these to advance either its animation clip or, without one,
 * its size. The same cycle position decides when petals are emitted, so clip and petals depend on
 * sharing phase and speed.
 */
import type { AnimationAction, AnimationMixer, Object3D } from 'three';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import {
  type CritterModel,
  createCritter,
  createFallbackFlower,
  findClip,
  playClip,
} from '#client/scenery/ecology/critter-models';
import type { EcologySceneOptions } from '#client/scenery/ecology/ecology-options';
import type { FallingPetals } from '#client/scenery/ecology/falling-petals';
import { SPIRIT_FLOWER_PALETTES, SPIRIT_FLOWER_SPOTS } from '#client/scenery/ecology/flora-tables';
import { mirrorPointDiagonal } from '#core/map/layout-geometry';
import type { MapLayout } from '#core/model/map-layout';

export interface EcologyFlower {
  root: Object3D;
  /**
   * When null, stepFlower scales the root instead.
   */
  mixer: AnimationMixer | null;
  action: AnimationAction | null;
  cycleSec: number;
  phaseSec: number;
  speed: number;
  /** Where its petals start to fall, in scene metres. */
  worldX: number;
  worldY: number;
  worldZ: number;
  color: number;
  scale: number;
  /**
   * Elapsed time of the last petal, in seconds; spaces out the petals of this flower.
   */
  lastPetalEmitAt: number;
}

type FlowerSpot = (typeof SPIRIT_FLOWER_SPOTS)[number];

const MOST_BUSHES = 8;
const PETAL_PAUSE_SEC = 0.62;
const PLAIN_CYCLE_SEC = 16;

export function buildFlowers(options: EcologySceneOptions, model: CritterModel): EcologyFlower[] {
  const clip = findClip(model.clips, 'bloom');
  return placeFlowers(options.riftMap).map(({ x, y, scale, palette }, t) => {
    // The remainder is needed because mirrored flowers use the next palette number and bushes use
    // their index, both of which may pass the end of the list.
    const { petal, emissive } = SPIRIT_FLOWER_PALETTES[palette % SPIRIT_FLOWER_PALETTES.length]!;
    const root = createCritter(options, model, () => createFallbackFlower(petal), {
      name: `spirit_flower_${t}`,
      receivesShadow: true,
      colored: {
        part: 'Petal',
        recolour(material) {
          // The clone merely supplies a Color to write into, as three is imported for types alone.
          // Multiplying keeps the shading of the model's own colour.
          material.color.multiply(material.color.clone().set(petal));
          material.emissive.set(emissive);
          material.emissiveIntensity = 0.24;
        },
      },
    });
    root.position.set(x / 100, 0, -y / 100);
    root.rotation.y = (1.91 * t) % (2 * Math.PI);
    root.scale.setScalar(scale);
    // The lower limit also keeps the divisor in stepFlower above zero for an empty clip.
    const cycleSec = clip ? Math.max(4, clip.duration) : PLAIN_CYCLE_SEC;
    const phaseSec = (2.37 * t) % cycleSec;
    // The clip starts at the same phase that stepFlower adds to its clock. The early petal time
    // lets the first petal fall without waiting for the pause.
    const flower: EcologyFlower = {
      root,
      ...playClip(root, clip, phaseSec),
      cycleSec,
      phaseSec,
      speed: 0.88 + 0.06 * (t % 5),
      worldX: x / 100,
      worldY: 0,
      worldZ: -y / 100,
      color: petal,
      scale,
      lastPetalEmitAt: -99,
    };
    seatFlower(flower);
    return flower;
  });
}

export function seatFlower(flower: EcologyFlower): void {
  // Sets absolute heights from the stored map position, so it can be repeated whenever the ground
  // changes. Petals start 0.52 of the scale above the ground, about 0.49 m at scale 0.95.
  const ground = terrainElevationAtCore(flower.worldX * 100, -flower.worldZ * 100);
  flower.root.position.y = ground + 0.02;
  flower.worldY = ground + 0.52 * flower.scale;
}

function placeFlowers({ variant, bushes, size }: MapLayout): FlowerSpot[] {
  if (variant === 'classic_5v5') {
    return SPIRIT_FLOWER_SPOTS.flatMap((spot) => [
      spot,
      { ...spot, ...mirrorPointDiagonal(spot, size), palette: spot.palette + 1 },
    ]);
  }
  // Other maps get one flower beside each of the first eight bushes: a radius of 200 puts it 150
  // units along x and 80 along y from the centre.
  return bushes.slice(0, MOST_BUSHES).map(({ center, radius }, k) => {
    return { x: center.x + 0.75 * radius, y: center.y + 80, scale: 0.95, palette: k };
  });
}

/** Called in every frame for each visible flower; allocates nothing. */
export function stepFlower(
  flower: EcologyFlower,
  step: number,
  elapsedSec: number,
  petals: FallingPetals,
): void {
  const { cycleSec } = flower;
  // Position in the cycle from 0 to 1. With a 16 s cycle, speed 0.94 and phase 2.37, second 11
  // gives 12.71 / 16 = 0.79, inside the petal window.
  const share = ((elapsedSec * flower.speed + flower.phaseSec) % cycleSec) / cycleSec;
  if (flower.mixer) flower.mixer.update(step * flower.speed);
  else flower.root.scale.setScalar(bloomAt(share));
  // The window covers 17% of the cycle. In the example above it lasts 2.9 s, enough for five
  // petals at this pause.
  if (share < 0.74 || share > 0.91 || elapsedSec - flower.lastPetalEmitAt < PETAL_PAUSE_SEC) return;
  flower.lastPetalEmitAt = elapsedSec;
  petals.emitFallingPetal(flower, elapsedSec);
}

/** Animates flowers whose model has no clip by changing their size. */
function bloomAt(share: number): number {
  // Grows from 0.35 to full size, so 0.08 gives 0.675. After 0.78 it shrinks, to 0.5 at 0.89, and
  // the floor of 0.25 keeps it from vanishing.
  if (share < 0.16) return 0.35 + (0.65 * share) / 0.16;
  return share < 0.78 ? 1 : Math.max(0.25, 1 - (share - 0.78) / 0.22);
}
