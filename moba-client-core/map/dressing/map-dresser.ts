import { type Material, MeshStandardMaterial, type Object3D } from 'three';
import {
  type ExternalPreviewOptions,
  enhanceExternalPreviewRoot,
} from '#client/map/dressing/external-preview';
import { dressScene } from '#client/map/dressing/scene-rules';
import { dressTerrain, type TerrainLooks } from '#client/map/dressing/terrain-rules';
import type { SceneTextures } from '#client/map/loading/map-files';
import { injectTreeCanopySwayShader } from '#client/map/materials/foliage-wind';
import type { ScenerySite } from '#client/map/scenery/scenery-site';

export type MapDresser = ReturnType<typeof createMapDresser>;

/** Chooses the materials of the map's meshes by their names. */
export function createMapDresser(site: ScenerySite) {
  return {
    /** For a complete scene, or the sculpted map. */
    dressScene: (root: Object3D, textures: SceneTextures) => dressScene(root, textures, site),
    /** For a file with plain meshes, which get the map's own materials. */
    dressTerrain: (root: Object3D, looks: TerrainLooks) => dressTerrain(root, looks, site),
    injectTreeCanopySwayShader(material: Material, hasUv1: boolean, useWallFog: boolean): void {
      if (material instanceof MeshStandardMaterial) {
        injectTreeCanopySwayShader(material, { hasUv1, useWallFog }, site);
      }
    },
    /** For a scene that another view shows. */
    enhanceExternalPreviewRoot: (root: Object3D, options: ExternalPreviewOptions = {}): Promise<void> =>
      enhanceExternalPreviewRoot(root, options, site),
  };
}
