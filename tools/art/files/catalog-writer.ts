import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { type AssetManifest, type AssetManifestEntry, EMPTY_MANIFEST } from '#client/assets/asset-catalog';

const ASSETS = 'public/assets';
const CATALOG = `${ASSETS}/manifest.json`;

/** Writes a model's file and adds it to the asset catalog; entries of other generators are kept. */
export function publishModel(assetId: string, glb: Uint8Array, facts: AssetManifestEntry = {}): void {
  publishCatalog({ [assetId]: { url: writeModel(assetId, glb), ...facts } });
}

/** The same for a model with a lighter version, which weak devices load instead. */
export function publishModelInTwoLevels(
  assetId: string,
  { full, light }: { full: Uint8Array; light: Uint8Array },
  facts: AssetManifestEntry,
): void {
  const lod0 = writeModel(assetId, full);
  publishCatalog({ [assetId]: { lod0, lod1: writeModel(`${assetId}_light`, light), ...facts } });
}

function writeModel(name: string, glb: Uint8Array): string {
  const path = `web/${name}.glb`;
  mkdirSync(`${ASSETS}/web`, { recursive: true });
  writeFileSync(`${ASSETS}/${path}`, glb);
  return path;
}

/** Must also run after maps or their props have changed, since pages keep them under the catalog's version. */
export function publishCatalog(added: AssetManifest['assets'] = {}): void {
  const catalog: AssetManifest = existsSync(CATALOG)
    ? JSON.parse(readFileSync(CATALOG, 'utf8'))
    : EMPTY_MANIFEST;
  const entries = Object.entries({ ...catalog.assets, ...added });
  const assets = Object.fromEntries(entries.sort(([a], [b]) => (a < b ? -1 : 1)));
  const manifestHash = versionOf(assets);
  const hasMapFiles = existsSync(`${ASSETS}/map/rift_terrain.glb`);
  writeFileSync(CATALOG, `${JSON.stringify({ ...catalog, manifestHash, hasMapFiles, assets }, null, 2)}\n`);
}

/**
 * All models and maps share one version. With one each, a hero already shown in a showcase would be downloaded
 * again for the battle.
 */
export function versionOf(assets: AssetManifest['assets']): string {
  const paths = readdirSync(ASSETS, { recursive: true, encoding: 'utf8' }).sort();
  const kept = paths.filter((path) => /(\.glb|_meta\.json)$/.test(path));
  return hashOf(JSON.stringify([assets, kept.map((path) => hashOf(readFileSync(`${ASSETS}/${path}`)))]));
}

function hashOf(content: Uint8Array | string): string {
  return createHash('sha256').update(content).digest('hex').slice(0, 12);
}
