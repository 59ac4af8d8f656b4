import {
  DataTexture,
  DoubleSide,
  MeshBasicMaterial,
  type MeshBasicMaterialParameters,
  type Texture,
} from 'three';

const WHITE = new DataTexture(new Uint8Array([255, 255, 255, 255]), 1, 1);
WHITE.needsUpdate = true;

/** For something flat, of one colour or painted with a picture, which no light or haze touches. */
export function createPictureMaterial({
  map,
  ...look
}: MeshBasicMaterialParameters & { map?: Texture }): MeshBasicMaterial {
  return new MeshBasicMaterial({
    // Without a picture it would be another shader program.
    map: map ?? WHITE,
    transparent: true,
    depthWrite: false,
    fog: false,
    side: DoubleSide,
    forceSinglePass: true,
    ...look,
  });
}
