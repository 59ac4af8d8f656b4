import { Group, type Scene, type Texture } from 'three';
import type { AssetManager } from '#client/assets/asset-manager';
import { BuffParticleSystem } from '#client/effects/particles/buff-particle-system';
import { type QualityName, RENDER_QUALITY_PRESETS } from '#client/render/quality-presets';
import { UnitMarks } from '#client/units/marks/unit-marks';
import { MinionPool } from '#client/units/models/minion-pool';
import { UnitSkins } from '#client/units/models/unit-skins';
import { StatusEffects } from '#client/units/status-effects';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import { type Attention, ViewerSight } from '#client/units/viewer-sight';
import type { PlayTeam } from '#core/model/basics';

export interface StageSupplies {
  assets: AssetManager;
  /** Used by the materials of every unit. */
  envMap: Texture | null;
  quality: QualityName;
}

/** Knows which heroes are still arriving at the start of a match. */
export interface HeroArrivals {
  /** 0 for a hero who has not appeared yet, 1 for one who has fully appeared. */
  getHeroEmergenceProgress(heroId: number, team: string): number;
}

/** Data shared by all unit visuals of a view: the viewer, the time, and the shared models and markers. */
export class UnitStage {
  readonly root = new Group();
  readonly records = new Map<number, UnitVisualRecord>();
  readonly minionPool = new MinionPool();
  /** The first loads of models for heroes and structures. */
  readonly pendingVisualUpgrades = new Set<Promise<void>>();
  readonly sight = new ViewerSight();
  readonly assets: AssetManager;
  readonly envMap: Texture | null;
  readonly skins: UnitSkins;
  readonly marks: UnitMarks;
  readonly statusEffects = new StatusEffects(this.root);
  readonly buffParticles: BuffParticleSystem;

  viewerTeam: PlayTeam = 'blue';
  /** 0 or negative if the viewer has no hero. */
  localHeroId = 0;
  selectedUnitId: number | null = null;
  hoveredUnitId: number | null = null;
  isColorblind = false;
  isMobileReadable = false;
  shadowsEnabled = true;
  /** Only set while heroes arrive. */
  arrivals: HeroArrivals | null = null;

  /** Speed of animations; 0 during a pause. */
  pace = 1;
  elapsedSec = 0;
  frameCounter = 0;

  constructor(scene: Scene, { assets, envMap, quality }: StageSupplies) {
    this.root.name = 'UnitVisualRoot';
    this.assets = assets;
    this.envMap = envMap;
    this.skins = new UnitSkins(assets, this);
    this.marks = new UnitMarks(this);
    this.buffParticles = new BuffParticleSystem(scene, quality);
    this.setQuality(quality);
    scene.add(this.root);
  }

  setQuality(quality: QualityName): void {
    this.shadowsEnabled = RENDER_QUALITY_PRESETS[quality].shadowMapSize > 0;
    this.buffParticles.setQuality(quality);
  }

  /**
   * False for a record that was removed, pooled or disposed, so that models loaded for it are no longer
   * needed.
   */
  holds(record: UnitVisualRecord): boolean {
    return this.records.get(record.id) === record;
  }

  /** The player's hero and target are always fully animated. */
  attentionTo({ id, root }: UnitVisualRecord): Attention {
    const isFocusUnit = id === this.localHeroId || id === this.selectedUnitId || id === this.hoveredUnitId;
    return isFocusUnit ? 'shown' : this.sight.attentionAt(root.position);
  }

  dispose(): void {
    this.marks.dispose();
    this.statusEffects.dispose();
    this.buffParticles.dispose();
    this.root.removeFromParent();
  }
}
