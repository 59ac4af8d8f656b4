/*
 * Turns the unit positions of each frame into shader uniforms, trail and ripple stamps, and
 * particles. `setUnitPositions` stores targets in a fixed set of slots and emits whatever is due;
 * `update` then eases the slots toward these targets, writes them to the uniforms and ages stamps
 * and particles. Call them in this order once per frame, after `windTime` has advanced, because
 * the pauses between ripples, leaves and splashes are measured on that clock. A slot whose unit
 * has gone fades out before it is cleared.
 */
import { Group } from 'three';
import { BushLeafParticles, WaterSplashParticles } from '#client/map/interaction/interaction-particles';
import { BushTrailStamps, WaterRippleStamps } from '#client/map/interaction/stamps';
import { EMPTY_STIR, STIR_LIMITS } from '#client/map/interaction/stir-uniforms';
import { isInRiverWater, isNearAnyBush } from '#client/map/interaction/stirred-places';
import type { GroundUnit, ScenerySite } from '#client/map/scenery/scenery-site';
import { RIVER_SURFACE_M } from '#client/platform/terrain-height';
import { disposeObjectResources } from '#client/render/object-resources';
import { keepFromFirstPicture } from '#client/render/small-things';
import { dist } from '#core/kernel/geometry';

const DEFAULT_RADIUS_M = 0.72;
/** Running speed in metres per second. */
const RUN_SPEED = 3.8;
/** Longer frames count as this long for the movement of plants and water. */
const LONGEST_STEP_SEC = 0.08;
/** A unit that moves further than this in one frame has been teleported. */
const LEAP_M = 4.5;
/** The effect of a unit that has gone is removed when it is fainter than this. */
const FAINTEST = 0.012;
/**
 * Serves as a time and as a coordinate. It is so far from real values that the first stamp,
 * ripple, leaf and splash of a slot are due at once.
 */
const LONG_AGO = -1e6;

type StirredSite = Pick<ScenerySite, 'stir' | 'windTime' | 'bushZones' | 'riftMap' | 'qualityName'>;

/**
 * The effect of one moving unit on plants and water. Slot n always belongs to entry n of the frame's list.
 */
interface UnitWakeSlot {
  active: boolean;
  target: { x: number; y: number; z: number };
  /** The smoothed position that shaders use. */
  seen: { x: number; y: number; z: number };
  radius: number;
  /**
   * 1 at running speed and at most 1.25, which is reached at 4.75 metres per second.
   */
  speedNorm: number;
  /**
   * Smoothed heading of length 1; both parts are 0 until the unit first moves.
   */
  dirX: number;
  dirZ: number;
  /** 0 for an empty slot, about 1 while a unit is there. */
  presence: number;
  lastStamp: { x: number; z: number };
  lastRipple: { x: number; z: number; at: number };
  lastLeafAt: number;
  lastSplashAt: number;
}

/** Bushes part, rustle and lose leaves around units that walk through them; water ripples and splashes. */
export function createGroundInteraction({ stir, windTime, bushZones, riftMap, qualityName }: StirredSite) {
  // On low quality the particle meshes exist but nothing is emitted. Stamps and uniforms work as
  // usual.
  const hasParticles = qualityName !== 'low';
  // Units past this fixed number have no slot and no effect.
  const unitWakeState = Array.from({ length: STIR_LIMITS.units }, createSlot);
  const bushTrailStamps = new BushTrailStamps(stir);
  const waterRippleStamps = new WaterRippleStamps(stir);
  const bushLeafParticles = new BushLeafParticles();
  const waterSplashParticles = new WaterSplashParticles();
  const group = new Group();
  group.name = 'GroundInteraction';
  group.add(bushLeafParticles.mesh, waterSplashParticles.mesh);
  keepFromFirstPicture(group);

  function takeUnit(slot: UnitWakeSlot, unit: GroundUnit): void {
    const { x, y, z, vx = 0, vz = 0, radius = DEFAULT_RADIUS_M } = unit;
    const speed = Math.sqrt(vx * vx + vz * vz);
    moveTo(slot.target, x, y, z);
    slot.radius = radius;
    slot.speedNorm = Math.min(1.25, speed / RUN_SPEED);
    // In a slot that was empty, the smoothed position starts at the unit, so it does not slide
    // over from where the last unit left.
    if (!slot.active) moveTo(slot.seen, x, y, z);
    // A slow or standing unit keeps its last heading, and the division never meets a speed of 0.
    // This must come before `rustle` and `wade`, which read the heading.
    if (speed > 0.25) turnToward(slot, vx / speed, vz / speed);
    slot.active = true;
    if (isNearAnyBush(bushZones, x, z)) rustle(slot, y, vx, vz, speed);
    // The river's banks and stepping stones are dry.
    if (y < RIVER_SURFACE_M && isInRiverWater(riftMap, x, z)) wade(slot, vx, vz, speed);
  }

  function rustle(slot: UnitWakeSlot, y: number, vx: number, vz: number, speed: number): void {
    const { target, lastStamp, dirX, dirZ, radius, speedNorm } = slot;
    // Trails are spaced by distance, not time, so a unit standing in a bush leaves one stamp and
    // no more.
    if (dist(target.x, target.z, lastStamp.x, lastStamp.z) >= 0.62) {
      lastStamp.x = target.x;
      lastStamp.z = target.z;
      bushTrailStamps.push(target.x, target.z, dirX, dirZ, radius, 0.88 + Math.min(0.24, 0.2 * speedNorm));
    }
    if (!hasParticles || speed <= 0.75 || windTime.value - slot.lastLeafAt < 0.36) return;
    slot.lastLeafAt = windTime.value;
    bushLeafParticles.emit(target.x, y, target.z, vx, vz, windTime.value);
  }

  function wade(slot: UnitWakeSlot, vx: number, vz: number, speed: number): void {
    const { target, lastRipple, dirX, dirZ, radius, speedNorm } = slot;
    const { x, z } = target;
    const now = windTime.value;
    const sinceRipple = now - lastRipple.at;
    const isWalking = speed > 0.35;
    // A walking unit makes a ring after 0.28 seconds or 0.52 metres, whichever comes first. At 3
    // metres per second the distance decides, after about 0.17 seconds.
    const isDue = isWalking
      ? sinceRipple >= 0.28 || dist(x, z, lastRipple.x, lastRipple.z) >= 0.52
      : sinceRipple >= 1.15;
    if (isDue) {
      lastRipple.x = x;
      lastRipple.z = z;
      lastRipple.at = now;
      // At running speed with the default radius the sum is 1.2 + 0.32 = 1.52, so the limit of 1.5
      // applies and the reach is 3.9.
      const reach = 2.4 + Math.min(1.5, 1.2 * speedNorm + 0.45 * radius);
      const strength = 0.75 + Math.min(0.45, 0.38 * speedNorm);
      if (isWalking) waterRippleStamps.push(x, z, dirX, dirZ, reach, strength, speedNorm);
      else waterRippleStamps.push(x, z, dirX, dirZ, 1.85, 0.42, 0.1);
    }
    if (!hasParticles || speed <= 1.25 || now - slot.lastSplashAt < 0.16) return;
    slot.lastSplashAt = now;
    // The position is on the river bed, but drops start at the surface.
    waterSplashParticles.emit(x, RIVER_SURFACE_M, z, vx, vz, speedNorm, now);
  }

  function leave(slot: UnitWakeSlot): void {
    // Called every frame for entries without a unit, but only the first call after a departure
    // leaves a last trail.
    if (!slot.active) return;
    slot.active = false;
    const { seen, dirX, dirZ, radius, presence } = slot;
    if (isNearAnyBush(bushZones, seen.x, seen.z))
      bushTrailStamps.push(seen.x, seen.z, dirX, dirZ, radius, Math.max(0.65, presence));
  }

  function stepSlots(dtSec: number): void {
    // The exponential form makes the easing independent of the frame rate: two steps of half the
    // length end at the same place as one.
    const follow = 1 - Math.exp(-5.2 * dtSec);
    const rise = 1 - Math.exp(-3.2 * dtSec);
    for (let k = 0; k < unitWakeState.length; k += 1) {
      const slot = unitWakeState[k]!;
      const position = stir.unitPositionsUniform.value[k]!;
      const velocity = stir.unitVelocitiesUniform.value[k]!;
      if (slot.active) {
        const { seen, target } = slot;
        // The distance is the lag of the smoothed position, not the last movement alone. At a
        // steady 3.8 metres per second it settles near 0.7 metres, well below the limit.
        const share = dist(seen.x, seen.z, target.x, target.z) > LEAP_M ? 1 : follow;
        seen.x += (target.x - seen.x) * share;
        seen.y += (target.y - seen.y) * share;
        seen.z += (target.z - seen.z) * share;
        slot.presence += (0.88 + Math.min(0.28, 0.22 * slot.speedNorm) - slot.presence) * rise;
        position.set(seen.x, seen.y, seen.z, slot.radius);
      } else {
        // An empty slot already has its empty values in the uniforms, so nothing is written.
        if (slot.presence === 0) continue;
        // A presence of 1 takes about 3.9 seconds to fall to `FAINTEST`. Meanwhile the position
        // uniform keeps its last value.
        slot.presence *= Math.exp(-1.15 * dtSec);
        slot.speedNorm *= Math.exp(-3 * dtSec);
        if (slot.presence <= FAINTEST) {
          slot.presence = 0;
          position.set(...EMPTY_STIR.unitPositionsUniform);
          velocity.set(...EMPTY_STIR.unitVelocitiesUniform);
          // Skips the write below, which would replace the empty velocity with the old heading.
          continue;
        }
      }
      velocity.set(slot.dirX, slot.dirZ, slot.speedNorm, slot.presence);
    }
  }

  return {
    group,
    setUnitPositions(units: readonly GroundUnit[]): void {
      for (let k = 0; k < unitWakeState.length; k += 1) {
        // Slots go by list index, so removing an entry hands the later units to other slots. A
        // unit then glides or leaps from where its new slot was.
        const unit = units[k];
        if (unit) takeUnit(unitWakeState[k]!, unit);
        else leave(unitWakeState[k]!);
      }
    },
    /** Adds rings for something that is not a unit, such as a fish. */
    pushWaterRippleStamp: (...stamp: Parameters<WaterRippleStamps['push']>): void =>
      waterRippleStamps.push(...stamp),
    /** Allocates nothing. */
    update(dtSec: number): void {
      // Only slots and stamps get the shortened step; particles age by the full frame time.
      const stepSec = Math.min(LONGEST_STEP_SEC, dtSec);
      stepSlots(stepSec);
      bushTrailStamps.step(stepSec);
      waterRippleStamps.step(stepSec);
      bushLeafParticles.step(dtSec, windTime.value);
      waterSplashParticles.step(dtSec, windTime.value);
    },
    dispose(): void {
      // The instance buffers belong to the mesh, not to its geometry or material, and are released
      // through the mesh itself.
      for (const { mesh } of [bushLeafParticles, waterSplashParticles]) mesh.dispose();
      disposeObjectResources(group);
    },
  };
}

function createSlot(): UnitWakeSlot {
  return {
    active: false,
    target: { x: 0, y: 0, z: 0 },
    seen: { x: 0, y: 0, z: 0 },
    radius: DEFAULT_RADIUS_M,
    speedNorm: 0,
    dirX: 0,
    dirZ: 0,
    presence: 0,
    lastStamp: { x: LONG_AGO, z: LONG_AGO },
    lastRipple: { x: LONG_AGO, z: LONG_AGO, at: LONG_AGO },
    lastLeafAt: LONG_AGO,
    lastSplashAt: LONG_AGO,
  };
}

function moveTo(point: { x: number; y: number; z: number }, x: number, y: number, z: number): void {
  point.x = x;
  point.y = y;
  point.z = z;
}

/**
 * Takes a quarter of the new direction per call and scales the result back to length 1. Heading 1,
 * 0 with a new direction of 0, 1 becomes about 0.95, 0.32. The first call takes the new direction
 * whole, since the old one is 0.
 */
function turnToward(slot: UnitWakeSlot, x: number, z: number): void {
  const dirX = 0.75 * slot.dirX + 0.25 * x;
  const dirZ = 0.75 * slot.dirZ + 0.25 * z;
  const length = Math.sqrt(dirX * dirX + dirZ * dirZ) || 1;
  slot.dirX = dirX / length;
  slot.dirZ = dirZ / length;
}
