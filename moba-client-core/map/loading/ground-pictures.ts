import type { Texture } from 'three';
import type { GroundTextures } from '#client/map/loading/map-files';
import { GROUND_LAYERS, type GroundLayer } from '#client/map/procedural/ground-layers';
import type { PlatformAdapter } from '#shared/platform/platform-adapter';

interface LayerFiles {
  color: keyof GroundTextures;
  normal?: keyof GroundTextures;
  /** Materials tint this layer themselves, so its texture is converted to nearly white. */
  isTinted?: boolean;
}

const LAYER_FILES: Readonly<Partial<Record<GroundLayer, LayerFiles>>> = {
  meadow: { color: 'grass', normal: 'grassNorm' },
  earth: { color: 'earth', normal: 'earthNorm' },
  road: { color: 'road', normal: 'roadNorm' },
  riverbed: { color: 'river' },
  marble: { color: 'jade', isTinted: true },
  redMarble: { color: 'demon', isTinted: true },
  rock: { color: 'cliff', normal: 'cliffNorm', isTinted: true },
};

/** Average brightness of a layer that is tinted. */
const NEARLY_WHITE = 220;

interface LayerSheet {
  /** Side length in texels, and how often the texture repeats along it. */
  size: number;
  tiles: number;
  platform: PlatformAdapter;
}

/** Returns the painted layers, replaced by the pictures that exist. The painted ones are not changed. */
export function replaceLayers(
  painted: Uint8Array<ArrayBuffer>,
  files: GroundTextures,
  sheet: LayerSheet,
): Uint8Array<ArrayBuffer> {
  let texels = painted;
  for (const [index, layer] of GROUND_LAYERS.entries()) {
    const names = LAYER_FILES[layer];
    const picture = names && readPixels(files[names.color], sheet);
    if (!picture) continue;
    lightPicture(picture, names.normal && readPixels(files[names.normal], sheet), names.isTinted);
    if (texels === painted) texels = painted.slice();
    texels.set(picture, index * picture.length);
  }
  return texels;
}

/**
 * Converts a picture to the format of a painted layer: lit by the map's fixed sun, with a height (here the
 * brightness) in the alpha channel.
 */
function lightPicture(picture: Uint8ClampedArray, normals?: Uint8ClampedArray, isTinted = false): void {
  let total = 0;
  for (let at = 0; at < picture.length; at += 4) {
    picture[at + 3] = (picture[at]! + picture[at + 1]! + picture[at + 2]!) / 3;
    total += picture[at + 3]!;
  }
  const gain = isTinted ? NEARLY_WHITE / Math.max(1, (4 * total) / picture.length) : 1;
  for (let at = 0; at < picture.length; at += 4) {
    const shade = normals ? (0.62 * (normals[at]! - 128) + 0.68 * (normals[at + 1]! - 128)) / 128 : 0;
    for (let k = at; k < at + 3; k += 1) picture[k] = picture[k]! * gain * (1 - shade);
  }
}

function readPixels(
  texture: Texture | undefined,
  { size, tiles, platform }: LayerSheet,
): Uint8ClampedArray | undefined {
  if (!texture) return undefined;
  // Without this option, reading the pixels would wait for all pending work of the graphics driver.
  const attributes = { willReadFrequently: true };
  const canvas = platform.createCanvas(size, size);
  const context = canvas.getContext('2d', attributes) as CanvasRenderingContext2D | null;
  if (!context) return undefined;
  // The first row of a picture is at the top, that of a layer at the bottom.
  context.setTransform(1, 0, 0, -1, 0, size);
  const side = size / tiles;
  for (let y = 0; y < size; y += side) {
    for (let x = 0; x < size; x += side)
      context.drawImage(texture.image as CanvasImageSource, x, y, side, side);
  }
  return context.getImageData(0, 0, size, size).data;
}
