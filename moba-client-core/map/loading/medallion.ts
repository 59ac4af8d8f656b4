/*
 * Builds one flat square mesh at the centre of the map, textured from the loaded scene textures
 * and shaded by the fog of war.
 */
import { Mesh, MeshStandardMaterial, PlaneGeometry, Vector2 } from 'three';
import type { FogUniforms } from '#client/map/fog/fog-of-war';
import type { SceneTextures } from '#client/map/loading/map-files';
import { injectWorldFogShader } from '#client/map/materials/world-fog';
import { SCENE_MAP_EXTENT_M } from '#client/platform/scene-coordinates';

const SIDE_M = 6.35;
const LIFT_M = 0.006;

/** The emblem on the middle bridge, for scenes that do not contain one. */
export function createMedallion(textures: SceneTextures, fog: FogUniforms): Mesh {
  const { medallion = null, medallionNormal = null, medallionOrm = null } = textures;
  // The scalars multiply their maps: with an ORM texture a roughness texel of 0.6 stays 0.6, while
  // a metalness texel of 0.6 becomes 0.252. The negative polygon offset keeps nearly coplanar
  // ground from flickering through.
  const material = new MeshStandardMaterial({
    map: medallion,
    normalMap: medallionNormal,
    normalScale: new Vector2(0.85, 0.85),
    roughnessMap: medallionOrm,
    metalnessMap: medallionOrm,
    roughness: medallionOrm ? 1 : 0.45,
    metalness: medallionOrm ? 0.42 : 0.15,
    transparent: true,
    alphaTest: 0.02,
    depthWrite: false,
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -2,
    envMapIntensity: 1.35,
  });
  injectWorldFogShader(material, fog);
  const mesh = new Mesh(new PlaneGeometry(SIDE_M, SIDE_M).rotateX(-Math.PI / 2), material);
  mesh.name = 'MidBridgeHeartsMedallion';
  mesh.position.set(SCENE_MAP_EXTENT_M / 2, LIFT_M, -SCENE_MAP_EXTENT_M / 2);
  mesh.receiveShadow = true;
  mesh.renderOrder = 1;
  // MapScene.disposeGroupResources reads this flag: it spares the mesh's textures but still
  // releases its geometry and material.
  mesh.userData.preserveTextures = true;
  return mesh;
}
