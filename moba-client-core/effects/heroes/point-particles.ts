/*
 * Simulates short-lived particles on the CPU and draws them as one set of points. Each property
 * has its own flat array indexed by slot, and the arrays that the shaders read are also the
 * geometry's attributes, so writing to a slot changes the data to be uploaded. Emitting fills the
 * slot under a ring cursor, and `update` then steps the used slots, sets the draw range and marks
 * the buffers for upload. New particles therefore appear only after the next `update`.
 */
import { BufferAttribute, BufferGeometry, DynamicDrawUsage, Points, type Vector3Like } from 'three';
import {
  between,
  type HeroGpuParticleEmitSpec,
  type ParticleLife,
  type RingEmitSpec,
} from '#client/effects/heroes/point-particle';
import { createPointMaterial } from '#client/effects/heroes/point-shaders';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { clamp, lerp, TURN } from '#core/kernel/geometry';

export const LONGEST_PARTICLE_STEP_SEC = 0.05;
const LEAST_CAPACITY = 128;
const DEFAULT_DRAG = 0.96;
const ABOVE_GROUND_M = 0.02;

/**
 * The floats of each slot by name: first those that the shaders read, then those that only the simulation
 * uses.
 */
const DRAWN = { position: 3, aSize: 1, aAlpha: 1, aColor: 3, aStyle: 1, aAngle: 1, aVel: 3 };
const STEPPED = {
  gravity: 1,
  decay: 1,
  turbulence: 1,
  age: 1,
  /** 0 in an unused slot. */
  life: 1,
  sizeStart: 1,
  sizeEnd: 1,
  alpha: 1,
  spin: 1,
  seed: 1,
  floor: 1,
  colorStart: 3,
  colorEnd: 3,
};

/**
 * The particles of one hero, drawn in a single call. When all slots are used, new particles replace the
 * oldest.
 */
export class HeroGpuParticles {
  readonly points = new Points(new BufferGeometry(), createPointMaterial());
  private readonly capacity: number;
  private readonly slots: Record<keyof typeof DRAWN | keyof typeof STEPPED, Float32Array>;
  private readonly attributes: BufferAttribute[] = [];
  /**
   * The next slot to fill. It moves on by one and wraps around, so the slot it reaches in a full
   * pool was filled longest ago.
   */
  private cursor = 0;
  private activeCount = 0;
  /** All slots from this one on are unused. */
  private usedSlots = 0;
  private elapsedSec = 0;

  constructor(capacity = 1800, name = 'hero_gpu_particles') {
    this.capacity = Math.max(LEAST_CAPACITY, capacity);
    const columns = Object.entries({ ...DRAWN, ...STEPPED });
    this.slots = Object.fromEntries(
      columns.map(([key, size]) => [key, new Float32Array(size * this.capacity)]),
    ) as typeof this.slots;
    for (const [key, size] of Object.entries(DRAWN)) {
      const attribute = new BufferAttribute(this.slots[key as keyof typeof DRAWN], size);
      this.points.geometry.setAttribute(key, attribute.setUsage(DynamicDrawUsage));
      this.attributes.push(attribute);
    }
    // Culling is off because the particles move without the bounding volume of the geometry being
    // updated.
    Object.assign(this.points, { name, frustumCulled: false, renderOrder: 36 });
    this.clear();
  }

  setPixelRatio(ratio: number): void {
    this.points.material.uniforms.uPixelRatio!.value = clamp(ratio, 0.75, 2);
  }

  getActiveCount(): number {
    return this.activeCount;
  }

  emit(spec: HeroGpuParticleEmitSpec): void {
    this.place(this.take(spec), spec.x, spec.y, spec.z, finite(spec.vx), finite(spec.vz));
  }

  /**
   * Splits the speed into a part away from the centre and a part along the circle. At bearing 0,
   * an outward speed of 2 and a sideways speed of 1 give `vx` 2 and `vz` 1.
   */
  emitAround({ x, y, z }: Vector3Like, spec: RingEmitSpec): void {
    const { bearing = between(0, TURN), radius, height, outward = 0, sideways = 0 } = spec;
    const cos = Math.cos(bearing);
    const sin = Math.sin(bearing);
    const vx = outward * cos - sideways * sin;
    const vz = outward * sin + sideways * cos;
    this.place(this.take(spec), x + radius * cos, y + height, z + radius * sin, vx, vz);
  }

  /** Allocates nothing. During a long frame the particles move more slowly. */
  update(dtSec: number): void {
    if (this.usedSlots === 0) return;
    const dt = clamp(dtSec, 0.0001, LONGEST_PARTICLE_STEP_SEC);
    const { life, aAlpha } = this.slots;
    this.elapsedSec += dt;
    // Tracks the end of the last living slot, so the range shrinks when the particles at its end
    // die. Dead slots before it are still drawn, but their alpha of 0 gives them no size.
    let used = 0;
    for (let slot = 0; slot < this.usedSlots; slot += 1) {
      if (life[slot] === 0) continue;
      if (this.step(slot, dt)) used = slot + 1;
      else {
        life[slot] = aAlpha[slot] = 0;
        this.activeCount -= 1;
      }
    }
    this.show(used);
    this.flushAttributes(used);
  }

  flushAttributes(count: number): void {
    if (count === 0) return;
    for (const attribute of this.attributes) {
      attribute.clearUpdateRanges();
      // Ranges count array elements, not particles, so they are multiplied by the item size.
      attribute.addUpdateRange(0, count * attribute.itemSize);
      attribute.needsUpdate = true;
    }
  }

  clear(): void {
    this.slots.life.fill(0);
    this.slots.aAlpha.fill(0);
    this.activeCount = 0;
    this.show(0);
  }

  dispose(): void {
    this.points.geometry.dispose();
    this.points.material.dispose();
  }

  private take(spec: ParticleLife): number {
    const s = this.slots;
    const slot = this.cursor;
    this.cursor = (slot + 1) % this.capacity;
    // Overwriting a living particle leaves the count unchanged, so this test must come before the
    // new life is written.
    if (s.life[slot] === 0) this.activeCount += 1;
    this.usedSlots = Math.max(this.usedSlots, slot + 1);
    const drag = finite(spec.drag) > 0 ? spec.drag! : DEFAULT_DRAG;
    // Turns the share kept per sixtieth of a second into a rate for `exp`: 0.943 becomes about
    // 3.52 per second. The loss of speed then does not depend on the frame rate. The lower limit
    // of 0.01 bounds the rate.
    s.decay[slot] = drag > 1 ? drag : -60 * Math.log(Math.max(0.01, drag));
    s.aVel[3 * slot + 1] = finite(spec.vy);
    s.gravity[slot] = finite(spec.gravity);
    s.turbulence[slot] = spec.turbulence ?? 0;
    s.age[slot] = 0;
    // The minimum keeps a living slot from holding 0, which marks an unused one.
    s.life[slot] = Math.max(0.05, spec.life);
    s.aSize[slot] = s.sizeStart[slot] = spec.sizeStart;
    s.sizeEnd[slot] = spec.sizeEnd;
    s.aAlpha[slot] = s.alpha[slot] = spec.alpha ?? 0.92;
    s.aStyle[slot] = spec.style ?? 0;
    s.aAngle[slot] = spec.angle ?? between(0, TURN);
    s.spin[slot] = spec.spin ?? 0;
    s.seed[slot] = between(0, 10 * TURN);
    const { colorStart, colorEnd = colorStart } = spec;
    for (let channel = 0; channel < 3; channel += 1) {
      const k = 3 * slot + channel;
      // The shifts are 16, 8 and 0 for red, green and blue. The green of 0xffedb1 is 0xed, or 237
      // / 255, about 0.93.
      const shift = 16 - 8 * channel;
      s.aColor[k] = s.colorStart[k] = ((colorStart >> shift) & 0xff) / 0xff;
      s.colorEnd[k] = ((colorEnd >> shift) & 0xff) / 0xff;
    }
    return slot;
  }

  private place(slot: number, x: number, y: number, z: number, vx: number, vz: number): void {
    const { position, aVel, floor } = this.slots;
    position[3 * slot] = x;
    position[3 * slot + 1] = y;
    position[3 * slot + 2] = z;
    aVel[3 * slot] = vx;
    aVel[3 * slot + 2] = vz;
    // The terrain is sampled once, with scene metres converted to core units and z reversed. A
    // particle that drifts sideways keeps the floor of its starting point.
    floor[slot] = terrainElevationAtCore(100 * x, -100 * z) + ABOVE_GROUND_M;
  }

  /** Returns false when the particle has ended. */
  private step(slot: number, dt: number): boolean {
    const s = this.slots;
    const { aVel, position } = s;
    s.age[slot]! += dt;
    const t = s.age[slot]! / s.life[slot]!;
    const k = 3 * slot;
    const kept = Math.exp(-s.decay[slot]! * dt);
    const phase = s.seed[slot]! + 7 * this.elapsedSec;
    const wobble = s.turbulence[slot]! * dt;
    // Without turbulence `wobble` is 0 and the sine is skipped. The seed gives each particle its
    // own phase.
    aVel[k] = aVel[k]! * kept + (wobble && Math.sin(phase) * wobble);
    aVel[k + 1] = (aVel[k + 1]! + s.gravity[slot]! * dt) * kept;
    aVel[k + 2] = aVel[k + 2]! * kept + (wobble && Math.cos(1.13 * phase) * wobble);
    // Written as a negation so that a `t` that is not a number also ends the particle. The check
    // comes before the position changes, so a velocity that is not finite never reaches it.
    if (!(t < 1 && Number.isFinite(aVel[k]! + aVel[k + 1]! + aVel[k + 2]!))) return false;
    for (let axis = k; axis < k + 3; axis += 1) {
      position[axis]! += aVel[axis]! * dt;
      s.aColor[axis] = lerp(s.colorStart[axis]!, s.colorEnd[axis]!, t);
    }
    position[k + 1] = Math.max(position[k + 1]!, s.floor[slot]!);
    s.aAngle[slot]! += s.spin[slot]! * dt;
    s.aSize[slot] = lerp(s.sizeStart[slot]!, s.sizeEnd[slot]!, t);
    // Fades in over the first 2/15 of the life and out over all of it. At a tenth of the life the
    // alpha is about 0.65 of its full value.
    s.aAlpha[slot] = s.alpha[slot]! * Math.min(1, 7.5 * t) * (1 - t) ** 1.35;
    return true;
  }

  private show(count: number): void {
    this.usedSlots = count;
    this.points.geometry.setDrawRange(0, count);
    this.points.visible = count > 0;
  }
}

/**
 * Replaces a missing, infinite or NaN value with 0.
 */
function finite(value: number | undefined): number {
  return Number.isFinite(value) ? value! : 0;
}
