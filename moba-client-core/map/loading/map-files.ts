/*
 * Knows the addresses and texture options of a map's files and loads them for MapLoader. The
 * terrain model, its metadata and the scene textures come together from loadTerrain, which waits
 * for the manifest first; loadGround relies on that wait and fetches the textures for our own
 * ground. Metadata that cannot be fetched and textures that yield nothing become empty or absent
 * entries, so callers choose a fallback for each. A metadata file found to be missing is
 * remembered and not requested again.
 */
import { ClampToEdgeWrapping, type Object3D, type Texture } from 'three';
import type { AssetManager } from '#client/assets/asset-manager';
import { isMissingFileError } from '#client/assets/failed-downloads';
import { fetchPatiently } from '#client/assets/patient-fetch';
import type { TextureLoadOptions } from '#client/assets/texture-cache';
import type { BushOutline } from '#client/map/bush-zones';
import type { HeightGrid } from '#client/platform/terrain-height';

/** The metadata file of a terrain file. */
export interface PropsMetadata {
  /**
   * A value that starts with "kunlun_", or is exactly "s38_complete", makes MapLoader treat the
   * model as a complete scene. Mesh names with the right prefix have the same effect.
   */
  sceneMode?: string;
  /**
   * Applied only when a complete scene is shown on the full classic map. In other cases MapLoader
   * resets the grid to null.
   */
  heightGrid?: HeightGrid;
  /** In map units, like the layout's bushes. */
  bushes?: BushOutline[];
  instances?: PropInstance[];
  /** The model for each kind of prop. */
  props?: Record<string, PropDefinition>;
  /**
   * MapLoader multiplies this by TILES_PER_LAYER, and uses 3.8 if it is absent.
   */
  splatMap?: { tileScaleMeters?: number };
}

export interface PropDefinition {
  /** Path relative to the map's address. */
  file?: string;
  /** Units cannot walk through it. */
  blocking?: boolean;
}

/** One placed prop. Position in scene metres. */
export interface PropInstance {
  type: string;
  x: number;
  y: number;
  z: number;
  rotY?: number;
  scale?: number;
  scaleX?: number;
  scaleY?: number;
  scaleZ?: number;
  tint?: number | string;
}

export interface TerrainFiles {
  /**
   * Null if the catalog has no map files or the model did not load. MapLoader then generates the
   * terrain.
   */
  root: Object3D | null;
  metadata: PropsMetadata;
  textures: SceneTextures;
}

/**
 * The tables below are checked against this type with `satisfies`, which keeps their exact keys.
 * The texture types can therefore list the valid names.
 */
type TextureFiles = Record<string, readonly [path: string, options: TextureLoadOptions]>;
/** Textures that could not be loaded are absent. */
export type SceneTextures = Partial<Record<keyof typeof SCENE_TEXTURES, Texture>>;
export type GroundTextures = Partial<Record<keyof typeof GROUND_TEXTURES, Texture>>;

/**
 * For textures whose channels hold numbers, such as normals or distances, and not colours.
 */
const DATA = { colorSpace: '' } as const;
/**
 * Clamps the vertical direction only; CLAMPED adds the horizontal one.
 */
const BAND = { wrapT: ClampToEdgeWrapping } as const;
const CLAMPED = { ...BAND, wrapS: ClampToEdgeWrapping } as const;
const SHARP = { anisotropy: 8 } as const;
/**
 * Without the flip, the first row of the image lies at v = 0.
 */
const OVER_THE_MAP = { ...DATA, ...CLAMPED, flipY: false, anisotropy: 1 } as const;

/** Textures for the materials of a complete map scene. */
const SCENE_TEXTURES = {
  cliffNormal: ['textures/cliff_rock_normal.jpg', DATA],
  jadeWall: ['textures/xianxia_carved_jade_wall.jpg', BAND],
  jadeWallNormal: ['textures/xianxia_carved_jade_wall_normal.jpg', { ...DATA, ...BAND }],
  danxiaWall: ['textures/xianxia_carved_danxia_wall.jpg', BAND],
  danxiaWallNormal: ['textures/xianxia_carved_danxia_wall_normal.jpg', { ...DATA, ...BAND }],
  parapet: ['textures/xianxia_carved_parapet.jpg', {}],
  parapetNormal: ['textures/xianxia_carved_parapet_normal.jpg', DATA],
  meadowTurf: ['textures/xianxia_meadow_turf.jpg', SHARP],
  meadowTurfNormal: ['textures/xianxia_meadow_turf_normal.jpg', { ...DATA, ...SHARP }],
  shorePebbles: ['textures/xianxia_shore_pebbles.jpg', SHARP],
  shorePebblesNormal: ['textures/xianxia_shore_pebbles_normal.jpg', { ...DATA, ...SHARP }],
  shoreDistance: ['textures/river_shore_sdf.png', OVER_THE_MAP],
  medallion: ['textures/xianxia_mid_hearts_medallion.png', { ...CLAMPED, ...SHARP }],
  medallionNormal: ['textures/xianxia_mid_hearts_medallion_normal.jpg', { ...DATA, ...CLAMPED, ...SHARP }],
  medallionOrm: ['textures/xianxia_mid_hearts_medallion_orm.jpg', { ...DATA, ...CLAMPED, anisotropy: 4 }],
} as const satisfies TextureFiles;

/** Textures that replace the painted ground layers if there is no complete scene. */
const GROUND_TEXTURES = {
  splat: ['splat_map.png', OVER_THE_MAP],
  detail: ['detail_map.png', OVER_THE_MAP],
  grass: ['textures/grass_moss.jpg', {}],
  earth: ['textures/jungle_earth.jpg', {}],
  road: ['textures/stone_road.jpg', {}],
  river: ['textures/riverbed_pebbles.jpg', {}],
  jade: ['textures/jade_courtyard.jpg', {}],
  demon: ['textures/demon_courtyard.jpg', {}],
  cliff: ['textures/cliff_rock.jpg', {}],
  grassNorm: ['textures/grass_moss_normal.jpg', DATA],
  earthNorm: ['textures/jungle_earth_normal.jpg', DATA],
  roadNorm: ['textures/stone_road_normal.jpg', DATA],
  cliffNorm: SCENE_TEXTURES.cliffNormal,
} as const satisfies TextureFiles;

/** Loads the files of the map. Without an asset catalog there are none, and nothing is requested. */
export class MapFiles {
  private readonly terrainUrl: string;
  /**
   * Set only when the error means that the file does not exist. After another failure, such as a
   * timeout, the next loadTerrain asks again.
   */
  private isPropsFileMissing = false;

  constructor(
    private readonly assets: AssetManager,
    private readonly baseUrl: string,
  ) {
    // Loading, allowRetry and isKnownMissing must all use this same string, or a retry would be
    // granted for a different address.
    this.terrainUrl = `${baseUrl}/rift_terrain.glb`;
  }

  /** False once it is known that there is no terrain file. */
  get mayHaveTerrain(): boolean {
    // With map files, this holds until the model is known to be missing. Without them, it holds
    // only while the catalog is unsettled and may still bring some. MapLoader schedules another
    // attempt only while this is true.
    const { assets } = this;
    return assets.hasMapFiles ? !assets.isKnownMissing(this.terrainUrl) : !assets.isCatalogSettled;
  }

  async loadTerrain(): Promise<TerrainFiles> {
    const { assets } = this;
    await assets.loadManifest();
    if (!assets.hasMapFiles) return { root: null, metadata: {}, textures: {} };
    // Retries are scheduled by the map, so the asset manager must not block them.
    assets.allowRetry(this.terrainUrl);
    // fetchPropsJson returns null when it fails and does not reject, so missing metadata cannot
    // discard a model that did load.
    const [gltf, metadata, textures] = await Promise.all([
      assets.loadGlbFromUrl(this.terrainUrl),
      this.fetchPropsJson(`${this.baseUrl}/rift_props.json`),
      loadTextures(assets, this.baseUrl, SCENE_TEXTURES),
    ]);
    return { root: gltf?.scene ?? null, metadata: metadata ?? {}, textures };
  }

  /**
   * Does not wait for the manifest itself, so call it after loadTerrain, as MapLoader does.
   */
  async loadGround(): Promise<GroundTextures> {
    return this.assets.hasMapFiles ? loadTextures(this.assets, this.baseUrl, GROUND_TEXTURES) : {};
  }

  private async fetchPropsJson(path: string): Promise<PropsMetadata | null> {
    if (this.isPropsFileMissing) return null;
    const { platform } = this.assets;
    try {
      return await fetchPatiently(platform, this.assets.resolveAssetUrl(path), async (url, options) => {
        // Platforms without fetchJson deliver bytes, which are decoded and parsed here.
        if (platform.fetchJson) return (await platform.fetchJson(url, options)) as PropsMetadata;
        return JSON.parse(new TextDecoder().decode(await platform.fetchBuffer(url, options)));
      });
    } catch (error) {
      this.isPropsFileMissing = isMissingFileError(error);
      return null;
    }
  }
}

/** Loads some textures of a complete scene, from the addresses in `urls` where given. */
export async function loadSceneTextures(
  { assets, mapBaseUrl }: { assets: AssetManager; mapBaseUrl: string },
  names: readonly (keyof SceneTextures)[],
  urls: Partial<Record<keyof SceneTextures, string>> = {},
): Promise<SceneTextures> {
  // Cuts the table down to the requested names, so the other scene textures are not downloaded.
  const files = names.map((name) => [name, SCENE_TEXTURES[name]] as const);
  return loadTextures(assets, mapBaseUrl, Object.fromEntries(files), urls);
}

async function loadTextures(
  assets: AssetManager,
  baseUrl: string,
  files: TextureFiles,
  urls: Record<string, string | undefined> = {},
): Promise<Record<string, Texture>> {
  const textures: Record<string, Texture> = {};
  const loads = Object.entries(files).map(async ([name, [path, options]]) => {
    // An address given for this name wins; an undefined one falls back to the map's own path.
    const texture = await assets.loadTexture(urls[name] ?? `${baseUrl}/${path}`, options);
    // The key is left out when nothing loaded, so that callers can test for it or use `??` to
    // supply a generated texture.
    if (texture) textures[name] = texture;
  });
  await Promise.all(loads);
  return textures;
}
