import type { Object3D, Scene, Texture } from 'three';
import type { BuffParticleSystem } from '#client/effects/particles/buff-particle-system';
import type { QualityName } from '#client/render/quality-presets';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import type { ClientProjectile, ZoneRecord } from '#shared/view/battle-objects';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** What effects are built on. */
export interface EffectsSite {
  scene: Scene;
  quality: QualityName;
  envMap: Texture | null;
  /** One pool, shared with the units. */
  particles: BuffParticleSystem;
}

/** Effects in the 3D world. Places are map units. */
export interface BattleEffects {
  spawnMoveOrderPing(x: number, y: number, attackMove: boolean): void;
  spawnAttackTargetPulse(x: number, y: number, radius: number): void;
  spawnWorldPing(x: number, y: number, pingType: number): void;
  spawnCast(cast: ShownCast): void;
  /** A hero's blow or skill has struck. */
  spawnHit(target: InterpolatedUnit, source: InterpolatedUnit): void;
  spawnTowerCollapse(structure: FallenStructure, kind: 'turret' | 'inhibitor' | 'nexus'): void;
  syncProjectiles(projectiles: readonly ClientProjectile[]): void;
  syncZones(zones: readonly ZoneRecord[]): void;
  update(dtSec: number): void;
  dispose(): void;

  // What loading hands over, for effects that have a use for it.
  setLocalMinionSkinId?(skinId: string): void;
  setMapGeometry?(map: MapLayout): void;
  setViewerTeam?(team: PlayTeam): void;
  setMatchHeroes?(heroIds: readonly string[]): void;
  setCannonShellTemplate?(model: Object3D): void;
  setMinionPropTemplates?(models: Readonly<Record<string, Object3D>>): void;
  prewarmLazyMaterials?(): void;
}

export interface ShownCast {
  caster: InterpolatedUnit;
  slot: number;
  aim: Vec2;
  /** Its missile comes with the projectiles. */
  isProjectile: boolean;
}

export type FallenStructure = Pick<InterpolatedUnit, 'x' | 'y' | 'team'>;
