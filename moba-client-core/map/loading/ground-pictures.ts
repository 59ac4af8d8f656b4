import type { Texture } from 'three';
import type { GroundTextures } from '#client/map/loading/map-files';
import { GROUND_LAYERS, type GroundLayer } from '#client/map/procedural/ground-layers';
import type { PlatformAdapter } from '#shared/platform/platform-adapter';

interface LayerFiles {
  color: keyof GroundTextures;
  normal?: keyof GroundTextures;
  /** Its users bring their own tint, so that only the picture's grain counts. */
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

/** Mean brightness of a layer that takes a tint. */
const NEARLY_WHITE = 220;

interface LayerSheet {
  /** Texels along a side, and how often a picture repeats along it. */
  size: number;
  tiles: number;
  platform: PlatformAdapter;
}

/** The painted layers, with the pictures that exist in their places. The painted ones stay as they are. */
export function layPicturesOver(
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

/** Like a painted layer: its relief lit by the map's fixed sun, and a height, here its brightness, in alpha. */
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
  // Otherwise the read waits for all that the graphics driver has to do.
  const attributes = { willReadFrequently: true };
  const canvas = platform.createCanvas(size, size);
  const context = canvas.getContext('2d', attributes) as CanvasRenderingContext2D | null;
  if (!context) return undefined;
  // A picture's first row is its top, a layer's its bottom.
  context.setTransform(1, 0, 0, -1, 0, size);
  const side = size / tiles;
  for (let y = 0; y < size; y += side) {
    for (let x = 0; x < size; x += side)
      context.drawImage(texture.image as CanvasImageSource, x, y, side, side);
  }
  return context.getImageData(0, 0, size, size).data;
}
