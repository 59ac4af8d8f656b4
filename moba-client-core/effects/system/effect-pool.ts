import { type BufferGeometry, type Material, Mesh, type Object3D, Sprite } from 'three';
import { EffectCrowd } from '#client/effects/system/effect-crowd';

/** Something that is shown for a limited time. In seconds. */
export interface Lifetime {
  age: number;
  life: number;
}

/** A kind of effect that is so frequent that its meshes are reused. */
export interface EffectKind<Effect extends { root: Object3D }> {
  /** Number of unused effects that are kept. Further ones are released. */
  spares: number;
  /** If this many exist, the oldest is reused for a new one. */
  most?: number;
  /** All are drawn at once. Their roots must be meshes with a drawing for that, and `most` must be given. */
  isCrowd?: boolean;
  create(): Effect;
  /** Called every frame. `t` is the share of the lifetime that has passed. */
  pose?(effect: Effect & Lifetime, t: number, dtSec: number): void;
}

/** The active and unused effects of one kind. */
export class EffectPool<Effect extends { root: Object3D }> {
  private readonly live: (Effect & Lifetime)[] = [];
  private readonly spare: (Effect & Lifetime)[] = [];
  private readonly crowd: EffectCrowd | undefined;

  constructor(
    private readonly kind: EffectKind<Effect>,
    private readonly parent: Object3D,
  ) {
    if (!kind.isCrowd) return;
    this.crowd = new EffectCrowd(kind.create().root as Mesh, kind.most!);
    parent.add(this.crowd.mesh);
  }

  /**
   * Returns an effect as its last user left it, so the caller must set everything that varies. For an
   * effect with an unknown duration, use an infinite life and end it by setting the life to 0.
   */
  take(lifeSec: number): Effect & Lifetime {
    if (this.live.length === this.kind.most) this.retire(this.live.shift()!);
    const effect = this.spare.pop() ?? { ...this.kind.create(), age: 0, life: 0 };
    effect.age = 0;
    effect.life = lifeSec;
    effect.root.visible = true;
    if (!effect.root.parent && !this.crowd) this.parent.add(effect.root);
    this.live.push(effect);
    return effect;
  }

  /** Allocates nothing. */
  update(dtSec: number): void {
    const { live } = this;
    let kept = 0;
    for (let k = 0; k < live.length; k += 1) {
      const effect = live[k]!;
      effect.age += dtSec;
      if (effect.age < effect.life) {
        this.kind.pose?.(effect, effect.age / effect.life, dtSec);
        live[kept++] = effect;
      } else this.retire(effect);
    }
    live.length = kept;
    this.crowd?.show(live);
  }

  clear(): void {
    for (const effect of this.live.splice(0)) this.retire(effect);
    this.crowd?.show(this.live);
  }

  private retire(effect: Effect & Lifetime): void {
    effect.root.visible = false;
    if (this.spare.length < this.kind.spares) this.spare.push(effect);
    else freeEffect(effect.root);
  }
}

/** Marks a geometry or material that several effects share and that must not be released with one of them. */
export function shared<Resource extends BufferGeometry | Material>(resource: Resource): Resource {
  resource.userData.isShared = true;
  return resource;
}

/**
 * Removes an effect from the scene and releases its own resources, but no textures and not the geometry that
 * all sprites share.
 */
export function freeEffect(root: Object3D): void {
  root.removeFromParent();
  root.traverse((part) => {
    if (part instanceof Mesh && !part.geometry.userData.isShared) part.geometry.dispose();
    if (!(part instanceof Mesh || part instanceof Sprite)) return;
    for (const material of [part.material].flat()) if (!material.userData.isShared) material.dispose();
  });
}

export function ordered<Drawn extends Object3D>(drawn: Drawn, renderOrder: number): Drawn {
  drawn.renderOrder = renderOrder;
  return drawn;
}
