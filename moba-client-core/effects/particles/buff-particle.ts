export const BuffParticleShape = {
  ORB: 0,
  SPARK: 1,
  FLAME: 2,
  MIST: 3,
  STAR: 4,
  SHARD: 5,
  DROPLET: 6,
  LIGHTNING: 7,
  RING: 8,
  SLASH_MARK: 9,
  PLUS_CROSS: 10,
  CHEVRON: 11,
  SNOWFLAKE: 12,
} as const;
export type BuffParticleShape = (typeof BuffParticleShape)[keyof typeof BuffParticleShape];

/** In scene metres, seconds and radians. Missing values are 0 unless noted otherwise. */
export interface BuffParticleEmitSpec {
  x: number;
  y: number;
  z: number;
  vx?: number;
  vy?: number;
  vz?: number;
  /** Negative values pull down. */
  gravity?: number;
  /** Only slows down the horizontal movement. */
  drag?: number;
  life: number;
  /** Height of the quad. */
  sizeStart: number;
  sizeEnd: number;
  /** Colours of the body and of the bright core, as 0xRRGGBB. */
  colorA: number;
  colorB: number;
  /** Defaults to 0.9. */
  opacity?: number;
  shape: BuffParticleShape;
  /** Brightens the core. Defaults to 0.55. */
  addMix?: number;
  /** Aligns the quad with its movement on the screen, and makes it longer at higher speeds. */
  stretch?: number;
  /** Ratio of width to height. Defaults to 1. */
  aspect?: number;
  /** Random by default. */
  rot?: number;
  rotSpeed?: number;
  anchorUnitId?: number;
  /** How much of the anchor's movement the particle follows, from 0 to 1. */
  followStrength?: number;
  /** If a speed and a radius are set, the particle circles around its anchor. */
  orbitSpeed?: number;
  orbitRadius?: number;
  orbitExpand?: number;
  orbitAngle?: number;
  wobbleAmp?: number;
  wobbleFreq?: number;
}

/** The position of a unit in this frame and in the previous one. */
export interface BuffParticleAnchor {
  x: number;
  y: number;
  z: number;
  prevX: number;
  prevY: number;
  prevZ: number;
  /** The last frame in which it was set. */
  frame: number;
}

/** Values that are the same for all particles in one step. */
export interface ParticleClock {
  frame: number;
  stepSec: number;
  elapsedSec: number;
}

const SHORTEST_LIFE_SEC = 0.06;
const TIGHTEST_ORBIT_M = 0.12;

/**
 * The values that change during a particle's life. Its colours and shape are only stored on the graphics
 * card.
 */
export class BuffParticle {
  active = false;
  x = 0;
  y = 0;
  z = 0;
  vx = 0;
  vy = 0;
  vz = 0;
  gravity = 0;
  drag = 0;
  age = 0;
  life = 1;
  sizeStart = 0.2;
  sizeEnd = 0;
  opacity = 0;
  rot = 0;
  rotSpeed = 0;
  anchorUnitId = 0;
  /**
   * The frame in which its anchor was set when it was created; earlier movements of the anchor are ignored.
   */
  anchorFrame = 0;
  followStrength = 0;
  orbitSpeed = 0;
  orbitRadius = 0;
  orbitExpand = 0;
  orbitAngle = 0;
  /** Height above the anchor, for particles that circle around it. */
  relY = 0;
  wobbleAmp = 0;
  wobbleFreq = 0;
  wobbleSeed = 0;

  /** Sets everything except values that are only used for drawing. */
  begin(spec: BuffParticleEmitSpec, anchor: BuffParticleAnchor | undefined): void {
    this.active = true;
    this.x = spec.x;
    this.y = spec.y;
    this.z = spec.z;
    this.vx = spec.vx ?? 0;
    this.vy = spec.vy ?? 0;
    this.vz = spec.vz ?? 0;
    this.gravity = spec.gravity ?? 0;
    this.drag = spec.drag ?? 0;
    this.age = 0;
    this.life = Math.max(SHORTEST_LIFE_SEC, spec.life);
    this.sizeStart = spec.sizeStart;
    this.sizeEnd = spec.sizeEnd;
    this.opacity = spec.opacity ?? 0.9;
    this.rotSpeed = spec.rotSpeed ?? 0;
    this.anchorUnitId = spec.anchorUnitId ?? 0;
    this.anchorFrame = anchor?.frame ?? -1;
    this.followStrength = spec.followStrength ?? 0;
    this.orbitSpeed = spec.orbitSpeed ?? 0;
    this.orbitRadius = spec.orbitRadius ?? 0;
    this.orbitExpand = spec.orbitExpand ?? 0;
    this.orbitAngle = spec.orbitAngle ?? 0;
    this.relY = anchor ? spec.y - anchor.y : 0;
    this.wobbleAmp = spec.wobbleAmp ?? 0;
    this.wobbleFreq = spec.wobbleFreq ?? 0;
  }

  /** Called for every live particle in every frame. */
  move(clock: ParticleClock, anchor: BuffParticleAnchor | undefined): void {
    if (anchor && this.orbitSpeed !== 0 && this.orbitRadius > 0.01) this.circle(clock, anchor);
    else {
      // An anchor that was not set in this frame is out of sight; following it would reveal its position.
      if (anchor?.frame === clock.frame && this.anchorFrame !== clock.frame) this.follow(anchor);
      this.fly(clock);
    }
    this.rot += this.rotSpeed * clock.stepSec;
  }

  private circle({ stepSec, elapsedSec }: ParticleClock, anchor: BuffParticleAnchor): void {
    this.orbitAngle += this.orbitSpeed * stepSec;
    this.orbitRadius = Math.max(TIGHTEST_ORBIT_M, this.orbitRadius + this.orbitExpand * stepSec);
    this.relY += this.vy * stepSec;
    const wobble =
      this.wobbleAmp > 0 ? this.wobbleAmp * Math.sin(elapsedSec * this.wobbleFreq + this.wobbleSeed) : 0;
    const radius = this.orbitRadius + wobble;
    const pull = 1 - Math.exp(-stepSec * (14 + 52 * this.followStrength));
    const dx = pull * (anchor.x + Math.cos(this.orbitAngle) * radius - this.x);
    const dz = pull * (anchor.z + Math.sin(this.orbitAngle) * radius - this.z);
    this.x += dx;
    this.y += pull * (anchor.y + this.relY - this.y);
    this.z += dz;
    if (stepSec <= 0.0001) return;
    this.vx = dx / stepSec;
    this.vz = dz / stepSec;
    this.vy += this.gravity * stepSec;
  }

  private follow(anchor: BuffParticleAnchor): void {
    this.x += this.followStrength * (anchor.x - anchor.prevX);
    this.y += this.followStrength * (anchor.y - anchor.prevY);
    this.z += this.followStrength * (anchor.z - anchor.prevZ);
  }

  private fly({ stepSec, elapsedSec }: ParticleClock): void {
    if (this.drag > 0) {
      const kept = Math.exp(-this.drag * stepSec);
      this.vx *= kept;
      this.vz *= kept;
    }
    this.vy += this.gravity * stepSec;
    this.x += this.vx * stepSec;
    this.y += this.vy * stepSec;
    this.z += this.vz * stepSec;
    if (this.wobbleAmp <= 0) return;
    const phase = elapsedSec * this.wobbleFreq + this.wobbleSeed;
    this.x += this.wobbleAmp * Math.cos(phase) * stepSec;
    this.z += this.wobbleAmp * Math.sin(phase) * stepSec;
  }
}
