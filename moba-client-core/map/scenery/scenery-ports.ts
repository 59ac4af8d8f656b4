import type { Material, Matrix4, Mesh, MeshStandardMaterial, Object3D } from 'three';
import type { AssetManager } from '#client/assets/asset-manager';
import type { BushZone } from '#client/map/bush-zones';
import type { ExternalPreviewOptions } from '#client/map/dressing/external-preview';
import type { DressedScene } from '#client/map/dressing/scene-rules';
import type { DressedTerrain } from '#client/map/dressing/terrain-rules';
import type { FogUniforms } from '#client/map/fog/fog-of-war';
import type { StirUniforms } from '#client/map/interaction/stir-uniforms';
import type { GroundTextures, PropsMetadata, SceneTextures } from '#client/map/loading/map-files';
import type { ScenePoint } from '#client/platform/scene-coordinates';
import type { WideView } from '#client/render/crowd-in-view';
import type { QualityName, RenderQualityPreset } from '#client/render/quality-presets';
import type { CliffStyle } from '#client/scenery/sky-realm/shapes/rock-colours';
import type { MapLayout, RoyaleZone } from '#core/model/map-layout';

/**
 * The decorations that a map scene owns and steps but does not make. Each factory is handed in; a
 * missing one leaves an empty place.
 */
export interface SceneryFactories {
  /** Gives the meshes of map files their looks, by their names. */
  createDresser(site: ScenerySite): MapDresser;
  /** Fills the given group, which the map empties and releases. */
  createProps(site: ScenerySite, group: Object3D): MapProps;
  /** Sky dome, sea of clouds and far islands. */
  createSkyRealm(site: ScenerySite, files: SkyRealmFiles): SkyRealm;
  /** Wildlife and flora with stories of their own. */
  createEcology(site: ScenerySite, hooks: EcologyHooks): EcologyScene;
  /** Torches and braziers of the base palaces. */
  createBasePalaces(site: ScenerySite): BasePalaces;
  createHotSprings(site: ScenerySite): HotSprings;
  /** What moving units do to bushes and water. */
  createGroundInteraction(site: ScenerySite): GroundInteraction;
  createRoyaleRing(site: ScenerySite): RoyaleRing;
  /** The walls of the single-lane map; asked for on that map only. */
  createLaneBarrier(site: ScenerySite, cliffs: LaneCliffs): SceneryPiece;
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
  /** Seconds that foliage and water move by. */
  windTime: { value: number };
  /** Where units press plants and stir water; written by the ground interaction. */
  stir: StirUniforms;
  /** 0 to 2: how much the ground's shaders may cost. */
  terrainDetailTier: { value: number };
  /** From the scene back to the classic map, for shaders that know places on it. */
  s38InvRoot: { value: Matrix4 };
  /** Grows when the map's files know more bushes than its layout. */
  bushZones: BushZone[];
  /** For what goes on after a wait. */
  isDisposed(): boolean;
  /** Makes a material show the fog of war, of the ground or of tall things. */
  injectWorldFog(material: Material, useWallFog: boolean): void;
}

export interface MapDresser {
  /** A complete scene, or the sculpted map. */
  dressScene(root: Object3D, textures: SceneTextures): DressedScene;
  /** A file of bare meshes, which are drawn with the map's own materials. */
  dressTerrain(root: Object3D, looks: TerrainLooks): DressedTerrain;
  injectTreeCanopySwayShader(material: Material, hasUv1: boolean, useWallFog: boolean): void;
  /** Dresses a scene that another view shows. */
  enhanceExternalPreviewRoot(root: Object3D, options?: ExternalPreviewOptions): Promise<void>;
}

export interface TerrainLooks {
  ground: MeshStandardMaterial;
  water: Material;
  textures: GroundTextures;
}

export interface MapProps {
  loadInstancedPropsFromMeta(baseUrl: string, metadata: PropsMetadata): Promise<void>;
  buildProceduralFallbackProps(): void;
}

export interface SceneryPiece {
  readonly group: Object3D;
  update(dtSec: number): void;
  dispose(): void;
}

export interface SkyRealmFiles {
  cliffStyle: CliffStyle;
  cliffAlbedoUrl?: string;
  cliffNormalUrl?: string;
  /** A detailed figure for the temple. */
  hdRulaiUrl?: string;
}

export interface SkyRealm extends SceneryPiece {
  setQuality(preset: RenderQualityPreset): void;
  loadTextures(): Promise<void>;
  setS38IslandMode(on: boolean): void;
  setSpectateFreeView(on: boolean): void;
  /** Some scenes bring terraces of their own. */
  setPerimeterVisible(on: boolean): void;
  /** Puts up at once what would otherwise follow frame by frame. */
  complete(): void;
}

export interface EcologyHooks {
  injectCanopySway: MapDresser['injectTreeCanopySwayShader'];
  /** Scene metres, and the direction of the flight. */
  onFishStartle(x: number, z: number, dirX: number, dirZ: number): void;
}

export interface EcologyScene extends SceneryPiece {
  /** With a view, what lies beyond it is not drawn. */
  update(dtSec: number, view?: WideView): void;
  load(): Promise<void>;
  setQuality(preset: RenderQualityPreset): void;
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
  pushWaterRippleStamp(
    x: number,
    z: number,
    dirX: number,
    dirZ: number,
    maxRadius: number,
    strength: number,
    speedNorm: number,
  ): void;
  setUnitPositions(units: readonly GroundUnit[]): void;
}

export interface RoyaleRing extends Omit<SceneryPiece, 'update'> {
  setZone(zone: RoyaleZone | null, dtSec: number): void;
}

/** What rises along the single lane: the sculpted cliffs of its layout, the walls of a map file, or nothing yet. */
export type LaneCliffs = 'sculpted' | readonly Mesh[];
