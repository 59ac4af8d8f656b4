import {
  DataArrayTexture,
  DataTexture,
  LinearFilter,
  LinearMipmapLinearFilter,
  LinearMipmapNearestFilter,
  RepeatWrapping,
  SRGBColorSpace,
} from 'three';
import { runTerrainJob } from '#client/assets/run-terrain-job';
import { replaceLayers } from '#client/map/loading/ground-pictures';
import type { GroundTextures } from '#client/map/loading/map-files';
import { GROUND_LAYERS } from '#client/map/procedural/ground-layers';
import type { RenderQualityPreset } from '#client/render/quality-presets';
import type { PlatformAdapter } from '#shared/platform/platform-adapter';

/** Each layer contains this many tiles in both directions, so that the repetition is less visible. */
export const TILES_PER_LAYER = 2;

const DETAILED = { size: 512, anisotropy: 8, minFilter: LinearMipmapLinearFilter };
/** Weak devices read one mip level instead of blending two. */
const PLAIN = { size: 256, anisotropy: 1, minFilter: LinearMipmapNearestFilter };
const CHANNELS = 4;

/** Painted once per page, because all battles use the same ground textures. */
let painted: { size: number; texels: Promise<Uint8Array<ArrayBuffer>> } | null = null;

/** The ground layers: pictures from the map's files where they exist, and painted ones otherwise. */
export async function createGroundTexture(
  preset: RenderQualityPreset,
  files: Promise<GroundTextures>,
  platform: PlatformAdapter,
): Promise<DataArrayTexture> {
  const { size, anisotropy, minFilter } = preset.preferLod0 ? DETAILED : PLAIN;
  const texels = replaceLayers(await paintGround(preset), await files, {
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

/** The painted layers. The first call starts painting them. */
export function paintGround(preset: RenderQualityPreset): Promise<Uint8Array<ArrayBuffer>> {
  const { size } = preset.preferLod0 ? DETAILED : PLAIN;
  if (painted?.size !== size) {
    const newest = { size, texels: runTerrainJob('paintGroundLayers', size) };
    painted = newest;
    newest.texels.catch(() => {
      if (painted === newest) painted = null;
    });
  }
  return painted.texels;
}

/** A square texture that covers the whole map. */
export function createMapTexture(texels: Uint8Array<ArrayBuffer>): DataTexture {
  const size = Math.sqrt(texels.length / CHANNELS);
  const texture = new DataTexture(texels, size, size);
  texture.magFilter = LinearFilter;
  texture.minFilter = LinearMipmapLinearFilter;
  texture.generateMipmaps = true;
  texture.needsUpdate = true;
  return texture;
}
