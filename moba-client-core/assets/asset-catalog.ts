import { type QualityName, RENDER_QUALITY_PRESETS } from '#client/render/quality-presets';
import { isRecord } from '#shared/text/outside-values';

/** The asset catalog: which files exist for which asset id. */
export interface AssetManifest {
  schemaVersion: number;
  assets: Record<string, AssetManifestEntry | undefined>;
  /** Added to all asset URLs, so that caches are bypassed after a change. */
  manifestHash?: string;
  /** The same for URLs under "/map/". Defaults to the general one. */
  mapHash?: string;
  /** False if the build contains no map files, so that none are requested. */
  hasMapFiles?: boolean;
}

export interface AssetManifestEntry {
  /** A model with a single level of detail. */
  url?: string;
  lod0?: string;
  lod1?: string;
  /** Replace the textures of the model's own materials. */
  textures?: AssetTextureSet;
  /** Radians added to the model's rotation about the vertical axis. */
  yawFix?: number;
  animations?: AnimationMeta[];
  /** Height in metres to which the ruin of a structure is scaled. */
  heightM?: number;
  heightMeters?: number;
  versionHash?: string;
}

export interface AnimationMeta {
  name: string;
  /** Share of an attack clip after which it hits. */
  hitTime?: number;
  /** Seconds. */
  duration?: number;
}

export interface AssetTextureSet {
  base?: string;
  normal?: string;
  /** Ambient occlusion in red, roughness in green, metalness in blue. */
  orm?: string;
  emissive?: string;
}

export type ModelLod = 'lod0' | 'lod1';

/** The level of detail that a device with this quality shows from close by. */
export function closeLodOf(quality: QualityName): ModelLod {
  return RENDER_QUALITY_PRESETS[quality].preferLod0 ? 'lod0' : 'lod1';
}

export const EMPTY_MANIFEST: AssetManifest = { schemaVersion: 1, assets: {} };

/** Both celestial turrets share one model file. */
const SHARED_ENTRIES: ReadonlyMap<string, string> = new Map([
  ['tower_celestial_red', 'tower_celestial_blue'],
]);

/** Drops invalid entries, whose assets then use fallback models; null if the value is not a catalog. */
export function readAssetManifest(value: unknown): AssetManifest | null {
  if (!isRecord(value) || !isRecord(value.assets)) return null;
  const sound = Object.entries(value.assets).filter(([, entry]) => isSoundEntry(entry));
  return { ...value, assets: Object.fromEntries(sound) } as AssetManifest;
}

function isSoundEntry(entry: unknown): boolean {
  if (!isRecord(entry)) return false;
  const { url, lod0, lod1, versionHash, yawFix, heightM, heightMeters } = entry;
  const textures = entry.textures ?? {};
  const animations = entry.animations ?? [];
  if (!isRecord(textures) || !Array.isArray(animations)) return false;
  const { base, normal, orm, emissive } = textures;
  return (
    [url, lod0, lod1, versionHash, base, normal, orm, emissive].every(
      (text) => typeof (text ?? '') === 'string',
    ) &&
    [yawFix, heightM, heightMeters].every((number) => Number.isFinite(number ?? 0)) &&
    animations.every((clip) => isRecord(clip) && typeof clip.name === 'string')
  );
}

export function findManifestEntry(manifest: AssetManifest, assetId: string): AssetManifestEntry | null {
  const id = SHARED_ENTRIES.get(assetId) ?? assetId;
  return Object.hasOwn(manifest.assets, id) ? (manifest.assets[id] ?? null) : null;
}

/** The entry's file for a level of detail, or the nearest one that it has. */
export function modelPathOf(entry: AssetManifestEntry | null, lod: ModelLod): string | null {
  if (!entry) return null;
  const { url, lod0, lod1 } = entry;
  return (lod === 'lod0' ? lod0 || url || lod1 : lod1 || url || lod0) || null;
}
