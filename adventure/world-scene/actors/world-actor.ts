import {
  CircleGeometry,
  type ColorRepresentation,
  Group,
  Mesh,
  RingGeometry,
  type Texture,
  Vector3,
} from 'three';
import { groundDistance } from '#adventure/common/ground-geometry';
import type { ActorAnimState } from '#adventure/world-scene/actors/actor-clips';
import {
  type ActorAppearance,
  ActorModel,
  fetchActorModel,
  heroIdOfAsset,
  normalizeWorldAssetId,
} from '#adventure/world-scene/actors/actor-model';
import { createFlyingSpiritSword } from '#adventure/world-scene/actors/flying-sword';
import { layFlat, type Marker, markerMaterial } from '#adventure/world-scene/visuals/marker-shapes';
import type { ModelLod } from '#client/assets/asset-catalog';
import type { AssetManager, ModelInstance } from '#client/assets/asset-manager';
import { wrapAngleDelta } from '#client/platform/scene-coordinates';
import { disposeObjectResources } from '#client/render/object-resources';
import type { ScenePoint } from '#core/sessions/arena-scene';

export interface MmoActorOptions extends Partial<ActorAppearance> {
  id: string;
  assetId: string;
  preferredLod?: ModelLod;
  castShadow?: boolean;
  showShadowDisc?: boolean;
  /** Colour of the ring on the ground. Without it, there is none. */
  ringColor?: ColorRepresentation;
  ringRadius?: number;
  enableFlightSword?: boolean;
}

/** The colours of the rings below enemies. */
export const ENEMY_RINGS = { boss: '#e879f9', elite: '#fb923c', mob: '#f43f5e' } as const;

const HIT_FLASH_SEC = 0.14;
const ARRIVED_M = 0.03;
const GOAL = new Vector3();

/**
 * A figure displayed in the open world or an arena. The owner adds `root` to the scene, sets the first
 * position with `snap` and then calls `syncTransform`, `playState` and `update` in every frame.
 */
export class MmoActor {
  readonly root = new Group();
  /** What lies on the ground below the figure. */
  readonly marks = new Group();
  /** Resolves when the first model has been loaded or is no longer needed. */
  readonly ready: Promise<void>;
  state: ActorAnimState = 'idle';
  private appearance: ActorAppearance;
  private model: ActorModel | undefined;
  /** The asset that a generated figure stands for at the moment. */
  private standsFor: ModelInstance | undefined;
  private readonly container = new Group();
  private readonly ring: Marker | undefined;
  private readonly shadowDisc: Marker | undefined;
  private readonly sword: Group | undefined;
  private isFlying = false;
  private flashSec = 0;
  private loadSeq = 0;

  constructor(
    private readonly assets: AssetManager,
    private readonly envMap: Texture | null,
    private readonly options: MmoActorOptions,
  ) {
    const { id, assetId, heroId, skinId, scale = 1, ringColor, ringRadius } = options;
    this.appearance = appearanceOf({ assetId, heroId, skinId, scale });
    this.root.name = `MmoActor_${id}`;
    this.root.add(this.container, this.marks);
    if (options.showShadowDisc ?? true) {
      const disc = layFlat(new CircleGeometry(0.92 * (ringRadius ?? 0.95), 20), 0.04);
      this.shadowDisc = new Mesh(disc, markerMaterial(0x090d16, 0.34));
      this.marks.add(this.shadowDisc);
    }
    if (ringColor !== undefined) {
      const radius = ringRadius ?? 1.05;
      this.ring = new Mesh(
        layFlat(new RingGeometry(0.84 * radius, radius, 28), 0.06),
        markerMaterial(ringColor, 0.72),
      );
      this.marks.add(this.ring);
    }
    if (options.enableFlightSword) {
      this.sword = createFlyingSpiritSword();
      this.root.add(this.sword);
    }
    this.ready = this.loadModel();
  }

  /** 0 until the model has been loaded. */
  get heightM(): number {
    return this.model?.heightM ?? 0;
  }

  /** Whether the animation of an attack, cast or dash is still running. Playing "idle" would interrupt it. */
  get isActing(): boolean {
    return this.model?.motion.isActing ?? false;
  }

  /** Whether the figure, which moves smoothly, has yet to reach this position. */
  isOnTheWayTo(place: ScenePoint): boolean {
    return groundDistance(this.root.position, place) > ARRIVED_M;
  }

  /** Replaces the model. Position, animation and ring stay the same. */
  swapAppearance(assetId: string, heroId?: string, skinId?: string, scale = this.appearance.scale): void {
    const wanted = appearanceOf({ assetId, heroId, skinId, scale });
    if (JSON.stringify(wanted) === JSON.stringify(this.appearance)) return;
    this.appearance = wanted;
    this.standsFor = undefined;
    void this.loadModel();
  }

  /** With `force`, the current animation is restarted. */
  playState(state: ActorAnimState, force = false): void {
    if (state === this.state && !force) return;
    this.state = state;
    this.model?.motion.play(state);
  }

  syncTransform(
    x: number,
    y: number,
    z: number,
    facing: number,
    flying: boolean,
    dtSec: number,
    snap = false,
  ): void {
    const { rotation } = this.container;
    this.root.position.lerp(GOAL.set(x, y, z), snap ? 1 : Math.min(1, 16 * dtSec));
    rotation.y = snap ? facing : rotation.y + wrapAngleDelta(rotation.y, facing) * Math.min(1, 14 * dtSec);
    this.isFlying = flying;
    if (this.shadowDisc) this.shadowDisc.visible = !flying;
    if (!this.sword) return;
    this.sword.visible = flying;
    this.sword.rotation.y = rotation.y;
  }

  update(dtSec: number, timeSec: number): void {
    const { model, sword, standsFor } = this;
    if (standsFor && this.assets.mayLoadModelFile(standsFor.assetId, standsFor.lod)) void this.loadModel();
    model?.motion.update(dtSec);
    model?.weapons?.update?.(dtSec, timeSec, model.motion.clipName);
    const bob = 0.12 * Math.sin(4.5 * timeSec);
    if (sword) sword.position.y = bob;
    this.container.position.y = sword && this.isFlying ? 0.16 + bob : 0;
    if (this.flashSec <= 0) return;
    this.flashSec -= dtSec;
    model?.setFlashing(this.flashSec > 0);
  }

  setRingHighlight(on: boolean, color?: ColorRepresentation): void {
    const { ring } = this;
    if (!ring) return;
    if (color !== undefined) ring.material.color.set(color);
    ring.material.opacity = on ? 0.96 : 0.45;
    ring.scale.setScalar(on ? 1.18 : 1);
  }

  triggerHitFlash(): void {
    this.flashSec = HIT_FLASH_SEC;
  }

  dispose(): void {
    // Makes running requests outdated.
    this.loadSeq += 1;
    this.model?.dispose();
    this.model = undefined;
    disposeObjectResources(this.root.removeFromParent());
  }

  private async loadModel(): Promise<void> {
    const seq = ++this.loadSeq;
    const { preferredLod = 'lod0', castShadow = true } = this.options;
    const { standsFor } = this;
    this.standsFor = undefined;
    const instance = await fetchActorModel(this.assets, this.appearance, preferredLod);
    if (seq !== this.loadSeq) return;
    if (instance.isFallback) this.standsFor = instance;
    // The file has failed to load once more.
    if (instance.isFallback && standsFor?.assetId === instance.assetId) return;
    this.model?.dispose();
    this.model = new ActorModel(instance, this.appearance, { envMap: this.envMap, castShadow });
    this.container.add(this.model.root);
    this.playState(this.state, true);
  }
}

function appearanceOf(given: ActorAppearance): ActorAppearance {
  const assetId = normalizeWorldAssetId(given.assetId);
  return { ...given, assetId, heroId: given.heroId ?? heroIdOfAsset(assetId) };
}
