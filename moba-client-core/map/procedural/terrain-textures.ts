import {
  DataArrayTexture,
  DataTexture,
  LinearFilter,
  LinearMipmapLinearFilter,
  LinearMipmapNearestFilter,
  RepeatWrapping,
  SRGBColorSpace,
} from 'three';
import { layPicturesOver } from '#client/map/loading/ground-pictures';
import type { GroundTextures } from '#client/map/loading/map-files';
import { GROUND_LAYERS } from '#client/map/procedural/ground-layers';
import { runTerrainJob } from '#client/map/procedural/run-terrain-job';
import type { RenderQualityPreset } from '#client/render/quality-presets';
import type { PlatformAdapter } from '#shared/platform/platform-adapter';

/** A layer spans this many tiles each way, so that the painted grounds repeat less often. */
export const TILES_PER_LAYER = 2;

const DETAILED = { size: 512, anisotropy: 8, minFilter: LinearMipmapLinearFilter };
/** Weak devices look up one level of detail instead of two. */
const PLAIN = { size: 256, anisotropy: 1, minFilter: LinearMipmapNearestFilter };
const CHANNELS = 4;

/** Painted once for all battles of a page, which show the same grounds. */
let painted: { size: number; texels: Promise<Uint8Array<ArrayBuffer>> } | null = null;

/** The tiling grounds, one in each layer: the pictures of the map's files, and painted ones where those lack. */
export async function createGroundTexture(
  preset: RenderQualityPreset,
  files: Promise<GroundTextures>,
  platform: PlatformAdapter,
): Promise<DataArrayTexture> {
  const { size, anisotropy, minFilter } = preset.preferLod0 ? DETAILED : PLAIN;
  const texels = layPicturesOver(await paintGround(preset), await files, {
    size,
    tiles: TILES_PER_LAYER,
    platform,
  });
  const texture = new DataArrayTexture(texels, size, size, GROUND_LAYERS.length);
  texture.colorSpace = SRGBColorSpace;
  texture.wrapS = RepeatWrapping;
  texture.wrapT = RepeatWrapping;
  texture.magFilter = LinearFilter;
  texture.minFilter = minFilter;
  texture.generateMipmaps = true;
  texture.anisotropy = anisotropy;
  texture.needsUpdate = true;
  return texture;
}

/** The painted grounds of all layers; the first call begins them. */
export function paintGround(preset: RenderQualityPreset): Promise<Uint8Array<ArrayBuffer>> {
  const { size } = preset.preferLod0 ? DETAILED : PLAIN;
  if (painted?.size !== size) painted = { size, texels: runTerrainJob('paintGroundLayers', size) };
  return painted.texels;
}

/** A square picture that lies over the whole map. */
export function createMapTexture(texels: Uint8Array<ArrayBuffer>): DataTexture {
  const size = Math.sqrt(texels.length / CHANNELS);
  const texture = new DataTexture(texels, size, size);
  texture.magFilter = LinearFilter;
  texture.minFilter = LinearMipmapLinearFilter;
  texture.generateMipmaps = true;
  texture.needsUpdate = true;
  return texture;
}
