import type { Object3D } from 'three';
import { BillboardMesh } from '#client/effects/particles/billboard-mesh';
import {
  BuffParticle,
  type BuffParticleAnchor,
  type BuffParticleEmitSpec,
  type ParticleClock,
} from '#client/effects/particles/buff-particle';
import type { QualityName } from '#client/render/quality-presets';
import { clamp } from '#core/kernel/geometry';

export const BUFF_PARTICLE_CAPACITY: Readonly<Record<QualityName, number>> = {
  low: 900,
  medium: 1650,
  high: 2800,
  ultra: 4000,
};
/** Multiplies the number of particles in bursts and streams. */
export const BUFF_PARTICLE_DENSITY: Readonly<Record<QualityName, number>> = {
  low: 0.48,
  medium: 0.74,
  high: 1,
  ultra: 1.24,
};

const LONGEST_STEP_SEC = 0.1;
const SLOTS_TRIED = 8;
const MOST_DUE_AT_ONCE = 12;
/** A stream that was not updated for this long has ended, together with its unit, status or area. */
const STREAM_MEMORY_SEC = 1;

/**
 * A fixed pool of particles that face the camera. Its owner calls `beginFrame` in every frame, sets the
 * anchors of the visible units, and calls `update`. Particles that are emitted later in the frame need a call
 * of `flushNewlyEmitted`.
 */
export class BillboardParticles {
  densityScale = 1;
  /** Counts the emitted particles, so that those of a stream alternate in position and look. */
  emitSeq = 0;
  private readonly billboards = new BillboardMesh();
  private readonly clock: ParticleClock = { frame: 0, stepSec: 0, elapsedSec: 0 };
  private readonly unitAnchors = new Map<number, BuffParticleAnchor>();
  private readonly emitAccByKey = new Map<string | number, { owed: number; askedAtSec: number }>();
  private particles: BuffParticle[] = [];
  private cursor = 0;
  private activeCount = 0;
  /** All slots from this one on are unused. */
  private usedSlots = 0;
  private hasUnflushedEmits = false;
  private sweptAtSec = 0;
  private rngState = 1374865827;

  constructor(scene: Object3D, quality: QualityName = 'high') {
    this.setQuality(quality);
    scene.add(this.billboards.mesh);
  }

  get elapsedSec(): number {
    return this.clock.elapsedSec;
  }

  /** A different quality needs a pool of a different size, so all particles end. */
  setQuality(quality: QualityName): void {
    const capacity = BUFF_PARTICLE_CAPACITY[quality];
    this.densityScale = BUFF_PARTICLE_DENSITY[quality];
    if (capacity === this.particles.length) return;
    this.particles = Array.from({ length: capacity }, () => new BuffParticle());
    this.billboards.resize(capacity);
    this.cursor = this.activeCount = this.usedSlots = 0;
  }

  /** Valid since the last call of `update` or `flushNewlyEmitted`. */
  getActiveParticleCount(): number {
    return this.activeCount;
  }

  getPoolCapacity(): number {
    return this.particles.length;
  }

  beginFrame(): void {
    this.clock.frame += 1;
  }

  setUnitAnchor(unitId: number, x: number, y: number, z: number): void {
    const { frame } = this.clock;
    const anchor = this.unitAnchors.get(unitId);
    if (!anchor) {
      this.unitAnchors.set(unitId, { x, y, z, prevX: x, prevY: y, prevZ: z, frame });
      return;
    }
    // A unit that comes back into sight has not moved the whole distance in one frame.
    const wasSeen = anchor.frame >= frame - 1;
    anchor.prevX = wasSeen ? anchor.x : x;
    anchor.prevY = wasSeen ? anchor.y : y;
    anchor.prevZ = wasSeen ? anchor.z : z;
    anchor.x = x;
    anchor.y = y;
    anchor.z = z;
    anchor.frame = frame;
  }

  getUnitAnchor(unitId: number): Readonly<BuffParticleAnchor> | undefined {
    return this.unitAnchors.get(unitId);
  }

  removeUnitAnchor(unitId: number): void {
    this.unitAnchors.delete(unitId);
  }

  /** `spec` can be reused by the caller. If the pool is full, the new particle replaces an old one. */
  emit(spec: BuffParticleEmitSpec): void {
    const slot = this.takeSlot();
    const particle = this.particles[slot]!;
    particle.begin(spec, this.anchorOf(spec.anchorUnitId ?? 0));
    particle.wobbleSeed = 2 * Math.PI * this.nextRand();
    particle.rot = spec.rot ?? 2 * Math.PI * this.nextRand();
    this.billboards.dress(slot, spec);
    this.usedSlots = Math.max(this.usedSlots, slot + 1);
    this.hasUnflushedEmits = true;
  }

  /** The number of particles that a steady stream has to emit now. A new stream starts almost at once. */
  consumeRate(key: string | number, perSecond: number, dtSec: number, initialCarry?: number): number {
    let stream = this.emitAccByKey.get(key);
    if (!stream) {
      stream = { owed: initialCarry ?? 0.72 + 0.28 * this.nextRand(), askedAtSec: 0 };
      this.emitAccByKey.set(key, stream);
    }
    const owed = stream.owed + perSecond * this.densityScale * dtSec;
    const due = clamp(Math.floor(owed), 0, MOST_DUE_AT_ONCE);
    stream.owed = owed - due;
    stream.askedAtSec = this.clock.elapsedSec;
    return due;
  }

  /** A random number in [0, 1). Every pool has the same sequence. */
  nextRand(): number {
    let state = this.rngState;
    state ^= state << 13;
    state ^= state >>> 17;
    state ^= state << 5;
    this.rngState = state;
    return ((state >>> 0) % 10000) * 0.0001;
  }

  /** Allocates nothing. */
  update(dtSec: number): void {
    const { clock, particles, billboards, usedSlots } = this;
    clock.stepSec = clamp(dtSec, 0, LONGEST_STEP_SEC);
    clock.elapsedSec += clock.stepSec;
    if (clock.elapsedSec - this.sweptAtSec > STREAM_MEMORY_SEC) this.forgetEndedStreams();
    let live = 0;
    let end = 0;
    for (let slot = 0; slot < usedSlots; slot += 1) {
      const particle = particles[slot]!;
      if (!particle.active) continue;
      particle.age += clock.stepSec;
      if (particle.age >= particle.life) {
        particle.active = false;
        billboards.hide(slot);
        continue;
      }
      particle.move(clock, this.anchorOf(particle.anchorUnitId));
      billboards.show(slot, particle);
      live += 1;
      end = slot + 1;
    }
    this.publish(live, end);
  }

  /** Makes particles visible in this frame that were emitted after `update`. */
  flushNewlyEmitted(): void {
    if (!this.hasUnflushedEmits) return;
    let live = 0;
    for (let slot = 0; slot < this.usedSlots; slot += 1) {
      const particle = this.particles[slot]!;
      if (!particle.active) continue;
      if (particle.age === 0) this.billboards.showNewborn(slot, particle);
      live += 1;
    }
    this.publish(live, this.usedSlots);
  }

  /** Ends all particles at once. */
  clear(): void {
    for (const particle of this.particles) particle.age = particle.life;
    this.update(0);
  }

  dispose(): void {
    this.billboards.dispose();
    this.unitAnchors.clear();
    this.emitAccByKey.clear();
  }

  private anchorOf(unitId: number): BuffParticleAnchor | undefined {
    return unitId > 0 ? this.unitAnchors.get(unitId) : undefined;
  }

  private takeSlot(): number {
    const { particles, cursor } = this;
    let ahead = 0;
    while (ahead < SLOTS_TRIED && particles[(cursor + ahead) % particles.length]!.active) ahead += 1;
    const slot = (cursor + (ahead % SLOTS_TRIED)) % particles.length;
    this.cursor = (slot + 1) % particles.length;
    return slot;
  }

  private publish(live: number, usedSlots: number): void {
    this.activeCount = live;
    this.usedSlots = usedSlots;
    this.hasUnflushedEmits = false;
    this.billboards.upload(usedSlots, this.clock.elapsedSec);
  }

  private forgetEndedStreams(): void {
    for (const [key, { askedAtSec }] of this.emitAccByKey) {
      if (askedAtSec < this.sweptAtSec) this.emitAccByKey.delete(key);
    }
    this.sweptAtSec = this.clock.elapsedSec;
  }
}
