/*
 * Publishes one JPEG for each kind of ground. All painted layers lie one after another in a single
 * RGBA buffer, and each kind takes its stretch by the layer's place in GROUND_LAYERS. The marble
 * has slabs laid over it in place first, so this must happen before the pictures are encoded.
 */
import sharp from 'sharp';
import { MathUtils } from 'three';
import { GROUND_TEXTURE_FILES, type GroundKind } from '#adventure/world-scene/map/map-meta';
import { randomAt } from '#client/assets/tiling-noise';
import { GROUND_LAYERS, type GroundLayer, paintGroundLayers } from '#client/map/procedural/ground-layers';
import { range } from '../modelling/shapes';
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

/**
 * Must be whole, or the pattern would break off at the edge of the tile. At 512 texels, each slab
 * is 128 wide.
 */
const SLABS = 4;

/** Square stone slabs with bevelled edges, each in a slightly different tone. The pattern can be tiled. */
function laySlabs(texels: Uint8Array): void {
  for (const row of range(SIZE)) {
    for (const column of range(SIZE)) {
      const [u, v] = [(SLABS * (column + 0.5)) / SIZE, (SLABS * (row + 0.5)) / SIZE];
      const slab = SLABS * Math.floor(v) + Math.floor(u);
      const [right, down] = [(u % 1) - 0.5, (v % 1) - 0.5];
      // Distance to the nearest edge of the slab: 0 at the joint, 0.5 in the middle. One texel is
      // 1/128.
      const inward = 0.5 - Math.max(Math.abs(right), Math.abs(down));
      // The light comes from beyond the first column and the last row.
      const bevel = inward < 0.05 ? 0.14 * Math.sign(Math.abs(right) > Math.abs(down) ? -right : down) : 0;
      const joint = 0.5 * (1 - MathUtils.smoothstep(inward, 0.012, 0.026));
      const carving = 0.1 * (1 - MathUtils.smoothstep(Math.abs(inward - 0.115), 0.004, 0.01));
      const light = (0.86 + 0.15 * randomAt(7, slab) + bevel - carving) * (1 - joint);
      for (const k of range(3)) texels[4 * (row * SIZE + column) + k]! *= Math.min(1.02, light);
    }
  }
}

/** Adventures use the ground textures that a battle paints for itself. */
export async function publishGroundTextures(): Promise<void> {
  const texels = paintGroundLayers(SIZE);
  const bytes = 4 * SIZE * SIZE;
  const marble = bytes * GROUND_LAYERS.indexOf('marble');
  // A subarray shares its memory with the buffer, so the slabs show up in the loop below.
  laySlabs(texels.subarray(marble, marble + bytes));
  for (const [kind, layer] of Object.entries(LAYERS)) {
    const start = bytes * GROUND_LAYERS.indexOf(layer);
    const picture = sharp(texels.subarray(start, start + bytes), {
      raw: { width: SIZE, height: SIZE, channels: 4 },
    });
    // The flip reverses the rows, so the light on the slabs comes from the top left in the
    // published file.
    publishFile(
      GROUND_TEXTURE_FILES[kind as GroundKind],
      await picture.removeAlpha().flip().jpeg({ quality: 78, mozjpeg: true }).toBuffer(),
    );
  }
}
