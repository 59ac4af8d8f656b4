/*
 * Builds the orb, the ignition bolt, the fire ring and the position swap out of casts from
 * TrackedCasts. A builder begins a cast, adds its meshes, places them relative to the cast's group
 * and hands a step function to `played`, which poses the cast at once. Afterwards the controller's
 * `update` calls that step with the cast's time. Sparks go through `emit` for fixed bursts, or
 * through `shed` for a rate per second that is metered by quality.
 */
import { Vector3 } from 'three';
import { bearingOfYaw, between, HeroParticleStyle } from '#client/effects/heroes/point-particle';
import { ahead } from '#client/effects/heroes/timed-effects';
import {
  aim,
  type Cast,
  type CastOptions,
  raised,
  span,
  type TrackedCasts,
} from '#client/effects/heroes/tracked-casts';
import type { VagnerForm } from '#client/effects/heroes/vagner/vagner-forms';
import {
  VAGNER_DISK_RIM,
  VAGNER_HEAT_RIM,
  type VagnerPiece,
} from '#client/effects/heroes/vagner/vagner-shaders';
import { VAGNER } from '#core/heroes/data/heroes/vagner';
import { clamp01, TURN } from '#core/kernel/geometry';

/**
 * The parts of Vagner's effects and their movement. Points are in the scene, on the ground unless noted
 * otherwise.
 */

type Casts = TrackedCasts<VagnerForm, VagnerPiece>;
type Options = CastOptions & { key?: string };
type SparkKind = 'AA' | 'Q' | 'E' | 'R';

const MOST_PULL_LINKS = 8;
const ORB_SPEED = 18;
/**
 * Sparks above this cap are lost and not carried over, because `meter` has already taken them off
 * the cast's carry. A step that is due 56 sparks emits 38 and drops 18.
 */
const MOST_SPARKS_A_STEP = 38;

/**
 * A ball of lightning. If it has a key, the missile with that key moves it, and `from` is its position in the
 * air.
 */
export function createOrb(vfx: Casts, from: Vector3, to: Vector3, options: Options): Cast {
  // Without a given duration the time follows from the distance: 9 m at speed 18 takes 0.5 s, and
  // anything under 2.16 m takes 0.12 s.
  const { muzzle, key, durationSec = Math.max(0.12, from.distanceTo(to) / ORB_SPEED) } = options;
  const cast = vfx.begin('AA', durationSec, options);
  const { group } = cast;
  // Copied, because the step function keeps using it after this call. With a key, `from` is
  // already in the air and needs no lift.
  const start = muzzle?.clone() ?? raised(from, key ? 0 : 1.28);
  const end = raised(to, 1.08);
  vfx.mesh(cast, 'quad', 'orb', 28).scale.setScalar(0.48);
  const arcs = vfx.mesh(cast, 'arc', 'arc', 27);
  group.position.copy(start);
  emit(vfx, 'AA', start, 0.1, muzzle ? 15 : 9);
  cast.isFlight = true;
  return played(cast, (time, dt) => {
    const share = clamp01(time / cast.life);
    // `lerpVectors` writes the position afresh in each step, so the lift of up to 0.15 m at half
    // way doesn't add up. With a key the position is left to whoever moves the missile.
    if (!key) group.position.lerpVectors(start, end, share).y += 0.15 * Math.sin(Math.PI * share);
    const flown = aim(group, start, group.position);
    arcs.visible = flown > 0;
    arcs.rotation.z = 9 * time;
    // The arcs trail back toward the start and grow with the distance flown, up to 1.75 m. The 1
    // avoids a zero scale while they are hidden.
    arcs.scale.z = Math.min(1.75, flown || 1);
    shed(vfx, cast, 'AA', 0.13, 85 * dt);
  });
}

export function createIgnition(vfx: Casts, muzzle: Vector3, target: Vector3): void {
  const end = raised(target, 1.04);
  // Points closer than about 3 cm give the bolt no usable direction, so nothing is started.
  if (end.distanceToSquared(muzzle) < 0.001) return;
  const cast = vfx.begin('ignition', 0.34);
  const start = cast.group.position.copy(muzzle);
  const bolt = vfx.mesh(cast, 'quad', 'bolt', 29);
  bolt.scale.z = aim(bolt, start, end);
  const head = new Vector3();
  let emitted = 0;
  played(cast, (time) => {
    const share = clamp01(time / 0.18);
    // A running total instead of a rate, so the frame rate doesn't change the sum: at density 1,
    // 14 sparks are out after 0.09 s and 28 after 0.18 s.
    const due = Math.floor(28 * share * vfx.density);
    emit(vfx, 'Q', head.lerpVectors(start, end, share), 0.2, due - emitted);
    emitted = due;
  });
}

export function createFireRing(vfx: Casts, centre: Vector3, options: Options): Cast {
  const { radiusM = 3.8, durationSec = 4, yaw = 0 } = options;
  const cast = vfx.begin('E', durationSec, options);
  cast.group.position.copy(centre);
  cast.group.rotation.y = yaw;
  // Dividing by the rim puts the drawn rim exactly on the radius: 3.8 / 0.942 gives a scale of
  // about 4.03.
  vfx.disk(cast, 'heat', radiusM / VAGNER_HEAT_RIM);
  const wall = vfx.mesh(cast, 'wall', 'flame', 22);
  const eruption = vfx.mesh(cast, 'cone', 'flame', 23);
  const stroke = vfx.mesh(cast, 'stroke', 'smash', 24);
  eruption.position.z = 0.85;
  emit(vfx, 'E', centre, radiusM, Math.ceil(64 * vfx.density));
  return played(cast, (time, dt) => {
    stroke.visible = time < 0.32;
    eruption.visible = time < 0.59;
    eruption.scale.set(0.55 + time, 0.08 + 1.95 * left(time, 0.59), 0.55 + time);
    // The wall stands at 0.875 of the radius, near the middle of the burning band on the heat
    // disc. Its height sinks from 2.18 to 1.53.
    wall.scale.set(0.875 * radiusM, 1.53 + 0.65 * Math.exp(-5 * time), 0.875 * radiusM);
    shed(vfx, cast, 'E', radiusM, 112 * dt);
  });
}

/** A vortex that pulls enemies to where he stood, and a portal where he reappears. */
export function createSwap(vfx: Casts, from: Vector3, to: Vector3, options: Options): Cast {
  const { radiusM = VAGNER.skills.R.radius / 100, durationSec = 1.12, yaw = 0, enemies = [] } = options;
  const cast = vfx.begin('R', durationSec, options);
  const origin = new Vector3();
  // Relative to the group, which stands at `from`. If both points are within 0.1 m, the portal
  // opens ahead along the yaw instead of on top of the first one.
  const landing = to.distanceToSquared(from) < 0.01 ? ahead(origin, yaw, radiusM) : to.clone().sub(from);
  cast.group.position.copy(from);
  vfx.disk(cast, 'vortex', radiusM / VAGNER_DISK_RIM);
  const openRift = (at: Vector3, portalScale: number, width: number, height: number, seconds: number) => {
    const portal = vfx.disk(cast, 'portal', portalScale);
    const column = vfx.mesh(cast, 'wall', 'rift', 24);
    portal.renderOrder = 17;
    // Added, not copied, to keep the height above the ground that `disk` has set.
    portal.position.add(at);
    column.position.copy(at);
    return (time: number) => {
      column.visible = time < seconds;
      column.scale.set(width, height * left(time, seconds), width);
    };
  };
  const rifts = [openRift(landing, 1.24, 0.74, 4.22, 0.84), openRift(origin, 1.35, 0.79, 3.82, 0.66)];
  const link = (start: Vector3, piece: VagnerPiece) => {
    const mesh = vfx.mesh(cast, 'link', piece, 23);
    // Runs from the start to the centre, so the marks of the pull shader travel toward the vortex.
    span(mesh, raised(start, 0.68), raised(origin, 0.68), 1);
    return mesh;
  };
  const pulls = enemies.slice(0, MOST_PULL_LINKS).map((enemy) => link(enemy.clone().sub(from), 'pull'));
  const links = [link(landing, 'arc'), ...pulls];
  emit(vfx, 'R', from, radiusM, Math.ceil(74 * vfx.density));
  emit(vfx, 'R', to, 0.63, 22);
  return played(cast, (time, dt) => {
    for (const pose of rifts) pose(time);
    // Full width until 0.18 s, half at 0.37 s and gone at 0.56 s. The length on z stays as `span`
    // set it.
    for (const { scale } of links) scale.x = scale.y = left(time - 0.18, 0.38);
    shed(vfx, cast, 'R', radiusM, 86 * left(time, 0.7) * dt);
  });
}

function played(cast: Cast, step: NonNullable<Cast['step']>): Cast {
  cast.step = step;
  // Poses the meshes before they are first drawn. With a `dt` of 0, `shed` adds nothing to the
  // carry.
  step(0, 0);
  return cast;
}

/** Falls from 1 to 0 within this number of seconds. */
function left(time: number, seconds: number): number {
  return 1 - clamp01(time / seconds);
}

function shed(vfx: Casts, cast: Cast, kind: SparkKind, radiusM: number, amount: number): void {
  emit(vfx, kind, cast.group.position, radiusM, Math.min(MOST_SPARKS_A_STEP, vfx.meter(cast, amount)));
}

function emit(vfx: Casts, kind: SparkKind, centre: Vector3, radiusM: number, count: number): void {
  const { Flame, Spark, Star, Shard } = HeroParticleStyle;
  const isFire = kind === 'Q' || kind === 'E';
  const isOrb = kind === 'AA';
  // The inward speed grows with the radius, so that sparks from near and far reach the centre
  // together, after about 0.36 s if drag is ignored.
  const isVortex = kind === 'R';
  for (let k = 0; k < count; k += 1) {
    const yaw = between(0, TURN);
    const radius = radiusM * between(0.75, 1);
    const isBright = Math.random() < 0.28;
    vfx.particles().emitAround(centre, {
      bearing: bearingOfYaw(yaw),
      radius,
      height: isOrb ? 0 : between(0.12, 0.57),
      outward: isVortex ? -2.8 * radius : between(0.24, 0.92),
      sideways: isVortex ? -0.7 * radius : -0.22,
      vy: isFire ? between(1.9, 3.45) : isOrb ? Math.sin(3 * yaw) : between(0.18, 0.63),
      gravity: isFire ? -1.4 : 0,
      drag: isVortex ? 0.988 : 0.958,
      life: isOrb ? 0.22 : between(0.36, 0.67),
      sizeStart: (isBright ? 0.95 : 0.61) + between(0, 0.42),
      sizeEnd: 0.035,
      colorStart: isFire ? 0xffe383 : isBright ? 0xfff9e6 : 0xb5fcf8,
      colorEnd: isFire ? 0xff541c : 0x9583ed,
      style: isFire ? (isBright ? Flame : Spark) : isBright ? Star : Shard,
      angle: isFire ? 0.28 * Math.sin(yaw) : yaw,
      spin: isFire ? 0.18 : 2,
    });
  }
}
