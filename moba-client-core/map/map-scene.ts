import { Group, type Mesh, MeshStandardMaterial, type Object3D, type Scene, type Texture } from 'three';
import type { AssetManager } from '#client/assets/asset-manager';
import { type BushZone, bushZonesOf } from '#client/map/bush-zones';
import { FogOfWar, type FogViewMode } from '#client/map/fog-of-war';
import { MapLoader, type MapLoadOptions } from '#client/map/map-loader';
import { injectWorldFogShader } from '#client/map/materials/world-fog';
import { type OpeningHero, OpeningScenery, type OpeningStep } from '#client/map/opening-scenery';
import { buildRiverWater, type RiverWater } from '#client/map/river-water';
import {
  type BasePalaces,
  type EcologyScene,
  EMPTY_SCENERY,
  type GroundInteraction,
  type GroundUnit,
  type HotSprings,
  type LaneGuidePlan,
  type RoyaleRing,
  type SceneryFactories,
  type SceneryPiece,
  type ScenerySite,
  type SkyRealm,
} from '#client/map/scenery';
import { dressTerrainFile, type TerrainFile } from '#client/map/terrain-file';
import { TerrainSurfaceSampler } from '#client/map/terrain-surface-sampler';
import { setTerrainElevationSampler, setTerrainHeightGrid } from '#client/platform/terrain-height';
import { collectObjectResources } from '#client/render/object-resources';
import {
  type QualityName,
  RENDER_QUALITY_PRESETS,
  type RenderQualityPreset,
} from '#client/render/quality-presets';
import { buildMapLayout } from '#core/map/map-layouts';
import type { LaneId, PlayTeam, Vec2 } from '#core/model/basics';
import type { MapLayout, RoyaleZone } from '#core/model/map-layout';

export interface MapSceneOptions {
  scene: Scene;
  assets: AssetManager;
  /** "/assets/map" when absent. */
  mapBaseUrl?: string;
  quality?: QualityName;
  variant?: string;
  spectateFreeView?: boolean;
  /** 0: no barrier round the fountains. */
  fountainBarrierDurationSec?: number;
  fountainBarrierStartDelaySec?: number;
  scenery?: Partial<SceneryFactories>;
}

/**
 * The battle map's 3D world: terrain, water, fog of war and scenery under one root. Its owner steps
 * it once per display frame and disposes it with the view.
 */
export class MapScene {
  readonly riftMap: MapLayout;
  readonly qualityName: QualityName;
  readonly preset: RenderQualityPreset;
  readonly mapBaseUrl: string;
  readonly root = new Group();
  readonly terrainGroup = new Group();
  readonly propsGroup = new Group();
  readonly atmosphereGroup = new Group();
  readonly bushZonesThree: BushZone[];
  /** Seconds that foliage and water move by; shared with every shader that does. */
  readonly windTimeUniform = { value: 0 };
  readonly fog: FogOfWar;
  disposed = false;
  private readonly skyRealm: SkyRealm;
  private readonly ecology: EcologyScene;
  private readonly basePalaces: BasePalaces;
  private readonly hotSprings: HotSprings;
  private readonly groundInteraction: GroundInteraction;
  private readonly royaleRing: RoyaleRing;
  private readonly laneBarrier: SceneryPiece | null;
  private readonly opening: OpeningScenery;
  private readonly river: RiverWater;
  private readonly loader: MapLoader;
  private terrainTextures: readonly Texture[] = [];

  constructor(private readonly options: MapSceneOptions) {
    const { scene, assets } = options;
    this.mapBaseUrl = (options.mapBaseUrl ?? '/assets/map').replace(/\/$/, '');
    this.qualityName = options.quality ?? 'high';
    this.preset = RENDER_QUALITY_PRESETS[this.qualityName];
    this.riftMap = buildMapLayout(options.variant ?? 'classic_5v5');
    this.root.name = 'GlimvaleMapScene';
    this.terrainGroup.name = 'TerrainGroup';
    this.propsGroup.name = 'PropsGroup';
    this.atmosphereGroup.name = 'AtmosphereGroup';
    this.root.add(this.terrainGroup, this.propsGroup, this.atmosphereGroup);
    this.fog = new FogOfWar(this.riftMap, this.preset.fogSoftEdges);
    this.bushZonesThree = bushZonesOf(this.riftMap);

    const factories = { ...EMPTY_SCENERY, ...options.scenery };
    const site = this.describeSite();
    this.groundInteraction = this.place(factories.createGroundInteraction(site), this.atmosphereGroup);
    this.ecology = this.place(factories.createEcology(site));
    this.skyRealm = this.place(factories.createSkyRealm(site));
    this.hotSprings = this.place(factories.createHotSprings(site));
    this.basePalaces = this.place(factories.createBasePalaces(site));
    this.royaleRing = this.place(factories.createRoyaleRing(site));
    this.river = buildRiverWater(this.fog.uniforms, this.riftMap);
    this.root.add(this.river.mesh);
    const { variant } = this.riftMap;
    this.laneBarrier = variant === 'aram' ? this.place(factories.createLaneBarrier(site)) : null;
    for (const { group } of [this.skyRealm, this.hotSprings]) applyS38VariantTransform(group, this.riftMap);
    if (variant === 'classic_3v3') applyS38VariantTransform(this.basePalaces.group, this.riftMap);
    this.basePalaces.group.visible = variant !== 'aram';
    this.hotSprings.group.visible = false;
    this.opening = new OpeningScenery(this.root, factories, site, {
      durationSec: options.fountainBarrierDurationSec ?? 0,
      startDelaySec: options.fountainBarrierStartDelaySec ?? 0,
    });
    scene.add(this.root);
    this.loader = new MapLoader(this, assets, {
      ecology: this.ecology,
      skyRealm: this.skyRealm,
      basePalaces: this.basePalaces,
    });
  }

  /** Resolves once the map can be played on; what is still missing then goes on loading. */
  load(options?: MapLoadOptions): Promise<void> {
    return this.loader.load(options);
  }

  /** One display frame. */
  update(dtSec: number): void {
    if (this.disposed) return;
    this.windTimeUniform.value += dtSec;
    this.skyRealm.update(dtSec);
    this.basePalaces.update(dtSec);
    if (this.hotSprings.group.visible) this.hotSprings.update(dtSec);
    this.groundInteraction.update(dtSec);
    this.ecology.update(dtSec);
    this.royaleRing.update(dtSec);
    this.laneBarrier?.update(dtSec);
    this.river.uTime.value += dtSec;
    this.fog.step(dtSec);
  }

  /** Steps what runs on match time; the caller applies the intro's camera. */
  updateOpening(
    matchTimeSec: number,
    dtSec: number,
    heroes: readonly OpeningHero[],
    localHeroId: number | null,
  ): OpeningStep | null {
    return this.disposed ? null : this.opening.step(matchTimeSec, dtSec, heroes, localHeroId);
  }

  setFogViewMode(mode: FogViewMode): void {
    if (!this.disposed) this.fog.setViewMode(mode);
  }

  updateFogFromBitmap(bitmap: Uint32Array | Uint8Array | null | undefined): void {
    if (!this.disposed) this.fog.updateFromBitmap(bitmap);
  }

  setInteractiveUnitPositions(units: readonly GroundUnit[]): void {
    if (this.disposed) return;
    this.groundInteraction.setUnitPositions(units);
    this.ecology.setUnitPositions(units);
  }

  updateRoyaleZone(zone: RoyaleZone | null, dtSec: number): void {
    if (!this.disposed) this.royaleRing.setZone(zone, dtSec);
  }

  setSpectateFreeView(enabled: boolean): void {
    if (!this.disposed) this.skyRealm.setSpectateFreeView(enabled);
  }

  configureOpeningLaneGuide(
    team: PlayTeam,
    lane: LaneId,
    durationSec = 10,
    revealStartSec = 0,
    heroPos?: Vec2 | null,
  ): void {
    if (this.disposed) return;
    const plan: LaneGuidePlan = { team, lane, durationSec, revealStartSec, heroPos };
    this.opening.configureLaneGuide(plan);
  }

  clearOpeningLaneGuide(): void {
    this.opening.clearLaneGuide();
  }

  /** Off removes the intro. */
  configureOpeningMeteorIntro(team: PlayTeam, enabled = true): void {
    if (this.disposed) return;
    if (enabled) this.opening.configureMeteorIntro(team);
    else this.opening.clearMeteorIntro();
  }

  restartOpeningMeteorIntro(): void {
    this.opening.restartMeteorIntro();
  }

  clearOpeningMeteorIntro(): void {
    this.opening.clearMeteorIntro();
  }

  /** Fits an object that was made for the classic map onto this one. */
  applyS38VariantTransform(object: Object3D): void {
    applyS38VariantTransform(object, this.riftMap);
  }

  /** Puts a new terrain in place of the former one. */
  installTerrain(objects: readonly Object3D[], textures: readonly Texture[]): void {
    this.releaseTerrain();
    if (objects.length > 0) this.terrainGroup.add(...objects);
    this.terrainTextures = textures;
  }

  /** Puts a modelled terrain, made for the classic map, in place of the former one. */
  installTerrainFile({ root, metadata }: TerrainFile): void {
    const isClassic = this.riftMap.variant === 'classic_5v5' || this.riftMap.variant === 'classic_1v1';
    const { injectWorldFog } = this.describeSite();
    const { ground, hasWater } = dressTerrainFile(root, injectWorldFog);
    this.applyS38VariantTransform(root);
    this.installTerrain([root], []);
    this.river.mesh.visible = !hasWater && this.riftMap.riverSpine.length >= 2;
    setTerrainHeightGrid(isClassic ? (metadata.heightGrid ?? null) : null);
    this.registerSurfaceSampler(ground);
  }

  /** Makes the meshes the ground that everything else in the view stands on. */
  registerSurfaceSampler(meshes: readonly Mesh[]): void {
    const side = Math.max(this.riftMap.width, this.riftMap.height) / 100;
    const sampler = new TerrainSurfaceSampler(meshes, side);
    const hasGround = sampler.triangleCount > 0;
    setTerrainElevationSampler(hasGround ? (x, y) => sampler.sampleElevationAtCore(x, y) : null);
    this.opening.refreshElevation();
  }

  /** Releases what a group's meshes hold, the shared textures excepted, and empties it. */
  disposeGroupResources(group: Object3D): void {
    const { textures, materials, geometries } = collectObjectResources(group);
    const shared = new Set(this.fog.textures);
    for (const texture of textures) {
      if (!shared.has(texture) && !this.options.assets.isManagedTexture(texture)) texture.dispose();
    }
    for (const material of materials) material.dispose();
    for (const geometry of geometries) geometry.dispose();
    group.traverse((object) => {
      if ((object as { isInstancedMesh?: boolean }).isInstancedMesh)
        object.dispatchEvent({ type: 'dispose' } as never);
    });
    group.clear();
  }

  dispose(): void {
    if (this.disposed) return;
    this.disposed = true;
    this.loader.dispose();
    setTerrainElevationSampler(null);
    setTerrainHeightGrid(null);
    this.releaseTerrain();
    this.disposeGroupResources(this.propsGroup);
    this.river.mesh.removeFromParent();
    this.river.mesh.geometry.dispose();
    for (const material of [this.river.mesh.material].flat()) material.dispose();
    this.opening.dispose();
    for (const piece of [
      this.laneBarrier,
      this.royaleRing,
      this.groundInteraction,
      this.ecology,
      this.skyRealm,
      this.basePalaces,
      this.hotSprings,
    ]) {
      piece?.dispose();
    }
    this.fog.dispose();
    this.options.scene.remove(this.root);
  }

  private releaseTerrain(): void {
    this.disposeGroupResources(this.terrainGroup);
    for (const texture of this.terrainTextures) texture.dispose();
    this.terrainTextures = [];
  }

  private place<T extends SceneryPiece>(piece: T, parent: Object3D = this.root): T {
    parent.add(piece.group);
    return piece;
  }

  private describeSite(): ScenerySite {
    return {
      riftMap: this.riftMap,
      assets: this.options.assets,
      mapBaseUrl: this.mapBaseUrl,
      qualityName: this.qualityName,
      preset: this.preset,
      spectateFreeView: this.options.spectateFreeView ?? false,
      fog: this.fog.uniforms,
      windTime: this.windTimeUniform,
      injectWorldFog: (material, useWallFog) => {
        if (!(material instanceof MeshStandardMaterial)) return;
        injectWorldFogShader(material, this.fog.uniforms, { useWallFog });
      },
    };
  }
}

function applyS38VariantTransform(object: Object3D, { variant, width }: MapLayout): void {
  if (variant === 'classic_3v3') {
    object.scale.set(width / 14870, 1, width / 14870);
  } else if (variant === 'aram') {
    // The classic river diagonal comes to lie along the strip.
    const scale = 107 / 164.289;
    object.scale.set(scale, 1, scale);
    object.rotation.set(0, -Math.PI / 4, 0);
    object.position.set(64 - scale * 148.7 * Math.SQRT1_2, 0, -14);
  }
}
