import { Scene } from 'three';
import { AssetManager } from '#client/assets/asset-manager';
import { MapScene, type MapSceneOptions } from '#client/map/map-scene';
import { FilePlatform } from '#client/testing/file-platform';

/** A map scene of low quality on a platform with the given files. */
export function openMap(options: Partial<MapSceneOptions> = {}, files: Record<string, unknown> = {}) {
  const scene = new Scene();
  const platform = new FilePlatform(files);
  const map = new MapScene({ scene, assets: new AssetManager({ platform }), quality: 'low', ...options });
  return { scene, platform, map };
}
