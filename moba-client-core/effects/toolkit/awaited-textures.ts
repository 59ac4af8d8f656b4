import { DataTexture, LinearFilter } from 'three';
import { runTerrainJob } from '#client/assets/run-terrain-job';
import { PICTURE_SIZES, type PictureName, type Pictures } from '#client/effects/toolkit/picture-sizes';

const textures = new Map<PictureName, DataTexture>();
let pictures: Pictures | undefined;
let painting: Promise<void> | undefined;

/** After the pictures could not be painted, because the network may only have been interrupted. */
const RETRY_MS = 3000;

/**
 * Paints the pictures that effects share, on another thread. A battle shows nothing before they are done. If
 * this fails, it starts without them, and they are painted in the background.
 */
export function paintEffects(): Promise<void> {
  painting ??= runTerrainJob('paintEffectPictures', null).then(
    (painted) => {
      pictures = painted;
      for (const [name, texture] of textures) showPicture(texture, painted[name]);
    },
    (error: unknown) => {
      painting = undefined;
      setTimeout(() => paintEffects().catch(() => {}), RETRY_MS);
      throw error;
    },
  );
  return painting;
}

/** The texture is transparent until its picture has been painted. Each picture has one texture. */
export function createAwaitedTexture(name: PictureName): DataTexture {
  const [width, height] = PICTURE_SIZES[name];
  const texture = new DataTexture(null, width, height);
  texture.minFilter = texture.magFilter = LinearFilter;
  textures.set(name, texture);
  showPicture(texture, pictures?.[name] ?? new Uint8Array(width * height * 4));
  paintEffects().catch((error: unknown) => console.warn('[Effects] pictures could not be painted:', error));
  return texture;
}

function showPicture(texture: DataTexture, bytes: Uint8Array<ArrayBuffer>): void {
  texture.image.data = bytes;
  texture.needsUpdate = true;
}
