import {
  type BufferGeometry,
  Group,
  type IUniform,
  type Material,
  Mesh,
  type Object3D,
  PlaneGeometry,
  type ShaderMaterial,
  type Vector3,
} from 'three';
import type { HeroGpuParticles } from '#client/effects/heroes/point-particles';
import { setOpacityUniform } from '#client/effects/heroes/streak-material';
import { freeEffect, ordered, shared } from '#client/effects/system/effect-pool';
import type { QualityName } from '#client/render/quality-presets';
import { clamp } from '#core/kernel/geometry';

/** "studio" is for images that need not be rendered in real time. */
export type HeroEffectQuality = QualityName | 'studio';

export const LONGEST_EFFECT_STEP_SEC = 0.1;

export type Pose = (progress: number, dtSec: number) => void;
export type Piece = Mesh<BufferGeometry, ShaderMaterial>;

interface TimedEffect {
  root: Object3D;
  age: number;
  maxAge: number;
  update: Pose;
  followObject: Object3D | undefined;
  clocks: IUniform<number>[];
}

/** The base class of controllers whose effects are created with a cast and last for a fixed time. */
export class TimedEffects {
  readonly root = new Group();
  /** The time that all shaders use. */
  elapsedSec = 0;
  private readonly effects: TimedEffect[] = [];
  private readonly tasks: { delay: number; run(): void }[] = [];
  private readonly shapes = new Map<unknown, Map<string, BufferGeometry>>();

  constructor(
    parent: Object3D,
    name: string,
    readonly pool: HeroGpuParticles,
  ) {
    this.root.name = name;
    parent.add(this.root.add(pool.points));
  }

  setQuality(quality: HeroEffectQuality): void {
    this.setPixelRatio(quality === 'low' ? 1 : 1.5);
  }

  setPixelRatio(ratio: number): void {
    this.pool.setPixelRatio(ratio);
  }

  getActiveEffectCount(): number {
    return this.effects.length;
  }

  getActiveParticleCount(): number {
    return this.pool.getActiveCount();
  }

  /** Returns the shape for these sizes, which is built only once. */
  shape<Measures extends number[]>(build: (...measures: Measures) => BufferGeometry, ...measures: Measures) {
    const built = this.shapes.get(build) ?? new Map<string, BufferGeometry>();
    const key = measures.join();
    this.shapes.set(build, built);
    if (!built.has(key)) built.set(key, shared(build(...measures)));
    return built.get(key)!;
  }

  /** Adds a flat, horizontal square. It can rotate about y. */
  lay(
    parent: Object3D,
    material: ShaderMaterial,
    { edge, y, order = 26 }: { edge: number; y: number; order?: number },
  ): Piece {
    return put(parent, new Mesh(this.shape(createFlatGeometry, edge, edge), material), { y, order });
  }

  /** `root` must be complete. It is released when the effect ends. */
  addEffect(root: Object3D, maxAge: number, update: Pose, followObject?: Object3D): void {
    this.root.add(root);
    this.effects.push({ root, age: 0, maxAge, update, followObject, clocks: clocksOf(root) });
  }

  schedule(delaySec: number, run: () => void): void {
    this.tasks.push({ delay: delaySec, run });
  }

  /** During a long frame the effects run slower, but none is skipped. */
  update(dtSec: number): void {
    const { tasks, effects } = this;
    const dt = clamp(dtSec, 0, LONGEST_EFFECT_STEP_SEC);
    this.elapsedSec += dt;
    for (let k = tasks.length - 1; k >= 0; k -= 1) {
      tasks[k]!.delay -= dt;
      if (tasks[k]!.delay <= 0) tasks.splice(k, 1)[0]!.run();
    }
    for (let k = effects.length - 1; k >= 0; k -= 1) {
      const effect = effects[k]!;
      effect.age += dt;
      if (effect.age >= effect.maxAge) {
        freeEffect(effect.root);
        effects.splice(k, 1);
        continue;
      }
      if (effect.followObject) effect.root.position.copy(effect.followObject.position);
      for (const clock of effect.clocks) clock.value = this.elapsedSec;
      effect.update(effect.age / effect.maxAge, dt);
    }
    this.pool.update(dt);
  }

  clearTransientEffects(): void {
    this.tasks.length = 0;
    for (const { root } of this.effects.splice(0)) freeEffect(root);
    this.pool.clear();
  }

  /** Ends all effects. */
  clear(): void {
    this.clearTransientEffects();
  }

  dispose(): void {
    this.clear();
    this.pool.dispose();
    this.root.removeFromParent();
    for (const built of this.shapes.values()) for (const shape of built.values()) shape.dispose();
  }
}

export interface Placing {
  order?: number;
  y?: number;
  z?: number;
  /** Rotation about x, y and z. */
  turn?: readonly [number, number, number];
}

export function put<Part extends Mesh<BufferGeometry, Material>>(
  parent: Object3D,
  part: Part,
  placing: Placing,
): Part {
  const { order = 0, y = 0, z = 0, turn } = placing;
  part.position.set(0, y, z);
  if (turn) part.rotation.set(...turn);
  parent.add(ordered(part, order));
  return part;
}

export function groupAt(position: Vector3, yaw = 0): Group {
  const group = new Group();
  group.position.copy(position);
  group.rotation.y = yaw;
  return group;
}

/** A new point at this distance in the direction of the yaw, and this much higher. */
export function ahead(from: Vector3, yaw: number, forwardM: number, upM = 0): Vector3 {
  return from.clone().set(from.x + forwardM * Math.sin(yaw), from.y + upM, from.z + forwardM * Math.cos(yaw));
}

/** Sets the progress of a piece's lifetime, and its opacity if that changes as well. */
export function age({ material }: Piece, progress: number, opacity?: number): void {
  if (material.uniforms.uProgress) material.uniforms.uProgress.value = progress;
  if (opacity !== undefined) setOpacityUniform(material, opacity);
}

export function easeOut(share: number, power: number): number {
  return 1 - (1 - Math.min(1, share)) ** power;
}

export function clocksOf(root: Object3D): IUniform<number>[] {
  const clocks: IUniform<number>[] = [];
  root.traverse((part) => {
    const clock = (part as Partial<Piece>).material?.uniforms?.uTime;
    if (clock) clocks.push(clock);
  });
  return clocks;
}

export function createFlatGeometry(width: number, length: number): BufferGeometry {
  return new PlaneGeometry(width, length).rotateX(-Math.PI / 2);
}

export function createUprightGeometry(edge: number): BufferGeometry {
  return new PlaneGeometry(edge, edge);
}
