import sharp from 'sharp';
import { GROUND_TEXTURE_FILES, type GroundKind } from '#adventure/world-scene/map/map-meta';
import { GROUND_LAYERS, type GroundLayer, paintGroundLayers } from '#client/map/procedural/ground-layers';
import { publishFile } from './rigid-models';

const SIZE = 512;

const LAYERS: Readonly<Record<GroundKind, GroundLayer>> = {
  grass: 'meadow',
  earth: 'earth',
  road: 'road',
  river: 'riverbed',
  jade: 'marble',
  demon: 'masonry',
  cliff: 'rock',
};

/** The adventures walk on the grounds that the battle paints for itself. */
export async function publishGroundTextures(): Promise<void> {
  const texels = paintGroundLayers(SIZE);
  const bytes = 4 * SIZE * SIZE;
  for (const [kind, layer] of Object.entries(LAYERS)) {
    const start = bytes * GROUND_LAYERS.indexOf(layer);
    const picture = sharp(texels.subarray(start, start + bytes), {
      raw: { width: SIZE, height: SIZE, channels: 4 },
    });
    publishFile(
      GROUND_TEXTURE_FILES[kind as GroundKind],
      await picture.removeAlpha().flip().jpeg({ quality: 78, mozjpeg: true }).toBuffer(),
    );
  }
}
