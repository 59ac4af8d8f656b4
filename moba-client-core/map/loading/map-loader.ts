import type { Group, Mesh, Object3D } from 'three';
import { runTerrainJob } from '#client/assets/run-terrain-job';
import { mergeBushZonesFromMeta } from '#client/map/bush-zones';
import { MapFiles, type PropsMetadata, type TerrainFiles } from '#client/map/loading/map-files';
import { createMedallion } from '#client/map/loading/medallion';
import { buildPlainTerrain } from '#client/map/loading/plain-terrain';
import { applyS38VariantTransform } from '#client/map/map-variants';
import { createSplatFogTerrainMaterial, type SplatTerrainSite } from '#client/map/materials/splat-terrain';
import { buildProceduralTerrain, createTerrainKeepers } from '#client/map/procedural/procedural-terrain';
import {
  createGroundTexture,
  createMapTexture,
  TILES_PER_LAYER,
} from '#client/map/procedural/terrain-textures';
import type { RiverWater } from '#client/map/river-water';
import type { MapScenery } from '#client/map/scenery/map-scenery';
import type { ScenerySite } from '#client/map/scenery/scenery-site';
import type { TerrainSlot } from '#client/map/terrain-slot';
import { TerrainSurfaceSampler } from '#client/map/terrain-surface-sampler';
import { setTerrainHeightGrid } from '#client/platform/terrain-height';
import { isFullClassicMap } from '#core/map/layout-geometry';
import type { PlatformTimer } from '#shared/platform/platform-adapter';

export interface MapLoadOptions {
  /** Whether the view waits for the map. Defaults to true. */
  blocking?: boolean;
  timeoutMs?: number;
}

/** The parts of a map scene that loading fills. */
export interface MapParts {
  site: ScenerySite;
  scenery: MapScenery;
  river: RiverWater;
  terrain: TerrainSlot;
  clearProps(): void;
}

const BLOCKING_TIMEOUT_MS = 30_000;
const BACKGROUND_TIMEOUT_MS = 12_000;
const DEFAULT_TILE_SCALE_M = 3.8;
const MOST_RECOVERIES = 3;
const RECOVERY_STEP_MS = 1500;
const KUNLUN_PREFIX = 'kunlun_';
const S38_PREFIX = 's38_';

/**
 * Loads the best available form of the map: a complete scene, a terrain file with our own ground material, or
 * a terrain generated from the layout. If the terrain's file or its generation fails, for example while the
 * network is interrupted, it is tried again in the background.
 */
export class MapLoader {
  /** Hidden objects that let the driver compile the terrain's shader programs before the terrain exists. */
  readonly keepers: Group;
  private readonly files: MapFiles;
  private form: 'none' | 'plain' | 'procedural' | 'modelled' = 'none';
  private recoveries = 0;
  private recoveryTimer: PlatformTimer | null = null;
  private disposed = false;

  constructor(private readonly parts: MapParts) {
    this.files = new MapFiles(parts.site.assets, parts.site.mapBaseUrl);
    this.keepers = createTerrainKeepers(this.describeGround({}));
    parts.scenery.dresser.dressScene(this.keepers, {});
  }

  /** Resolves when the map has loaded or the time is over, whichever comes first. */
  async load({ blocking = true, timeoutMs }: MapLoadOptions = {}): Promise<void> {
    const { site, terrain } = this.parts;
    const { platform } = site.assets;
    const patienceMs = timeoutMs ?? (blocking ? BLOCKING_TIMEOUT_MS : BACKGROUND_TIMEOUT_MS);
    let timer: PlatformTimer | null = null;
    const timeout = new Promise<void>((resolve) => {
      timer = platform.setTimeout(resolve, patienceMs);
    });
    const full = this.loadFullAssets().catch((error: unknown) => {
      console.warn('[MapScene] loadFullAssets failed:', error);
      this.scheduleRecovery();
    });
    await Promise.race([full, timeout]);
    platform.clearTimeout(timer);
    if (this.disposed || this.form !== 'none') return;
    this.form = 'plain';
    terrain.install(buildPlainTerrain(site.riftMap, site.fog));
    // The other forms of the map have their own bushes.
    this.parts.scenery.props.buildProceduralFallbackProps();
  }

  dispose(): void {
    this.disposed = true;
    this.cancelRecovery();
  }

  private async loadFullAssets(): Promise<void> {
    if (this.disposed) return;
    const { scenery } = this.parts;
    scenery.loadTextures();
    const files = await this.files.loadTerrain();
    if (this.disposed) return;
    const { root, metadata } = files;
    const { sceneMode } = metadata;
    const isKunlun = !!root && (!!sceneMode?.startsWith(KUNLUN_PREFIX) || hasMeshes(root, KUNLUN_PREFIX));
    if (root && (isKunlun || sceneMode === 's38_complete' || hasMeshes(root, S38_PREFIX))) {
      await this.installScene({ ...files, root }, isKunlun);
    } else {
      await this.installTerrain(files);
    }
    if (!this.disposed) scenery.loadEcology({ hasOwnTrees: isKunlun });
  }

  /** A complete scene was modelled for the classic map and brings its own ground, water and plants. */
  private async installScene(
    { root, metadata, textures }: TerrainFiles & { root: Object3D },
    isKunlun: boolean,
  ): Promise<void> {
    const { site, scenery, river, terrain } = this.parts;
    const isClassic = isFullClassicMap(site.riftMap);
    setTerrainHeightGrid(isClassic ? (metadata.heightGrid ?? null) : null);
    if (isClassic) mergeBushZonesFromMeta(site.bushZones, metadata.bushes);
    this.form = 'modelled';
    this.cancelRecovery();
    this.parts.clearProps();
    river.mesh.visible = false;
    scenery.surroundScene(root, isKunlun);
    applyS38VariantTransform(root, site.riftMap);
    root.updateMatrixWorld(true);
    if (isClassic) site.s38InvRoot.value.identity();
    else site.s38InvRoot.value.copy(root.matrixWorld).invert();
    const { ground, walls, hasMedallion } = scenery.dresser.dressScene(root, textures);
    if (textures.medallion && !hasMedallion) root.add(createMedallion(textures, site.fog));
    holdStill(root);
    terrain.install({ objects: [root], ground });
    scenery.raiseLaneBarrier(walls);
    if (isClassic && metadata.instances?.length) await this.placeProps(metadata);
  }

  /** Uses our own ground material, on the meshes of the file or on generated ones. */
  private async installTerrain({ root, metadata }: TerrainFiles): Promise<void> {
    const { site, scenery } = this.parts;
    setTerrainHeightGrid(null);
    site.s38InvRoot.value.identity();
    // The generated map is an island as well, except for the single lane.
    scenery.skyRealm.setS38IslandMode(!root && site.riftMap.variant !== 'aram');
    // If a retry found no file, the generated terrain stays.
    if (root || this.form !== 'procedural') await this.buildTerrain(root, metadata);
    if (this.disposed) return;
    if (!root && this.files.mayHaveTerrain) this.scheduleRecovery();
    scenery.raiseLaneBarrier(root ? [] : 'sculpted');
    this.parts.clearProps();
    if (metadata.instances?.length) await this.placeProps(metadata);
  }

  private async buildTerrain(root: Object3D | null, metadata: PropsMetadata): Promise<void> {
    const { site, scenery, river, terrain } = this.parts;
    const { riftMap, preset, assets } = site;
    const pictures = this.files.loadGround();
    const [baked, cliffs, files, layers] = await Promise.all([
      runTerrainJob('bakeTerrain', { layout: riftMap, preset }),
      runTerrainJob('bakeCliffs', riftMap),
      pictures,
      createGroundTexture(preset, pictures, assets.platform),
    ]);
    if (this.disposed) return;
    const splat = files.splat ?? createMapTexture(baked.splat);
    const detail = files.detail ?? createMapTexture(baked.detail);
    const maps = { splat, detail, layers };
    const textures = Object.values(maps);
    const groundSite = this.describeGround(metadata);
    this.form = root ? 'modelled' : 'procedural';
    river.mesh.visible = river.flows;
    if (!root) {
      const sculpted = buildProceduralTerrain({ ...baked, ...cliffs }, maps, groundSite);
      scenery.dresser.dressScene(sculpted.root, {});
      site.cover.plant(baked.flora);
      holdStill(sculpted.root);
      terrain.install({
        objects: [sculpted.root],
        viewed: sculpted.viewed,
        surface: TerrainSurfaceSampler.unpack(baked.surface),
        textures,
      });
      scenery.animateSprings(terrain.group);
      return;
    }
    const groundMaterial = createSplatFogTerrainMaterial(maps, groundSite);
    const looks = { ground: groundMaterial, water: river.mesh.material, textures: files };
    const { ground, hasWater, hasSceneContent } = scenery.dresser.dressTerrain(root, looks);
    if (hasWater || hasSceneContent) river.mesh.visible = false;
    if (hasSceneContent) mergeBushZonesFromMeta(site.bushZones, metadata.bushes);
    terrain.install({ objects: [root], ground, textures });
  }

  /** Props are only decoration. Those that were placed before a failure stay. */
  private placeProps(metadata: PropsMetadata): Promise<void> {
    const { site, scenery } = this.parts;
    return scenery.props.loadInstancedPropsFromMeta(site.mapBaseUrl, metadata).catch(() => {});
  }

  private describeGround({ splatMap }: PropsMetadata): SplatTerrainSite {
    const { riftMap, windTime, stir } = this.parts.site;
    const tileScaleMeters = TILES_PER_LAYER * (splatMap?.tileScaleMeters ?? DEFAULT_TILE_SCALE_M);
    return { layout: riftMap, windTime, stir, tileScaleMeters };
  }

  private scheduleRecovery(): void {
    if (this.disposed || typeof window === 'undefined') return;
    if (this.recoveryTimer !== null || this.recoveries >= MOST_RECOVERIES) return;
    this.recoveries += 1;
    this.recoveryTimer = this.parts.site.assets.platform.setTimeout(() => {
      this.recoveryTimer = null;
      if (this.form === 'modelled') return;
      this.loadFullAssets().catch((error: unknown) => {
        console.warn('[MapScene] background terrain recovery failed:', error);
        this.scheduleRecovery();
      });
    }, RECOVERY_STEP_MS * this.recoveries);
  }

  private cancelRecovery(): void {
    if (this.recoveryTimer !== null) this.parts.site.assets.platform.clearTimeout(this.recoveryTimer);
    this.recoveryTimer = null;
  }
}

/** Switches off automatic matrix updates, which would check every object in every frame. */
function holdStill(root: Object3D): void {
  root.updateMatrixWorld(true);
  root.traverse((object) => {
    object.matrixAutoUpdate = false;
  });
}

/** Complete scenes are recognised by the first word in the names of their meshes. */
function hasMeshes(root: Object3D, prefix: string): boolean {
  let isFound = false;
  root.traverse((object) => {
    isFound ||= (object as Mesh).isMesh === true && object.name.toLowerCase().startsWith(prefix);
  });
  return isFound;
}
