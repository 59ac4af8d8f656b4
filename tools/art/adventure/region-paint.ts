import sharp from 'sharp';
import { MathUtils } from 'three';
import type { RegionId } from '#adventure/world/catalog/region-records';
import { REGION_FRAME } from '#adventure/world/catalog/regions/populate';
import { beyondDisc } from '#adventure/world/terrain/landform';
import { regionLayouts } from '#adventure/world/terrain/region-layouts';
import { sampleRegionHeight } from '#adventure/world/terrain/region-terrain';
import { Mulberry32Random } from '#core/kernel/random-streams';
import { createRockNoise } from '../../map/rock-noise';
import { range } from '../modelling/shapes';
import { wearAt } from './floors';
import type { Tone } from './ground-light';
import { fromTexture, marginOf } from './map-frame';
import { REGION_DESIGNS } from './region-designs';
import { frameOf, landHeightAt } from './region-horizons';
import { PAINT_M, roadAt, roadsOf } from './region-roads';

const SPLAT_SIZE = 512;
const rock = createRockNoise('meadow');
/** Smooth noise between -1 and 1. */
const patches = (x: number, z: number) => rock(8 * x, 8 * z);
const CHANNELS = ['road', 'riverbed', 'jade', 'demon'] as const;
/** Where there is no sand, feet have darkened the wild ground. */
const KINDS = [...CHANNELS, 'trodden'] as const;
/** Fewer shades make a smaller file. */
const STEP = 17;

/** Within this distance of the grass, the paving of a square becomes sparser. */
const VERGE_M = 2;

/** Shares of what covers the ground. The rest up to 1 is wild. */
export type GroundPaint = Record<(typeof KINDS)[number], number>;

const WILD: Readonly<GroundPaint> = { road: 0, riverbed: 0, jade: 0, demon: 0, trodden: 0 };

/** The ground of the layout with worn road edges, and the pattern of the first square. */
export function regionPaintAt(regionId: RegionId, x: number, z: number): GroundPaint {
  const { square, wear } = REGION_DESIGNS[regionId];
  const [middle] = regionLayouts[regionId].terraces;
  const inward = -beyondDisc(middle!, x, z);
  const worn = () =>
    landPaintAt(regionId, x + wear * wearAt(2 * x, 2 * z), z + wear * wearAt(2 * z + 40, 2 * x));
  if (inward <= 0) return worn();
  const floorAt = (aside: number, ahead: number) => {
    const [dx, dz] = [x + aside - middle!.at[0], z + ahead - middle!.at[1]];
    return square.floor({ r: Math.hypot(dx, dz), angle: Math.atan2(dx, dz), wear: wearAt(x, z) });
  };
  const isWildWithin = (reach: number) =>
    range(8).some(
      (k) => floorAt(k === 0 ? 0 : reach * Math.sin(0.8 * k), reach * Math.cos(0.8 * k)) === 'wild',
    );
  // Slabs end in a straight line where they meet other slabs, and gradually where they meet grass.
  const spread = isWildWithin(VERGE_M) ? 0.5 * VERGE_M : 0.2;
  const paint = { ...WILD };
  let wild = 0;
  for (const k of range(25)) {
    const floor = floorAt(0.5 * spread * ((k % 5) - 2), 0.5 * spread * (Math.floor(k / 5) - 2));
    if (floor === 'wild') wild += 1 / 25;
    else paint[floor === 'river' ? 'riverbed' : floor] += 1 / 25;
  }
  if (wild > 0) {
    const land = worn();
    for (const kind of KINDS) paint[kind] += wild * land[kind];
  }
  return paint;
}

function landPaintAt(regionId: RegionId, x: number, z: number): GroundPaint {
  const { square, shore = 'riverbed' } = REGION_DESIGNS[regionId];
  const { terraces } = regionLayouts[regionId];
  const paint = { ...WILD };
  const coat = (coating: Partial<GroundPaint>, share: number) => {
    for (const kind of KINDS) paint[kind] = MathUtils.lerp(paint[kind], coating[kind] ?? 0, share);
  };
  coat({ [shore]: 1 }, 1 - MathUtils.smoothstep(landHeightAt(regionId, x, z), 0, 0.6));
  const onGreen = square.paths ? MathUtils.smoothstep(-beyondDisc(terraces[0]!, x, z), 0, 6) : 0;
  for (const road of roadsOf(regionId)) {
    const { share, trodden } = roadAt(road, { x, z, narrower: 1.3 * onGreen });
    const sand = square.paths === 'river' ? Math.max(trodden, onGreen) : trodden;
    coat({ road: 1 - sand, [shore === 'riverbed' ? shore : 'trodden']: sand }, share);
  }
  for (const [k, terrace] of terraces.entries()) {
    const isGreen = k === 0 && square.paths;
    if (terrace.ground && !isGreen)
      coat({ [terrace.ground]: 1 }, 1 - MathUtils.smoothstep(beyondDisc(terrace, x, z), 0, PAINT_M));
  }
  return paint;
}

/**
 * From 0 to 1, where the material of the ground mixes earth into the grass, in patches and along roads: see
 * `createTerrainSplatMaterial`.
 */
function earthAt(x: number, z: number, road: number): number {
  const patch = MathUtils.smoothstep(0.5 * Math.sin(0.09 * x + Math.cos(0.08 * z)) + 0.5, 0.73, 0.86);
  const verge = MathUtils.smoothstep(road, 0, 0.2) * (1 - MathUtils.smoothstep(road, 0.5, 0.95));
  return Math.max(patch, verge);
}

/** From 0 to 1, where the material of the ground shows rock instead of grass. */
export function steepnessAt(regionId: RegionId, x: number, z: number): number {
  // Beyond the square, the land has larger faces.
  const reach = isBeyond(x, z) ? 4 : 1;
  const rise = (dx: number, dz: number) =>
    (heightAt(regionId, x + reach * dx, z + reach * dz) -
      heightAt(regionId, x - reach * dx, z - reach * dz)) /
    (2 * reach);
  return 1 - MathUtils.smoothstep(1 / Math.hypot(1, rise(1, 0), rise(0, 1)), 0.56, 0.84);
}

const isBeyond = (x: number, z: number) => Math.max(Math.abs(x), Math.abs(z)) > REGION_FRAME.halfSize;

const heightAt = (regionId: RegionId, x: number, z: number) =>
  isBeyond(x, z) ? landHeightAt(regionId, x, z) : sampleRegionHeight(regionId, x, z);

const UNDER_WATER: Tone = [0.62, 0.86, 0.9];
/** Through clouds, no bank or bed shows. */
const UNDER_CLOUDS: Tone = [1.3, 1.5, 1.85];

/** Sunny and dark green patches, wet shores, and beds that take on the colour of the liquid. */
export function regionToneAt(regionId: RegionId, x: number, z: number): Tone {
  const { tones, bare, pebbles, cliff } = REGION_DESIGNS[regionId];
  const { road, jade, demon, riverbed, trodden } = regionPaintAt(regionId, x, z);
  // Far away, nobody could tell small patches from noise.
  const fine = isBeyond(x, z) ? 0 : 1;
  const blotches = 0.5 * patches(3.1 * x + 40, 3.1 * z) + 0.3 * fine * patches(8 * z, 8 * x);
  const lush = MathUtils.smoothstep(patches(x, z) + blotches, -0.25, 0.25);
  const variety = 1 - 0.7 * Math.min(1, road + jade + demon);
  const height = heightAt(regionId, x, z);
  const wet = 1 - 0.3 * MathUtils.smoothstep(-height, -0.35, -0.05);
  const dark = wet * (1 - 0.45 * trodden);
  const isCloudy = regionLayouts[regionId].atmosphere.waterType === 'cloud_sea';
  // Clouds have no sharp shore.
  const sunk = isCloudy ? MathUtils.smoothstep(-height, -0.6, -0.1) : MathUtils.smoothstep(-height, 0, 0.8);
  const steep = steepnessAt(regionId, x, z);
  // Tufts of grass about a step wide; on a wall, they would be drawn out into streaks.
  const tussocks =
    1 + fine * (1 - 0.7 * steep) * (0.5 * patches(17 * x, 17 * z) + 0.15 * patches(41 * z, 41 * x));
  // The layers of the rock show on its walls.
  const fold = 6 * patches(x, z);
  const layers = 1 + steep * (0.14 * Math.sin(2.6 * height + fold) + 0.2 * Math.sin(0.9 * height + fold));
  const soil = earthAt(x, z, road) * (1 - steep);
  return [0, 1, 2].map((k) => {
    const level = MathUtils.lerp(tones[0][k]!, tones[1][k]!, lush);
    const tone = MathUtils.lerp(level, cliff[k]!, steep) * layers;
    const earth = MathUtils.lerp(MathUtils.lerp(1, bare[k]!, soil), pebbles?.[k] ?? 1, riverbed);
    const dry = MathUtils.lerp(1, tone * earth * tussocks, variety) * dark;
    return isCloudy
      ? MathUtils.lerp(dry, UNDER_CLOUDS[k]!, sunk)
      : dry * MathUtils.lerp(1, UNDER_WATER[k]!, sunk);
  }) as unknown as Tone;
}

export function paintRegionSplat(regionId: RegionId): Promise<Buffer> {
  const frame = frameOf(regionId);
  const width = SPLAT_SIZE + 2 * marginOf(frame, SPLAT_SIZE);
  const texels = new Uint8Array(4 * width * width);
  const random = new Mulberry32Random(regionLayouts[regionId].seed);
  const metres = (texel: number) => fromTexture(frame, (texel + 0.5) / width);
  for (const row of range(width)) {
    for (const column of range(width)) {
      const paint = regionPaintAt(regionId, metres(column), metres(row));
      for (const [channel, kind] of CHANNELS.entries())
        texels[4 * (row * width + column) + channel] =
          STEP * Math.floor((255 * paint[kind]) / STEP + 0.25 + 0.5 * random.next());
    }
  }
  return sharp(texels, { raw: { width, height: width, channels: 4 } })
    .png({ compressionLevel: 9 })
    .toBuffer();
}
