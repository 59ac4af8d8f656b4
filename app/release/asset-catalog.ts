import { type AssetManifest, readAssetManifest } from '#client/assets/asset-catalog';
import { choosePlatformAdapter } from '#client/platform/platform-adapter';

interface CatalogOptions {
  versionKey?: string;
  forceRefresh?: boolean;
  /** Replaces the platform's requests. */
  fetcher?: (url: string) => Promise<unknown>;
}

let currentKey = 'default';
/** The request for the current key. It is forgotten if it fails, so that the next call tries again. */
let shared: Promise<AssetManifest | null> | undefined;

/** The list of assets for screens outside a battle. It is loaded once; null if it is not available. */
export function loadAssetCatalog({
  versionKey,
  forceRefresh,
  fetcher,
}: CatalogOptions = {}): Promise<AssetManifest | null> {
  const key = versionKey?.trim() || currentKey;
  if (forceRefresh || key !== currentKey) shared = undefined;
  currentKey = key;
  if (shared) return shared;
  if (!fetcher && choosePlatformAdapter().isMiniGame) return Promise.resolve(null);

  const request = (fetcher ?? fetchJson)(`/assets/manifest.json?v=${encodeURIComponent(key)}`)
    .then(readAssetManifest, () => null)
    .then((catalog) => {
      if (!catalog && shared === request) shared = undefined;
      return catalog;
    });
  shared = request;
  return request;
}

async function fetchJson(url: string): Promise<unknown> {
  const platform = choosePlatformAdapter();
  return platform.fetchJson?.(url) ?? JSON.parse(new TextDecoder().decode(await platform.fetchBuffer(url)));
}
