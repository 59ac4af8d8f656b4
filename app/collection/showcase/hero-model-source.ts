/*
 * Turns a hero and an optional skin into the address of a model file. The asset catalog is first
 * condensed into two lookup maps, which are kept for as long as the loader returns the same
 * catalog object.
 */
import { loadAssetCatalog } from '#app/release/asset-catalog';
import type { AssetManifest } from '#client/assets/asset-catalog';

interface HeroModelIndex {
  manifestHash: string;
  assetHashes: Map<string, string>;
  assetUrls: Map<string, string>;
}

export interface HeroModelSource {
  assetId: string;
  url: string;
  /** Skins with a model file of their own are not tinted. */
  usesDedicatedSkinGlb: boolean;
}

export async function resolveHeroModelUrl(heroId: string, skinId?: string): Promise<HeroModelSource> {
  const { manifestHash, assetHashes, assetUrls } = await loadHeroModelIndex();
  // Removes an existing prefix first, so that "hero_a_b" and "a_b" both give "hero_a_b". An asset
  // that is not in the index falls back to the hero's own model.
  const skinAssetId = skinId && !skinId.endsWith('_classic') ? `hero_${skinId.replace(/^hero_/, '')}` : '';
  const usesDedicatedSkinGlb = assetUrls.has(skinAssetId);
  const assetId = usesDedicatedSkinGlb ? skinAssetId : `hero_${heroId}`;
  const address = assetUrls.get(assetId) ?? `/assets/web/${assetId}.glb`;
  // The hash is part of the address, so a changed file is not served from the browser's cache
  // under its old address.
  const version = encodeURIComponent(assetHashes.get(assetId) ?? manifestHash);
  return { assetId, url: `${address}?v=${version}`, usesDedicatedSkinGlb };
}

let known: { catalog: AssetManifest; index: HeroModelIndex } | undefined;

async function loadHeroModelIndex(): Promise<HeroModelIndex> {
  const catalog = await loadAssetCatalog();
  if (known?.catalog === catalog) return known.index;
  const index: HeroModelIndex = {
    manifestHash: catalog?.manifestHash || 'default',
    assetHashes: new Map(),
    assetUrls: new Map(),
  };
  for (const [id, entry] of Object.entries(catalog?.assets ?? {})) {
    const path = entry?.lod0 || entry?.url;
    if (path) index.assetUrls.set(id, path.startsWith('/') ? path : `/assets/${path}`);
    if (entry?.versionHash) index.assetHashes.set(id, entry.versionHash);
  }
  // Without a catalog the empty index is not kept, so the next call tries again.
  if (catalog) known = { catalog, index };
  return index;
}
