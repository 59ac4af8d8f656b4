import { Material, type Mesh, type Object3D } from 'three';
import type { AssetManager } from '#client/assets/asset-manager';
import { isMissingFileError } from '#client/assets/missing-files';
import type { HeightGrid } from '#client/platform/terrain-height';

/** What lies beside a terrain file and describes it. */
export interface TerrainMetadata {
  heightGrid?: HeightGrid;
}

export interface TerrainFile {
  root: Object3D;
  metadata: TerrainMetadata;
}

const ATTEMPTS = 3;

/**
 * The modelled terrain of the map, or null when there is none. Without a catalog there is no art at
 * all, and nothing is asked for; a missing file costs one request.
 */
export async function loadTerrainFile(assets: AssetManager, mapBaseUrl: string): Promise<TerrainFile | null> {
  await assets.loadManifest();
  if (!assets.manifestLoaded) return null;
  const [gltf, metadata] = await Promise.all([
    assets.loadGlbFromUrl(`${mapBaseUrl}/rift_terrain.glb`),
    fetchMetadata(assets, `${mapBaseUrl}/rift_props.json`),
  ]);
  return gltf && { root: gltf.scene, metadata: metadata ?? {} };
}

export function isTerrainFileMissing(assets: AssetManager, mapBaseUrl: string): boolean {
  return !assets.manifestLoaded || assets.isKnownMissing(`${mapBaseUrl}/rift_terrain.glb`);
}

/**
 * Gives a loaded terrain its shadows and the fog of war, and finds by the names of its meshes what can
 * be walked on and whether it brings its own water.
 */
export function dressTerrainFile(
  root: Object3D,
  injectWorldFog: (material: Material, useWallFog: boolean) => void,
): { ground: Mesh[]; hasWater: boolean } {
  const ground: Mesh[] = [];
  const dressed = new Set<Material>();
  let hasWater = false;
  root.traverse((object) => {
    const mesh = object as Mesh;
    if (!mesh.isMesh) return;
    const isWater = /water|river/i.test(mesh.name);
    const isGround = !isWater && /terrain|ground|road|floor|bridge/i.test(mesh.name);
    hasWater ||= isWater;
    if (isGround) ground.push(mesh);
    mesh.receiveShadow = true;
    mesh.castShadow = !isGround && !isWater;
    for (const material of [mesh.material].flat()) {
      if (!(material instanceof Material) || dressed.has(material)) continue;
      dressed.add(material);
      injectWorldFog(material, !isGround && !isWater);
    }
  });
  return { ground, hasWater };
}

async function fetchMetadata(assets: AssetManager, path: string): Promise<TerrainMetadata | null> {
  const { platform } = assets;
  const url = assets.resolveAssetUrl(path);
  for (let attempt = 0; attempt < ATTEMPTS; attempt += 1) {
    const options = { bypassCache: attempt > 0 };
    try {
      if (platform.fetchJson) return (await platform.fetchJson(url, options)) as TerrainMetadata;
      const bytes = await platform.fetchBuffer(url, options);
      return JSON.parse(new TextDecoder().decode(bytes)) as TerrainMetadata;
    } catch (error) {
      if (isMissingFileError(error)) return null;
      platform.evictBufferCache?.(url);
      if (attempt + 1 < ATTEMPTS) await new Promise<void>((r) => platform.setTimeout(r, 200 * (attempt + 1)));
    }
  }
  return null;
}
