import {
  DataTexture,
  DoubleSide,
  MeshBasicMaterial,
  type MeshBasicMaterialParameters,
  type Texture,
} from 'three';

const WHITE = new DataTexture(new Uint8Array([255, 255, 255, 255]), 1, 1);
WHITE.needsUpdate = true;

/** For flat objects with a single colour or a texture that are not affected by light or fog. */
export function createPictureMaterial({
  map,
  ...look
}: MeshBasicMaterialParameters & { map?: Texture }): MeshBasicMaterial {
  return new MeshBasicMaterial({
    // Without a texture, another shader program would be needed.
    map: map ?? WHITE,
    transparent: true,
    depthWrite: false,
    fog: false,
    side: DoubleSide,
    forceSinglePass: true,
    ...look,
  });
}
