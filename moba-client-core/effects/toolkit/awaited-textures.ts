import { DataTexture, LinearFilter } from 'three';
import { PICTURE_SIZES, type PictureName, type Pictures } from '#client/effects/toolkit/picture-sizes';
import { runTerrainJob } from '#client/map/procedural/run-terrain-job';

let pictures: Promise<Pictures> | undefined;

/** Starts painting the pictures that effects share, on another thread. A battle shows nothing before they are done. */
export function paintEffects(): Promise<Pictures> {
  pictures ??= runTerrainJob('paintEffectPictures', null);
  return pictures;
}

/** The texture is transparent until its picture has been painted. */
export function createAwaitedTexture(name: PictureName): DataTexture {
  const [width, height] = PICTURE_SIZES[name];
  const texture = new DataTexture(new Uint8Array(width * height * 4), width, height);
  texture.minFilter = texture.magFilter = LinearFilter;
  texture.needsUpdate = true;
  paintEffects()
    .then((painted) => {
      texture.image.data!.set(painted[name]);
      texture.needsUpdate = true;
    })
    .catch((error: unknown) => console.warn(`[Effects] ${name} could not be painted:`, error));
  return texture;
}
