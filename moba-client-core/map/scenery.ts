import { Group, type Material, type Object3D } from 'three';
import type { AssetManager } from '#client/assets/asset-manager';
import type { FogUniforms } from '#client/map/fog-of-war';
import type { ScenePoint } from '#client/platform/scene-coordinates';
import type { QualityName, RenderQualityPreset } from '#client/render/quality-presets';
import type { LaneId, PlayTeam, Vec2 } from '#core/model/basics';
import type { MapLayout, RoyaleZone } from '#core/model/map-layout';

/**
 * The decorations that a map scene owns and steps but does not make. Each factory is handed in; a
 * missing one leaves an empty place.
 */
export interface SceneryFactories {
  /** Sky dome, sea of clouds and far islands. */
  createSkyRealm(site: ScenerySite): SkyRealm;
  /** Wildlife and flora with stories of their own. */
  createEcology(site: ScenerySite): EcologyScene;
  /** Torches and braziers of the base palaces. */
  createBasePalaces(site: ScenerySite): BasePalaces;
  createHotSprings(site: ScenerySite): HotSprings;
  /** What moving units do to bushes and water. */
  createGroundInteraction(site: ScenerySite): GroundInteraction;
  createRoyaleRing(site: ScenerySite): RoyaleRing;
  /** The walls of the single-lane map; asked for on that map only. */
  createLaneBarrier(site: ScenerySite): SceneryPiece;
  createFountainBarrier(site: ScenerySite, opening: FountainBarrierPlan): FountainBarrier;
  createLaneGuide(site: ScenerySite, plan: LaneGuidePlan): LaneGuide;
  createMeteorIntro(site: ScenerySite, team: PlayTeam): MeteorIntro;
}

/** What every decoration may need to know of the map that it stands on. */
export interface ScenerySite {
  riftMap: MapLayout;
  assets: AssetManager;
  mapBaseUrl: string;
  qualityName: QualityName;
  preset: RenderQualityPreset;
  spectateFreeView: boolean;
  fog: FogUniforms;
  windTime: { value: number };
  /** Makes a material show the fog of war, of the ground or of tall things. */
  injectWorldFog(material: Material, useWallFog: boolean): void;
}

export interface SceneryPiece {
  readonly group: Object3D;
  update(dtSec: number): void;
  dispose(): void;
}

export interface SkyRealm extends SceneryPiece {
  loadTextures(): Promise<void>;
  setS38IslandMode(on: boolean): void;
  setSpectateFreeView(on: boolean): void;
}

export interface EcologyScene extends SceneryPiece {
  load(): Promise<void>;
  setUnitPositions(units: readonly GroundUnit[]): void;
}

export interface BasePalaces extends SceneryPiece {
  loadTextures(): Promise<void>;
}

export interface HotSprings extends SceneryPiece {
  enhanceLoadedMapRoot(root: Object3D): void;
}

/** A unit that stirs what it walks through; scene metres and metres per second. */
export interface GroundUnit extends ScenePoint {
  vx?: number;
  vz?: number;
  radius?: number;
}

export interface GroundInteraction extends SceneryPiece {
  setUnitPositions(units: readonly GroundUnit[]): void;
}

export interface RoyaleRing extends SceneryPiece {
  setZone(zone: RoyaleZone | null, dtSec: number): void;
}

/** A decoration of the opening: it runs on match time and rests on the terrain. */
interface OpeningPiece {
  readonly group: Object3D;
  refreshElevation(): void;
  dispose(): void;
}

export interface FountainBarrierPlan {
  durationSec: number;
  startDelaySec: number;
}

export interface FountainBarrier extends OpeningPiece {
  /** True on the frame its dissolve starts. */
  update(matchTimeSec: number, dtSec: number, heroes: readonly ScenePoint[]): boolean;
}

export interface LaneGuidePlan {
  team: PlayTeam;
  lane: LaneId;
  durationSec: number;
  revealStartSec: number;
  /** Map units. */
  heroPos?: Vec2 | null;
}

export interface LaneGuide extends OpeningPiece {
  /** True when the hero arrives. */
  update(matchTimeSec: number, dtSec: number, hero: ScenePoint | null, hidden: boolean): boolean;
}

export interface MeteorIntro extends OpeningPiece {
  restart(): void;
  update(matchTimeSec: number, dtSec: number): MeteorIntroStep;
}

export interface MeteorIntroStep {
  active: boolean;
  justLaunched: boolean;
  impactIntensity: number;
  localHeroJustLanded: boolean;
  justFinished: boolean;
}

const NO_INTRO_STEP: MeteorIntroStep = {
  active: false,
  justLaunched: false,
  impactIntensity: 0,
  localHeroJustLanded: false,
  justFinished: false,
};

/** Everything that can be called on a decoration, done by none. */
function createEmptyPiece() {
  return {
    group: new Group(),
    dispose() {},
    loadTextures: () => Promise.resolve(),
    load: () => Promise.resolve(),
    setS38IslandMode() {},
    setSpectateFreeView() {},
    setUnitPositions() {},
    enhanceLoadedMapRoot() {},
    setZone() {},
    refreshElevation() {},
    restart() {},
  };
}

export const EMPTY_SCENERY: SceneryFactories = {
  createSkyRealm: () => ({ ...createEmptyPiece(), update() {} }),
  createEcology: () => ({ ...createEmptyPiece(), update() {} }),
  createBasePalaces: () => ({ ...createEmptyPiece(), update() {} }),
  createHotSprings: () => ({ ...createEmptyPiece(), update() {} }),
  createGroundInteraction: () => ({ ...createEmptyPiece(), update() {} }),
  createRoyaleRing: () => ({ ...createEmptyPiece(), update() {} }),
  createLaneBarrier: () => ({ ...createEmptyPiece(), update() {} }),
  createFountainBarrier: () => ({ ...createEmptyPiece(), update: () => false }),
  createLaneGuide: () => ({ ...createEmptyPiece(), update: () => false }),
  createMeteorIntro: () => ({ ...createEmptyPiece(), update: () => NO_INTRO_STEP }),
};
