import {
  CompressedCubeTexture,
  type CompressedPixelFormat,
  DataUtils,
  HalfFloatType,
  LinearFilter,
  LinearMipmapLinearFilter,
  LinearSRGBColorSpace,
  RGBAFormat,
} from 'three';
import { ROOM_LIGHT_TEXELS } from '#client/render/room-light-texels';
import { decodeBase64 } from '#core/kernel/base64';

/** Edge lengths of the mip levels, from mirror-like to matt surfaces. */
export const EDGES = [64, 32, 16, 8] as const;
/**
 * Each texel stores its brightness as one byte on a logarithmic scale. This many steps double the light,
 * starting from the darkest.
 */
const STEPS = 20;
const DARKEST = 2 ** -7;

export function encodeRadiance(radiance: number): number {
  return Math.min(255, Math.round(STEPS * Math.log2(Math.max(radiance, DARKEST) / DARKEST)));
}

/** The environment that glossy surfaces reflect: a soft, lamp-lit room, prepared for every roughness. */
export function createRoomLight(): CompressedCubeTexture {
  const texels = decodeBase64(ROOM_LIGHT_TEXELS)!;
  const light = Uint16Array.from({ length: 256 }, (_, byte) =>
    DataUtils.toHalfFloat(DARKEST * 2 ** (byte / STEPS)),
  );
  const one = DataUtils.toHalfFloat(1);
  const faces = Array.from({ length: 6 }, () => ({
    width: EDGES[0] as number,
    height: EDGES[0] as number,
    mipmaps: [] as { data: Uint16Array; width: number; height: number }[],
  }));
  let at = 0;
  for (const edge of EDGES) {
    for (const { mipmaps } of faces) {
      const data = new Uint16Array(edge * edge * 4);
      for (let k = 0; k < data.length; k += 4) {
        data.fill(light[texels[at++]!]!, k, k + 3);
        data[k + 3] = one;
      }
      mipmaps.push({ data, width: edge, height: edge });
    }
  }
  // The library accepts ready-made mip levels of a cube map only as compressed textures, although these are
  // not compressed.
  const format = RGBAFormat as unknown as CompressedPixelFormat;
  const texture = new CompressedCubeTexture(faces as never, format, HalfFloatType);
  texture.colorSpace = LinearSRGBColorSpace;
  texture.minFilter = LinearMipmapLinearFilter;
  texture.magFilter = LinearFilter;
  texture.isPMREMTexture = true;
  texture.needsUpdate = true;
  return texture;
}
