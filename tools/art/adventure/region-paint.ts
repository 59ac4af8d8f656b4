import sharp from 'sharp';
import { MathUtils } from 'three';
import type { RegionId } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import { beyondDisc, type GroundPaint, groundPaintAt } from '#adventure/world/terrain/landform';
import { regionLayouts } from '#adventure/world/terrain/region-layouts';
import { sampleRegionHeight } from '#adventure/world/terrain/region-terrain';
import { Mulberry32Random } from '#core/kernel/random-streams';
import { createRockNoise } from '../../map/rock-noise';
import { range } from '../modelling/shapes';
import { wearAt } from './floors';
import type { Tone } from './ground-light';
import { REGION_DESIGNS } from './region-designs';

const SPLAT_SIZE = 512;
const rock = createRockNoise('meadow');
/** Smooth noise between -1 and 1. */
const patches = (x: number, z: number) => rock(8 * x, 8 * z);
const CHANNELS = ['road', 'riverbed', 'jade', 'demon'] as const satisfies (keyof GroundPaint)[];
/** Fewer shades make a smaller file. */
const STEP = 17;

/** Within this distance of the grass, the paving of a square becomes sparser. */
const VERGE_M = 2;

/** The ground of the layout with worn road edges, and the pattern of the first square. */
export function regionPaintAt(regionId: RegionId, x: number, z: number): GroundPaint {
  const layout = regionLayouts[regionId];
  const { square, wear, shore } = REGION_DESIGNS[regionId];
  const [middle] = layout.terraces;
  if (beyondDisc(middle!, x, z) >= 0) {
    const worn = groundPaintAt(layout, x + wear * wearAt(2 * x, 2 * z), z + wear * wearAt(2 * z + 40, 2 * x));
    return shore ? { ...worn, [shore]: worn[shore] + worn.riverbed, riverbed: 0 } : worn;
  }
  const isWildWithin = (reach: number) =>
    range(8).some(
      (k) => floorAt(k === 0 ? 0 : reach * Math.sin(0.8 * k), reach * Math.cos(0.8 * k)) === 'wild',
    );
  const floorAt = (aside: number, ahead: number) => {
    const [dx, dz] = [x + aside - middle!.at[0], z + ahead - middle!.at[1]];
    return square.floor({ r: Math.hypot(dx, dz), angle: Math.atan2(dx, dz), wear: wearAt(x, z) });
  };
  // Slabs end in a straight line where they meet other slabs, and gradually where they meet grass.
  const spread = isWildWithin(VERGE_M) ? 0.5 * VERGE_M : 0.2;
  const paint: GroundPaint = { road: 0, riverbed: 0, jade: 0, demon: 0 };
  for (const k of range(25)) {
    const floor = floorAt(0.5 * spread * ((k % 5) - 2), 0.5 * spread * (Math.floor(k / 5) - 2));
    if (floor !== 'wild') paint[floor === 'river' ? 'riverbed' : floor] += 1 / 25;
  }
  return paint;
}

/** From 0 to 1, where the material of the ground mixes earth into the grass: see `createTerrainSplatMaterial`. */
const earthAt = (x: number, z: number) =>
  MathUtils.smoothstep(0.5 * Math.sin(0.09 * x + Math.cos(0.08 * z)) + 0.5, 0.73, 0.86);

/** From 0 to 1, where the material of the ground shows rock instead of grass. */
function steepnessAt(regionId: RegionId, x: number, z: number): number {
  const rise = (dx: number, dz: number) =>
    0.5 * (sampleRegionHeight(regionId, x + dx, z + dz) - sampleRegionHeight(regionId, x - dx, z - dz));
  return 1 - MathUtils.smoothstep(1 / Math.hypot(1, rise(1, 0), rise(0, 1)), 0.56, 0.84);
}

const UNDER_WATER: Tone = [0.62, 0.86, 0.9];

/** Sunny and dark green patches, wet shores, and beds that take on the colour of the liquid. */
export function regionToneAt(regionId: RegionId, x: number, z: number): Tone {
  const { tones, bare, pebbles, cliff } = REGION_DESIGNS[regionId];
  const { road, jade, demon, riverbed } = regionPaintAt(regionId, x, z);
  const blotches = 0.5 * patches(3.1 * x + 40, 3.1 * z) + 0.3 * patches(8 * z, 8 * x);
  const lush = MathUtils.smoothstep(patches(x, z) + blotches, -0.25, 0.25);
  const variety = 1 - 0.7 * Math.min(1, road + jade + demon);
  const height = sampleRegionHeight(regionId, x, z);
  const wet = 1 - 0.3 * MathUtils.smoothstep(-height, -0.35, -0.05);
  const sunk = MathUtils.smoothstep(-height, 0, 0.8);
  const steep = steepnessAt(regionId, x, z);
  // Tufts of grass about a step wide; on a wall, they would be drawn out into streaks.
  const tussocks = 1 + (1 - 0.7 * steep) * (0.5 * patches(17 * x, 17 * z) + 0.15 * patches(41 * z, 41 * x));
  // The layers of the rock show on its walls.
  const fold = 6 * patches(x, z);
  const layers = 1 + steep * (0.14 * Math.sin(2.6 * height + fold) + 0.2 * Math.sin(0.9 * height + fold));
  return [0, 1, 2].map((k) => {
    const level = MathUtils.lerp(tones[0][k]!, tones[1][k]!, lush);
    const tone = MathUtils.lerp(level, cliff[k]!, steep) * layers;
    const earth = MathUtils.lerp(MathUtils.lerp(1, bare[k]!, earthAt(x, z)), pebbles?.[k] ?? 1, riverbed);
    return (
      MathUtils.lerp(1, tone * earth * tussocks, variety) * wet * MathUtils.lerp(1, UNDER_WATER[k]!, sunk)
    );
  }) as unknown as Tone;
}

/** The land beyond the square repeats the outermost texels, so these are always wild ground. */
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
