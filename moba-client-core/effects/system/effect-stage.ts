import { Group, type Object3D, type Scene, Vector3 } from 'three';
import type { BuffParticleSystem } from '#client/effects/particles/buff-particle-system';
import { type EffectKind, EffectPool, freeEffect, type Lifetime } from '#client/effects/system/effect-pool';
import { SphereParticles } from '#client/effects/system/sphere-particles';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import type { QualityName } from '#client/render/quality-presets';
import type { PlayTeam, Team } from '#core/model/basics';

export const VFX_ALLY_RIM_HEX = 0x4fb6d6;
export const VFX_ENEMY_RIM_HEX = 0xff5a4f;

/** An effect that is created for a single use and released at its end. */
export interface TransientFx extends Lifetime {
  root: Object3D;
  update(progress: number, dtSec: number): void;
}

const SHORTEST_LIFE_SEC = 0.0001;

/**
 * The place where all effects of a view are shown. Functions that start an effect take it as their first
 * argument.
 */
export class EffectStage {
  readonly root = new Group();
  readonly spheres: SphereParticles;
  elapsedSec = 0;
  viewerTeam: PlayTeam = 'blue';
  isDoomMode = false;
  localMinionSkinId = 'default';
  /** Gives every bolt of lightning a different shape. */
  transientBoltSeed = 1;

  private readonly pools = new Map<object, EffectPool<{ root: Object3D }>>();
  private readonly transientFx: TransientFx[] = [];
  private readonly focus = { x: 0, z: 0, radiusSq: Infinity };

  constructor(
    readonly scene: Scene,
    public quality: QualityName,
    readonly billboards: BuffParticleSystem,
  ) {
    this.root.name = 'VfxSystemRoot';
    this.spheres = new SphereParticles(this, quality);
    scene.add(this.root);
  }

  setCameraFocus(x: number, z: number, radiusM: number): void {
    this.focus.x = x;
    this.focus.z = z;
    this.focus.radiusSq = radiusM * radiusM;
  }

  isWithinBillboardRange(sceneX: number, sceneZ: number): boolean {
    const { x, z, radiusSq } = this.focus;
    return (sceneX - x) ** 2 + (sceneZ - z) ** 2 <= radiusSq;
  }

  /**
   * The particle system, or undefined if particles there would not be visible: `stage.particlesNear(x,
   * z)?.emit...`.
   */
  particlesNear(sceneX: number, sceneZ: number): BuffParticleSystem | undefined {
    return this.isWithinBillboardRange(sceneX, sceneZ) ? this.billboards : undefined;
  }

  isHostile(team: Team): boolean {
    return team !== 'neutral' && team !== this.viewerTeam;
  }

  /** The rim of an area is coloured by team, because it tells players whether to leave the area. */
  rimColorOf(team: Team): number {
    return this.isHostile(team) ? VFX_ENEMY_RIM_HEX : VFX_ALLY_RIM_HEX;
  }

  /** Starts a pooled effect. The caller then sets its position and colours. */
  take<Effect extends { root: Object3D }>(kind: EffectKind<Effect>, lifeSec: number): Effect & Lifetime {
    let pool = this.pools.get(kind) as EffectPool<Effect> | undefined;
    if (!pool) {
      pool = new EffectPool(kind, this.root);
      this.pools.set(kind, pool);
    }
    return pool.take(lifeSec);
  }

  addTransientFx(entry: TransientFx): void {
    this.root.add(entry.root);
    this.transientFx.push(entry);
  }

  update(dtSec: number): void {
    this.elapsedSec += dtSec;
    this.spheres.update(dtSec);
    for (const pool of this.pools.values()) pool.update(dtSec);
    for (let k = this.transientFx.length - 1; k >= 0; k -= 1) {
      const entry = this.transientFx[k]!;
      entry.age += dtSec;
      entry.update(Math.min(1, entry.age / Math.max(entry.life, SHORTEST_LIFE_SEC)), dtSec);
      if (entry.age < entry.life) continue;
      freeEffect(entry.root);
      this.transientFx.splice(k, 1);
    }
  }

  /** Ends all effects at once. */
  clear(): void {
    this.spheres.clear();
    for (const pool of this.pools.values()) pool.clear();
    for (const { root } of this.transientFx.splice(0)) freeEffect(root);
  }

  dispose(): void {
    this.spheres.dispose();
    freeEffect(this.root);
  }
}

/**
 * The scene point at a height above the ground, for a position on the map. Code that runs in every frame
 * should pass `out`.
 */
export function groundPoint(coreX: number, coreY: number, heightM = 0, out = new Vector3()): Vector3 {
  return out.set(coreX / 100, terrainElevationAtCore(coreX, coreY) + heightM, -coreY / 100);
}
