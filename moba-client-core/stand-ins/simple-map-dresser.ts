/*
 * Sorts a map's meshes by name into ground, water and walls, where a wall is whatever matches
 * neither pattern. All of them receive shadows but only walls cast them, and a mesh without a
 * replacement material gets the site's fog in its own.
 */
import type { Material, Mesh, Object3D } from 'three';
import { EMPTY_SCENERY } from '#client/map/scenery/empty-scenery';
import type { MapDresser, ScenerySite } from '#client/map/scenery/scenery-ports';

const WATER = /water/i;
const GROUND = /terrain|decals/i;
const MEDALLION = /medallion/i;

/** Enough to play on a map file: it tells ground and water from all else, and gives them shadows and the fog of war. */
export function createSimpleMapDresser(site: ScenerySite): MapDresser {
  function dress(root: Object3D, own: { ground?: Material; water?: Material } = {}) {
    const meshes = root.getObjectsByProperty('isMesh', true) as Mesh[];
    const ground = meshes.filter(({ name }) => GROUND.test(name));
    const walls = meshes.filter(({ name }) => !GROUND.test(name) && !WATER.test(name));
    for (const mesh of meshes) {
      const isTall = walls.includes(mesh);
      mesh.receiveShadow = true;
      mesh.castShadow = isTall;
      // Walls take no replacement. Ground is tested first, so a name that matches both patterns,
      // such as "terrain_water", gets the ground material.
      const material = isTall ? undefined : ground.includes(mesh) ? own.ground : own.water;
      if (material) mesh.material = material;
      else for (const one of [mesh.material].flat()) site.injectWorldFog(one, isTall);
    }
    const has = (kind: RegExp) => meshes.some(({ name }) => kind.test(name));
    return { ground, walls, hasWater: has(WATER), hasMedallion: has(MEDALLION), hasSceneContent: false };
  }
  // The wrapper passes on the root alone, so a scene keeps its own materials.
  return { ...EMPTY_SCENERY.createDresser(site), dressScene: (root) => dress(root), dressTerrain: dress };
}
