import sharp from 'sharp';
import { MathUtils } from 'three';
import type { RegionId } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import { beyondDisc, type GroundPaint, groundPaintAt } from '#adventure/world/terrain/landform';
import { regionLayouts } from '#adventure/world/terrain/region-layouts';
import { Mulberry32Random } from '#core/kernel/random-streams';
import { range } from '../modelling/shapes';
import { wearAt } from './floors';
import { REGION_DESIGNS } from './region-designs';

const SPLAT_SIZE = 512;
const CHANNELS = ['road', 'riverbed', 'jade', 'demon'] as const satisfies (keyof GroundPaint)[];
/** Fewer shades make a smaller file. */
const STEP = 17;

/** The layout's paint with worn edges, and the square's own floor. */
export function regionPaintAt(regionId: RegionId, x: number, z: number): GroundPaint {
  const layout = regionLayouts[regionId];
  const { square, wear, shore } = REGION_DESIGNS[regionId];
  const [middle] = layout.terraces;
  if (beyondDisc(middle!, x, z) >= 0) {
    const worn = groundPaintAt(layout, x + wear * wearAt(2 * x, 2 * z), z + wear * wearAt(2 * z + 40, 2 * x));
    return shore ? { ...worn, [shore]: worn[shore] + worn.riverbed, riverbed: 0 } : worn;
  }
  const paint: GroundPaint = { road: 0, riverbed: 0, jade: 0, demon: 0 };
  // The mean of nine samples, which rounds the borders.
  for (const k of range(9)) {
    const dx = x - middle!.at[0] + 0.2 * ((k % 3) - 1);
    const dz = z - middle!.at[1] + 0.2 * (Math.floor(k / 3) - 1);
    const floor = square.floor({ r: Math.hypot(dx, dz), angle: Math.atan2(dx, dz), wear: wearAt(x, z) });
    if (floor !== 'wild') paint[floor === 'river' ? 'riverbed' : floor] += 1 / 9;
  }
  return paint;
}

/** The outermost texels are what the land beyond is made of: wild. */
export function paintRegionSplat(regionId: RegionId): Promise<Buffer> {
  const { halfSize } = worldRegions[regionId];
  const { seed } = regionLayouts[regionId];
  const texels = new Uint8Array(4 * SPLAT_SIZE * SPLAT_SIZE);
  const random = new Mulberry32Random(seed);
  const metres = (texel: number) => halfSize * ((2 * (texel + 0.5)) / SPLAT_SIZE - 1);
  for (const row of range(SPLAT_SIZE)) {
    for (const column of range(SPLAT_SIZE)) {
      const [x, z] = [metres(column), metres(row)];
      const inland = MathUtils.smoothstep(halfSize - Math.max(Math.abs(x), Math.abs(z)), 1, 8);
      const paint = regionPaintAt(regionId, x, z);
      for (const [channel, kind] of CHANNELS.entries()) {
        const share = paint[kind] * inland;
        texels[4 * (row * SPLAT_SIZE + column) + channel] =
          STEP * Math.floor((255 * share) / STEP + 0.25 + 0.5 * random.next());
      }
    }
  }
  return sharp(texels, { raw: { width: SPLAT_SIZE, height: SPLAT_SIZE, channels: 4 } })
    .png({ compressionLevel: 9 })
    .toBuffer();
}
