import { type AssetManifest, readAssetManifest } from '#client/assets/asset-catalog';
import { choosePlatformAdapter } from '#client/platform/platform-adapter';

interface CatalogOptions {
  versionKey?: string;
  forceRefresh?: boolean;
  /** In place of the platform's requests. */
  fetcher?: (url: string) => Promise<unknown>;
}

let currentKey = 'default';
/** For the current key; a failed request is forgotten, so that the next call tries again. */
let shared: Promise<AssetManifest | null> | undefined;

/** The asset catalog for the screens outside a battle, fetched once; null while it can't be had. */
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
