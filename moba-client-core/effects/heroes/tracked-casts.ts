import { type BufferGeometry, Group, Mesh, type Object3D, type ShaderMaterial, Vector3 } from 'three';
import type { CastUniforms } from '#client/effects/heroes/cast-material';
import { HeroGpuParticles, LONGEST_PARTICLE_STEP_SEC } from '#client/effects/heroes/point-particles';
import type { HeroEffectQuality } from '#client/effects/heroes/timed-effects';
import { ordered } from '#client/effects/system/effect-pool';
import { clamp01, dist } from '#core/kernel/geometry';
import { TIME_SLACK, type Vec2 } from '#core/model/basics';
import type { ClientProjectile } from '#shared/view/battle-objects';

export type CastKind = 'AA' | 'Q' | 'W' | 'E' | 'R';

/** Points are in the scene. */
export interface CastOptions {
  yaw?: number;
  muzzle?: Vector3 | null;
  hero?: Object3D;
  isCrit?: boolean;
  enemies?: readonly Vector3[];
  radiusM?: number;
  durationSec?: number;
  enemy?: boolean;
}

/** Positions of the units as they are drawn. */
export interface ShownUnits {
  getUnitMuzzleWorldPosition(unitId: number): Vector3 | null;
}

export interface Cast extends CastUniforms {
  group: Group;
  life: number;
  /**
   * An effect with a key belongs to an object of the match, and ends in the first frame without that
   * object.
   */
  key: string | undefined;
  seen: boolean;
  materials: Map<string, ShaderMaterial>;
  /** Fraction of a particle carried over to the next frame. */
  carry: number;
  /** The effect of a missile, which does not fade at its end. */
  isFlight?: boolean;
  /** If set, progress is given by the match instead of being calculated from time. */
  warning?: Mesh;
  launch?: MuzzleLaunch;
  step?(time: number, dtSec: number): void;
  complete?(): void;
}

/** A missile is first drawn at the weapon, and then moves gradually onto its actual path. */
interface MuzzleLaunch {
  offset: Vector3;
  traveled: number;
  weight: number;
}

/** What differs between the controllers of different heroes. */
export interface CastFamily<Form, Piece> {
  name: string;
  sparkCapacity: number;
  densities: Partial<Record<HeroEffectQuality, number>>;
  shortestSec: number;
  fadeSec: number;
  discLiftM: number;
  discOrder: number;
  /** Their shaders move them outside the bounds of their geometry. */
  unculled: readonly Piece[];
  createForm(form: Form | 'quad'): BufferGeometry;
  createMaterial(piece: Piece, uniforms: CastUniforms): ShaderMaterial;
}

/** A missile that has already flown for longer when it is first seen has come out of the fog. */
const FRESH_SEC = 0.12;

/**
 * The base class of controllers whose effects follow the missiles, areas and windups of a match, or run for a
 * fixed time.
 */
export class TrackedCasts<Form extends string, Piece extends string> {
  readonly root = new Group();
  density = 1;
  protected readonly tracked = new Map<string, Cast>();
  private readonly casts = new Set<Cast>();
  private readonly forms = new Map<string, BufferGeometry>();
  private readonly launches: { delay: number; release(): void }[] = [];
  private readonly ended: Cast[] = [];
  private pool: HeroGpuParticles | undefined;

  constructor(
    parent: Object3D,
    quality: HeroEffectQuality,
    private readonly family: CastFamily<Form, Piece>,
  ) {
    this.root.name = `${family.name}_vfx`;
    this.setQuality(quality);
    parent.add(this.root);
  }

  setQuality(quality: HeroEffectQuality): void {
    this.density = this.family.densities[quality] ?? 1;
  }

  getActiveEffectCount(): number {
    return this.casts.size + this.launches.length;
  }

  getActiveParticleCount(): number {
    return this.pool?.getActiveCount() ?? 0;
  }

  particles(): HeroGpuParticles {
    if (!this.pool) {
      this.pool = new HeroGpuParticles(this.family.sparkCapacity, `${this.family.name}_sparks`);
      this.root.add(this.pool.points);
    }
    return this.pool;
  }

  /** The number of particles to emit now; `amount` is the number at full quality. */
  meter(cast: Cast, amount: number): number {
    cast.carry += amount * this.density;
    const count = Math.floor(cast.carry);
    cast.carry -= count;
    return count;
  }

  queueLaunch(delaySec: number, release: () => void): void {
    this.launches.push({ delay: delaySec, release });
  }

  begin(kind: string, lifeSec: number, { key, enemy = false }: { key?: string; enemy?: boolean } = {}): Cast {
    const cast: Cast = {
      group: new Group(),
      life: Math.max(this.family.shortestSec, lifeSec),
      key,
      seen: true,
      time: { value: 0 },
      fade: { value: 1 },
      enemy: { value: Number(enemy) },
      materials: new Map(),
      carry: 0,
    };
    cast.group.name = `${this.family.name}_${kind}`;
    this.root.add(cast.group);
    this.casts.add(cast);
    if (key) this.tracked.set(key, cast);
    return cast;
  }

  mesh(cast: Cast, form: Form | 'quad', piece: Piece, renderOrder = 27, parent: Object3D = cast.group): Mesh {
    const { family, forms } = this;
    if (!forms.has(form)) forms.set(form, family.createForm(form));
    if (!cast.materials.has(piece)) cast.materials.set(piece, family.createMaterial(piece, cast));
    const mesh = ordered(new Mesh(forms.get(form)!, cast.materials.get(piece)!), renderOrder);
    mesh.name = mesh.material.name;
    mesh.frustumCulled = !family.unculled.includes(piece);
    parent.add(mesh);
    return mesh;
  }

  disk(cast: Cast, piece: Piece, scale: number): Mesh {
    const disk = this.mesh(cast, 'quad', piece, this.family.discOrder);
    disk.rotation.x = -Math.PI / 2;
    disk.position.y = this.family.discLiftM;
    disk.scale.setScalar(scale);
    return disk;
  }

  retire(cast: Cast | undefined): void {
    if (!cast) return;
    if (cast.key) this.tracked.delete(cast.key);
    this.casts.delete(cast);
    cast.group.removeFromParent();
    for (const material of cast.materials.values()) material.dispose();
  }

  update(dtSec: number): void {
    if (!(dtSec > 0)) return;
    for (let left = Math.min(1, dtSec); left > TIME_SLACK; left -= LONGEST_PARTICLE_STEP_SEC)
      this.pool?.update(left);
    const { launches, ended } = this;
    for (const cast of this.casts) {
      if (this.advance(cast, dtSec)) continue;
      this.retire(cast);
      ended.push(cast);
    }
    // Effects that are created here are first moved in the next frame.
    for (const cast of ended) cast.complete?.();
    ended.length = 0;
    for (let k = launches.length - 1; k >= 0; k -= 1) {
      launches[k]!.delay -= dtSec;
      if (launches[k]!.delay <= TIME_SLACK) launches.splice(k, 1)[0]!.release();
    }
  }

  clear(): void {
    this.launches.length = 0;
    this.pool?.clear();
    for (const cast of this.casts) this.retire(cast);
  }

  dispose(): void {
    this.clear();
    this.pool?.dispose();
    this.root.removeFromParent();
    for (const form of this.forms.values()) form.dispose();
    this.forms.clear();
  }

  /** Extends the effect of an area for as long as the area exists. Returns false if it has none yet. */
  protected prolong(key: string, remainSec: number): boolean {
    const cast = this.tracked.get(key);
    if (!cast) return false;
    cast.seen = true;
    cast.life = cast.time.value + remainSec;
    return true;
  }

  protected charge(cast: Cast, progress: number, scale: number, enemy: boolean): void {
    cast.seen = true;
    cast.time.value = clamp01(progress);
    cast.enemy.value = Number(enemy);
    cast.warning?.scale.setScalar(scale);
    cast.step?.(cast.time.value, 0);
  }

  /** Returns false when the cast is over. */
  private advance(cast: Cast, dtSec: number): boolean {
    if (cast.key && !cast.seen) return false;
    cast.seen = false;
    if (cast.warning) return true;
    cast.time.value += dtSec;
    const time = cast.time.value;
    if (!cast.key && time >= cast.life) return false;
    cast.fade.value = cast.isFlight ? 1 : clamp01((cast.life - time) / this.family.fadeSec);
    cast.step?.(time, dtSec);
    return true;
  }
}

/** In map units. */
export function wayLeftOf({ x, y, maxRange, traveled }: ClientProjectile, target: Vec2 | undefined): number {
  return target ? dist(x, y, target.x, target.y) : Math.max(0, maxRange - traveled);
}

export function isFresh({ traveled, speed }: ClientProjectile, wayLeft: number): boolean {
  return traveled <= FRESH_SEC * speed && wayLeft > 0;
}

export function launchFrom(muzzle: Vector3, onPath: Vector3, traveled: number): MuzzleLaunch {
  return { offset: muzzle.clone().sub(onPath), traveled, weight: 1 };
}

/** The effect is placed on the missile's path. This moves it by the remaining offset from the muzzle. */
export function keepFlying(cast: Cast, traveled: number, wayLeft: number): void {
  const { launch } = cast;
  cast.seen = true;
  if (!launch) return;
  const whole = wayLeft + Math.max(0, traveled - launch.traveled);
  launch.weight = Math.min(launch.weight, wayLeft / Math.max(1e-6, whole));
  cast.group.position.addScaledVector(launch.offset, launch.weight);
}

const WAY = new Vector3();

/**
 * Rotates the body's z axis in the direction between two points, unless they are equal, and returns their
 * distance.
 */
export function aim(body: Object3D, from: Vector3, to: Vector3): number {
  const length = WAY.subVectors(to, from).length();
  if (length <= 0.003) return 0;
  // Uses only yaw and pitch, so that flat objects stay horizontal.
  body.rotation.set(-Math.asin(WAY.y / length), Math.atan2(WAY.x, WAY.z), 0, 'YXZ');
  return length;
}

/** Stretches a body that is one metre long on its z axis between two points. */
export function span(body: Object3D, from: Vector3, to: Vector3, width: number): void {
  const length = aim(body, from, to);
  body.position.copy(from);
  body.scale.set(width, width, length || 1);
  body.visible = length > 0;
}

export function raised(point: Vector3, metres: number): Vector3 {
  return point.clone().setY(point.y + metres);
}
