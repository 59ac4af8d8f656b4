import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { type AssetManifest, type AssetManifestEntry, EMPTY_MANIFEST } from '#client/assets/asset-catalog';

const ASSETS = 'public/assets';
const CATALOG = `${ASSETS}/manifest.json`;

/** Writes a model's file and adds it to the asset catalog; entries of other generators are kept. */
export function publishModel(assetId: string, glb: Uint8Array, facts: AssetManifestEntry = {}): void {
  const url = `web/${assetId}.glb`;
  mkdirSync(`${ASSETS}/web`, { recursive: true });
  writeFileSync(`${ASSETS}/${url}`, glb);
  const catalog: AssetManifest = existsSync(CATALOG)
    ? JSON.parse(readFileSync(CATALOG, 'utf8'))
    : EMPTY_MANIFEST;
  const entries = Object.entries({ ...catalog.assets, [assetId]: { url, ...facts } });
  const assets = Object.fromEntries(entries.sort(([a], [b]) => (a < b ? -1 : 1)));
  // All models share one version. With one each, a hero already shown in a showcase would be downloaded again
  // for the battle.
  const files = Object.values(assets).map((asset) => hashOf(readFileSync(`${ASSETS}/${asset?.url}`)));
  const manifestHash = hashOf(JSON.stringify([assets, files]));
  const hasMapFiles = existsSync(`${ASSETS}/map/rift_terrain.glb`);
  writeFileSync(CATALOG, `${JSON.stringify({ ...catalog, manifestHash, hasMapFiles, assets }, null, 2)}\n`);
}

function hashOf(content: Uint8Array | string): string {
  return createHash('sha256').update(content).digest('hex').slice(0, 12);
}
