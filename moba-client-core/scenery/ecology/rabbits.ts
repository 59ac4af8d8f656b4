/*
 * Places rabbits at their homes and moves them frame by frame. A rabbit rests until its timer runs
 * out, hops to a random point around its home, and rests again; a unit that comes near interrupts
 * either state and makes it flee. Each step changes the state and position in the rabbit object
 * first, then copies them to the scene object and advances the animation.
 */
import type { AnimationAction, AnimationMixer, Object3D } from 'three';
import type { ScenePoint } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import {
  type CritterModel,
  createCritter,
  createFallbackRabbit,
  findClip,
  playClip,
} from '#client/scenery/ecology/critter-models';
import type { EcologySceneOptions } from '#client/scenery/ecology/ecology-options';
import { RABBIT_HOMES } from '#client/scenery/ecology/flora-tables';
import { mirrorPointDiagonal } from '#core/map/layout-geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

export interface EcologyRabbit {
  root: Object3D;
  mixer: AnimationMixer | null;
  idleAction: AnimationAction | null;
  hopAction: AnimationAction | null;
  /**
   * The clip last asked for, which is tracked even if the model has no animation.
   */
  activeClip: 'idle' | 'hop';
  /** In scene metres. */
  homeX: number;
  homeZ: number;
  x: number;
  z: number;
  yaw: number;
  targetX: number;
  targetZ: number;
  state: 'idle' | 'hop' | 'flee';
  /**
   * Seconds left to rest or to hop. A fleeing rabbit ignores it and runs until it arrives.
   */
  stateTimer: number;
  seed: number;
}

const SMALL_MAP_HOMES: readonly Vec2[] = [
  { x: 2400, y: 2400 },
  { x: 8600, y: 8600 },
];
/** How close a unit may come before a rabbit flees, and how far from its home it runs. */
const SCARE_M = 6.2;
const CROSS_FADE_SEC = 0.16;

export function buildRabbits(options: EcologySceneOptions, model: CritterModel): EcologyRabbit[] {
  const { clips } = model;
  const idle = findClip(clips, 'idle');
  // Without a hop clip the idle clip serves for both, and both actions are then the same object.
  const hop = findClip(clips, 'hop', 1) ?? idle;
  return findHomes(options.riftMap).map((home, t) => {
    const root = createCritter(options, model, createFallbackRabbit, {
      name: `critter_rabbit_${t}`,
      receivesShadow: true,
    });
    root.scale.setScalar(1.08 + 0.12 * (t % 2));
    const [x, z] = [home.x / 100, -home.y / 100];
    // Staggered start times keep the rabbits from moving in unison. The minimum of 0.5 avoids a
    // remainder by zero for an empty clip.
    const { mixer, action } = playClip(root, idle, idle ? (0.65 * t) % Math.max(0.5, idle.duration) : 0);
    return {
      root,
      mixer,
      idleAction: action,
      hopAction: mixer && hop && hop !== idle ? mixer.clipAction(hop) : action,
      activeClip: 'idle',
      homeX: x,
      homeZ: z,
      x,
      z,
      yaw: (1.7 * t) % (2 * Math.PI),
      targetX: x,
      targetZ: z,
      state: 'idle',
      stateTimer: 1.5 + 1.2 * (t % 3),
      seed: 31.7 * t + 7.1,
    };
  });
}

/**
 * Homes on the small map are used as they are, those on the large map are doubled by mirroring,
 * and other variants have no rabbits.
 */
function findHomes({ variant, size }: MapLayout): readonly Vec2[] {
  if (variant === 'classic_3v3') return SMALL_MAP_HOMES;
  if (variant !== 'classic_5v5') return [];
  return RABBIT_HOMES.flatMap((home) => [home, mirrorPointDiagonal(home, size)]);
}

/** Called in every frame for each visible rabbit; allocates nothing. */
export function stepRabbit(rabbit: EcologyRabbit, step: number, threats: readonly ScenePoint[]): void {
  // Comes first, so that a scared rabbit already runs in this frame instead of resting or setting
  // out.
  flee(rabbit, threats);
  rabbit.stateTimer -= step;
  if (rabbit.state === 'idle') {
    switchRabbitClip(rabbit, 'idle', 1);
    if (rabbit.stateTimer <= 0) setOut(rabbit);
  } else {
    switchRabbitClip(rabbit, 'hop', rabbit.state === 'flee' ? 1.38 : 1);
    hopOn(rabbit, step);
  }
  const { root, x, z } = rabbit;
  root.position.set(x, terrainElevationAtCore(x * 100, -z * 100) + 0.02, z);
  root.rotation.y = rabbit.yaw;
  rabbit.mixer?.update(step);
}

/** Runs away from the nearest unit, but never far from its home. */
function flee(rabbit: EcologyRabbit, threats: readonly ScenePoint[]): void {
  let nearest: ScenePoint | null = null;
  // Starting at the limit makes one comparison find the nearest unit and ignore those at 6.2 m or
  // more.
  let nearestSq = SCARE_M * SCARE_M;
  for (let k = 0; k < threats.length; k += 1) {
    const threat = threats[k]!;
    const distanceSq = (rabbit.x - threat.x) ** 2 + (rabbit.z - threat.z) ** 2;
    if (distanceSq >= nearestSq) continue;
    nearest = threat;
    nearestSq = distanceSq;
  }
  if (!nearest) return;
  // The target lies 3.8 m from the rabbit, directly away from the unit. If both stand on the same
  // point there is no direction, and the rabbit stays.
  const reach = nearestSq > 0 ? 3.8 / Math.sqrt(nearestSq) : 0;
  const fromHomeX = rabbit.x + (rabbit.x - nearest.x) * reach - rabbit.homeX;
  const fromHomeZ = rabbit.z + (rabbit.z - nearest.z) * reach - rabbit.homeZ;
  // Pulls a target that is too far out back onto a circle around the home: one at 8.8 m is scaled
  // by 6.2 / 8.8 and ends at 6.2 m.
  const pull = Math.min(1, SCARE_M / (Math.hypot(fromHomeX, fromHomeZ) || 1));
  rabbit.state = 'flee';
  rabbit.targetX = rabbit.homeX + fromHomeX * pull;
  rabbit.targetZ = rabbit.homeZ + fromHomeZ * pull;
  rabbit.stateTimer = 1.4;
}

/**
 * The target is 1.2 to 4.6 m from the home, not from the rabbit. Seed 7.1 becomes 14.63, which
 * gives a distance of 1.2 + 14.63 % 3.4 = 2.23 m.
 */
function setOut(rabbit: EcologyRabbit): void {
  // biome-ignore lint/suspicious/noApproximativeNumericConstant: a step of simple random numbers
  rabbit.seed = (1.618 * rabbit.seed + 3.14159) % 1000;
  const angle = (2.399 * rabbit.seed) % (2 * Math.PI);
  const distance = 1.2 + (rabbit.seed % 3.4);
  rabbit.targetX = rabbit.homeX + distance * Math.cos(angle);
  rabbit.targetZ = rabbit.homeZ + distance * Math.sin(angle);
  rabbit.state = 'hop';
  rabbit.stateTimer = 2.6;
}

function hopOn(rabbit: EcologyRabbit, step: number): void {
  const dx = rabbit.targetX - rabbit.x;
  const dz = rabbit.targetZ - rabbit.z;
  const distance = Math.hypot(dx, dz);
  if (distance <= 0.25 || (rabbit.state === 'hop' && rabbit.stateTimer <= 0)) {
    rabbit.state = 'idle';
    rabbit.stateTimer = 2.4 + (rabbit.seed % 3.2);
    return;
  }
  // The step is capped at the remaining distance, so the rabbit cannot overshoot. The check above
  // has ruled out a distance of zero.
  const share = Math.min(distance, (rabbit.state === 'flee' ? 3.4 : 1.85) * step) / distance;
  rabbit.x += dx * share;
  rabbit.z += dz * share;
  rabbit.yaw = Math.atan2(dx, dz);
}

function switchRabbitClip(rabbit: EcologyRabbit, clip: 'idle' | 'hop', timeScale: number): void {
  const { idleAction, hopAction } = rabbit;
  const wanted = clip === 'hop' ? (hopAction ?? idleAction) : idleAction;
  // Set before the early return, because hopping and fleeing share a clip but differ in speed.
  if (wanted) wanted.timeScale = timeScale;
  if (rabbit.activeClip === clip) return;
  rabbit.activeClip = clip;
  const other = clip === 'hop' ? idleAction : hopAction;
  if (!wanted || !other || wanted === other) return;
  // A completed fade-out leaves an action disabled; the reset enables it again and rewinds it
  // before the new fade.
  wanted.reset().setEffectiveWeight(1).play();
  other.crossFadeTo(wanted, CROSS_FADE_SEC, false);
}
