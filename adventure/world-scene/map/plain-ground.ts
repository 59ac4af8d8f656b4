/*
 * Builds a substitute map from the region's terrain data, without loading models or textures, and
 * returns it in the shape of a loaded map. The heights shape a plane, the obstacles become
 * instances of one stone, and `lightScene` sets fog and lights as for a full map. Nothing moves or
 * fades, so the two update methods are empty.
 */
import {
  type BufferAttribute,
  CylinderGeometry,
  Group,
  InstancedMesh,
  Mesh,
  MeshStandardMaterial,
  Object3D,
  PlaneGeometry,
} from 'three';
import { getRegionTerrain, sampleRegionHeight } from '#adventure/world/terrain/region-terrain';
import { lightScene } from '#adventure/world-scene/map/map-lighting';
import type { LoadedWorldMap } from '#adventure/world-scene/map/map-loader';
import type { WorldMapMeta } from '#adventure/world-scene/map/map-meta';
import { collectObjectResources } from '#client/render/object-resources';
import type { SceneRenderer } from '#client/render/scene-renderer';

const META: Omit<WorldMapMeta, 'halfSize'> = {
  fogColor: 0x9fb8c4,
  fogDensity: 0.006,
  sunColor: 0xfff1d6,
  sunIntensity: 2.2,
  skyTop: 0x6f9fc4,
  skyHorizon: 0xd6e4e6,
  waterType: 'water',
  props: [],
};

/** A simplified region with hills and a stone for each obstacle, used if its map cannot be loaded. */
export function layPlainGround(mapId: string, renderer: SceneRenderer): LoadedWorldMap {
  // Without terrain data this leaves a flat square 200 m wide with no stones.
  const { gridSize = 2, halfSize = 100, heightsCm = [], obstacles = [] } = getRegionTerrain(mapId) ?? {};
  const shape = new PlaneGeometry(2 * halfSize, 2 * halfSize, gridSize - 1, gridSize - 1).rotateX(
    -Math.PI / 2,
  );
  const places = shape.getAttribute('position') as BufferAttribute;
  // The plane lists its points row by row from -z to +z, with x rising within a row, so index 5 of
  // a 3 by 3 grid is at x = `halfSize`, z = 0. Heights are in centimetres: 250 becomes 2.5 m, and
  // missing ones become 0.
  for (let k = 0; k < places.count; k++) places.setY(k, 0.01 * (heightsCm[k] ?? 0));
  shape.computeVertexNormals();
  const ground = new Mesh(shape, new MeshStandardMaterial({ color: 0x6d8a63, roughness: 0.95 }));
  ground.receiveShadow = true;

  const stones = new InstancedMesh(
    new CylinderGeometry(0.8, 1, 1.6, 7),
    new MeshStandardMaterial({ color: 0x7c7f78, roughness: 0.9 }),
    obstacles.length,
  );
  const at = new Object3D();
  for (const [index, { x, z, r }] of obstacles.entries()) {
    at.position.set(x, sampleRegionHeight(mapId, x, z), z);
    // The cylinder is centred on the ground, so its lower half is buried. With r = 3 it is 3.2 m
    // high and shows 1.6 m.
    at.scale.set(r, Math.min(2, r), r);
    at.updateMatrix();
    stones.setMatrixAt(index, at.matrix);
  }
  const root = new Group().add(ground, stones);
  const meta = { ...META, halfSize };
  lightScene(renderer, mapId, meta);
  renderer.scene.add(root);
  return {
    mapId,
    meta,
    root,
    terrainMeshes: [ground],
    update() {},
    updateSightline() {},
    dispose() {
      const { geometries, materials } = collectObjectResources(root.removeFromParent());
      for (const resource of [...geometries, ...materials, stones]) resource.dispose();
    },
  };
}
