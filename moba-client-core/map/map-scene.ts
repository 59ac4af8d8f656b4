import {
  type Camera,
  Group,
  type InstancedMesh,
  Matrix4,
  MeshStandardMaterial,
  type Object3D,
  type Scene,
  type Texture,
} from 'three';
import type { AssetManager } from '#client/assets/asset-manager';
import { type BushZone, bushZoneOf } from '#client/map/bush-zones';
import { Cover } from '#client/map/cover';
import type { ExternalPreviewOptions } from '#client/map/dressing/external-preview';
import { FogOfWar } from '#client/map/fog/fog-of-war';
import { createStirUniforms } from '#client/map/interaction/stir-uniforms';
import { MapLoader, type MapLoadOptions } from '#client/map/loading/map-loader';
import { applyS38VariantTransform } from '#client/map/map-variants';
import { injectWorldFogShader } from '#client/map/materials/world-fog';
import { buildRiverWater, type RiverWater } from '#client/map/river-water';
import { MapScenery } from '#client/map/scenery/map-scenery';
import { type OpeningFrame, OpeningScenery, type OpeningStep } from '#client/map/scenery/opening-scenery';
import type { GroundUnit, ScenerySite } from '#client/map/scenery/scenery-site';
import { TerrainSlot } from '#client/map/terrain-slot';
import { setTerrainHeightGrid } from '#client/platform/terrain-height';
import { collectObjectResources } from '#client/render/object-resources';
import {
  type QualityName,
  RENDER_QUALITY_PRESETS,
  type RenderQualityPreset,
} from '#client/render/quality-presets';
import { WideView } from '#client/render/visible-instances';
import type { XianxiaMeteorArrivalIntro } from '#client/scenery/opening/meteor-arrival-intro';
import { buildMapLayout } from '#core/map/map-layouts';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { MapLayout, RoyaleZone } from '#core/model/map-layout';
import type { SeatRole } from '#core/model/systems';
import type { FogViewMode } from '#shared/transport/battle-transport';

export interface MapSceneOptions {
  scene: Scene;
  assets: AssetManager;
  /** Defaults to "/assets/map". */
  mapBaseUrl?: string;
  quality?: QualityName;
  variant?: string;
  spectateFreeView?: boolean;
  /** 0 for no barrier around the fountains. */
  fountainBarrierDurationSec?: number;
  fountainBarrierStartDelaySec?: number;
}

const TERRAIN_DETAIL_TIERS: Readonly<Record<QualityName, number>> = { low: 0, medium: 1, high: 2, ultra: 2 };

/**
 * The 3D world of a battle: terrain, water, fog of war and scenery under one root. Its owner updates it once
 * per display frame and disposes it with the view.
 */
export class MapScene {
  readonly riftMap: MapLayout;
  readonly cover: Cover;
  readonly qualityName: QualityName;
  readonly preset: RenderQualityPreset;
  readonly mapBaseUrl: string;
  readonly root = new Group();
  readonly terrainGroup: Group;
  readonly propsGroup = new Group();
  readonly atmosphereGroup = new Group();
  readonly bushZonesThree: BushZone[];
  /** The time in seconds that drives the movement of foliage and water in all shaders. */
  readonly windTimeUniform = { value: 0 };
  readonly fog: FogOfWar;
  disposed = false;
  private readonly scenery: MapScenery;
  private readonly terrain: TerrainSlot;
  private readonly view: WideView;
  private readonly opening: OpeningScenery;
  private readonly river: RiverWater;
  private readonly loader: MapLoader;

  constructor(private readonly options: MapSceneOptions) {
    this.mapBaseUrl = (options.mapBaseUrl ?? '/assets/map').replace(/\/$/, '');
    this.qualityName = options.quality ?? 'high';
    this.preset = RENDER_QUALITY_PRESETS[this.qualityName];
    this.view = new WideView(this.preset.shadowMapSize > 0);
    this.riftMap = buildMapLayout(options.variant ?? 'classic_5v5');
    this.cover = new Cover(this.riftMap);
    this.terrain = new TerrainSlot({
      mapSideM: Math.max(this.riftMap.width, this.riftMap.height) / 100,
      release: (group, textures) => this.disposeGroupResources(group, textures),
      onNewGround: () => this.opening.refreshElevation(),
    });
    this.terrainGroup = this.terrain.group;
    this.root.name = 'GlimvaleMapScene';
    this.propsGroup.name = 'PropsGroup';
    this.atmosphereGroup.name = 'AtmosphereGroup';
    this.root.add(this.terrainGroup, this.propsGroup, this.atmosphereGroup);
    this.fog = new FogOfWar(this.riftMap, this.preset.fogSoftEdges);
    this.bushZonesThree = this.riftMap.bushes.map(bushZoneOf);

    const { root, terrain, propsGroup } = this;
    const site = this.describeSite();
    this.scenery = new MapScenery(site, {
      root,
      props: propsGroup,
      atmosphere: this.atmosphereGroup,
    });
    this.river = buildRiverWater(site);
    this.opening = new OpeningScenery(root, site, {
      durationSec: options.fountainBarrierDurationSec ?? 0,
      startDelaySec: options.fountainBarrierStartDelaySec ?? 0,
    });
    const clearProps = () => this.disposeGroupResources(propsGroup);
    this.loader = new MapLoader({ site, scenery: this.scenery, river: this.river, terrain, clearProps });
    options.scene.add(root.add(this.river.mesh, this.loader.keepers));
  }

  /** Resolves when the match can start on the map. Anything still missing continues to load. */
  load(options?: MapLoadOptions): Promise<void> {
    return this.loader.load(options);
  }

  /** Updates the map for one display frame, with the camera that will show it. */
  update(dtSec: number, camera?: Camera): void {
    if (this.disposed) return;
    this.windTimeUniform.value += dtSec;
    if (camera) {
      this.view.follow(camera);
      this.terrain.show(this.view);
    }
    this.scenery.update(dtSec, camera && this.view);
    this.river.uTime.value += dtSec;
    this.fog.step(dtSec);
  }

  /** Updates the scenery that runs on match time. The caller moves the camera as the intro asks. */
  updateOpening(frame: OpeningFrame): OpeningStep | null {
    return this.disposed ? null : this.opening.step(frame);
  }

  setFogViewMode(mode: FogViewMode): void {
    if (!this.disposed) this.fog.setViewMode(mode);
  }

  updateFogFromBitmap(bitmap: Uint32Array | Uint8Array | null | undefined): void {
    if (!this.disposed) this.fog.updateFromBitmap(bitmap);
  }

  setInteractiveUnitPositions(units: readonly GroundUnit[]): void {
    if (!this.disposed) this.scenery.setUnitPositions(units);
  }

  /** Adjusts the small scenery. The terrain keeps the quality with which it was created. */
  setQuality(quality: QualityName): void {
    if (!this.disposed) this.scenery.setQuality(RENDER_QUALITY_PRESETS[quality]);
  }

  updateRoyaleZone(zone: RoyaleZone | null, dtSec: number): void {
    if (!this.disposed) this.scenery.royaleRing.setZone(zone, dtSec);
  }

  /**
   * Call it before the first frame is shown. Otherwise the sky is completed bit by bit during the following
   * frames.
   */
  completeSky(): void {
    if (!this.disposed) this.scenery.skyRealm.complete();
  }

  setSpectateFreeView(enabled: boolean): void {
    if (!this.disposed) this.scenery.skyRealm.setSpectateFreeView(enabled);
  }

  configureOpeningLaneGuide(
    team: PlayTeam,
    lane: SeatRole,
    durationSec = 10,
    revealStartSec = 0,
    heroPos?: Vec2 | null,
  ): void {
    if (!this.disposed) this.opening.configureLaneGuide({ team, lane, durationSec, revealStartSec, heroPos });
  }

  clearOpeningLaneGuide(): void {
    this.opening.clearLaneGuide();
  }

  /** With `enabled` false, the intro is removed. */
  configureOpeningMeteorIntro(team: PlayTeam, enabled = true): void {
    if (this.disposed) return;
    if (enabled) this.opening.configureMeteorIntro(team);
    else this.opening.clearMeteorIntro();
  }

  restartOpeningMeteorIntro(): void {
    this.opening.meteorIntro?.restart();
  }

  get openingMeteorIntro(): XianxiaMeteorArrivalIntro | null {
    return this.opening.meteorIntro;
  }

  clearOpeningMeteorIntro(): void {
    this.opening.clearMeteorIntro();
  }

  /** Moves and scales an object that was made for the classic map so that it fits this one. */
  applyS38VariantTransform(object: Object3D): void {
    applyS38VariantTransform(object, this.riftMap);
  }

  async enhanceExternalPreviewRoot(root: Object3D, options?: ExternalPreviewOptions): Promise<void> {
    if (!this.disposed) await this.scenery.dresser.enhanceExternalPreviewRoot(root, options);
  }

  /**
   * Releases the resources of a group's meshes and the textures in `more`, except for shared ones, and
   * empties the group.
   */
  disposeGroupResources(group: Object3D, more: readonly Texture[] = []): void {
    const { textures, materials, geometries } = collectObjectResources(group);
    const kept = new Set(this.fog.textures);
    group.traverse((object) => {
      if ((object as InstancedMesh).isInstancedMesh) (object as InstancedMesh).dispose();
      if (!object.userData.preserveTextures) return;
      for (const texture of collectObjectResources(object).textures) kept.add(texture);
    });
    for (const texture of new Set([...textures, ...more])) {
      if (!kept.has(texture) && !this.options.assets.isManagedTexture(texture)) texture.dispose();
    }
    for (const material of materials) material.dispose();
    for (const geometry of geometries) geometry.dispose();
    group.clear();
  }

  dispose(): void {
    if (this.disposed) return;
    this.disposed = true;
    this.loader.dispose();
    setTerrainHeightGrid(null);
    this.terrain.clear();
    this.opening.dispose();
    this.scenery.dispose();
    // Everything that is left belongs to the scene itself: props, atmosphere, river and hidden objects that
    // keep shaders compiled.
    this.disposeGroupResources(this.root);
    this.fog.dispose();
    this.root.removeFromParent();
  }

  private describeSite(): ScenerySite {
    return {
      riftMap: this.riftMap,
      cover: this.cover,
      assets: this.options.assets,
      mapBaseUrl: this.mapBaseUrl,
      qualityName: this.qualityName,
      preset: this.preset,
      spectateFreeView: this.options.spectateFreeView ?? false,
      fog: this.fog.uniforms,
      windTime: this.windTimeUniform,
      stir: createStirUniforms(),
      terrainDetailTier: { value: TERRAIN_DETAIL_TIERS[this.qualityName] },
      s38InvRoot: { value: new Matrix4() },
      bushZones: this.bushZonesThree,
      isDisposed: () => this.disposed,
      injectWorldFog: (material, useWallFog) => {
        if (!(material instanceof MeshStandardMaterial)) return;
        injectWorldFogShader(material, this.fog.uniforms, useWallFog);
      },
    };
  }
}
