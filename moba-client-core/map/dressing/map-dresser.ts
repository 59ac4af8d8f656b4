import { MeshStandardMaterial } from 'three';
import { enhanceExternalPreviewRoot } from '#client/map/dressing/external-preview';
import { dressScene } from '#client/map/dressing/scene-rules';
import { dressTerrain } from '#client/map/dressing/terrain-rules';
import { injectTreeCanopySwayShader } from '#client/map/materials/foliage-wind';
import type { MapDresser, ScenerySite } from '#client/map/scenery/scenery-ports';

/** Gives the meshes of the map their looks, by their names. */
export function createMapDresser(site: ScenerySite): MapDresser {
  return {
    dressScene: (root, textures) => dressScene(root, textures, site),
    dressTerrain: (root, looks) => dressTerrain(root, looks, site),
    injectTreeCanopySwayShader(material, hasUv1, useWallFog) {
      if (material instanceof MeshStandardMaterial) {
        injectTreeCanopySwayShader(material, { hasUv1, useWallFog }, site);
      }
    },
    enhanceExternalPreviewRoot: (root, options = {}) => enhanceExternalPreviewRoot(root, options, site),
  };
}
