import type { RegionId } from '#adventure/world/catalog/region-records';
import type { PropType } from '#adventure/world/terrain/region-layout';
import type { FigureSculptor } from '#client/assets/fallback/figure-sculptor';
import { type FloorPoint, offSpoke, type Paving } from './arena-designs';
import type { BUILDINGS } from './buildings';
import { addMedallion } from './floors';
import type { Tone } from './ground-light';
import type { PLANTS } from './plants';
import { PALE_STONE, shaded } from './prop-parts';

export type SceneryType = PropType | keyof typeof PLANTS | keyof typeof BUILDINGS;

/** What a region shows in addition to the layout that its rules use. None of it blocks the way. */
interface RegionDesign {
  /** The floor of the first terrace, where players arrive. */
  square: { floor(point: FloorPoint): Paving; inlay(s: FigureSculptor): void };
  /** Factors for the colours of wild ground: in hollows, and in the sun. */
  tones: readonly [deep: Tone, sunny: Tone];
  /** How far the edges of roads are worn, in metres. */
  wear: number;
  /** Ground along the shores; sand when absent. */
  shore?: 'demon';
  /** Plants on the ground, placed in turn. */
  grass: readonly SceneryType[];
  /** Scattered between the plants; too low to hide a player. */
  litter: readonly SceneryType[];
  /** Trees outside the playable area. */
  trees: readonly SceneryType[];
  /** Scenery placed next to each prop of a type, with its offset to the right and forwards. */
  beside: Partial<Record<PropType, readonly [type: SceneryType, right: number, forward: number]>>;
  /** Scattered on the liquid, with the number of attempts. */
  afloat?: readonly [type: SceneryType, tries: number];
  /** Scattered on the jade terraces. */
  onJade?: SceneryType;
}

export const REGION_DESIGNS: Readonly<Record<RegionId, RegionDesign>> = {
  // A village green, with paths trodden to every door.
  taoyuan: {
    square: {
      floor: (point) =>
        point.r < 6
          ? 'jade'
          : point.r < 7.6 + point.wear || offSpoke(point, 4) < 2 + point.wear || point.r > 14.8 + point.wear
            ? 'road'
            : 'wild',
      inlay: (s) =>
        addMedallion(s, {
          radius: 6,
          petals: 10,
          colors: [0xa4586c, 0x48705c],
          gilt: 0xb88c4c,
          stone: shaded(0xc8c4b0, 0x6c7060),
          rims: [],
        }),
    },
    tones: [
      [1.12, 1.26, 0.9],
      [1.8, 1.56, 1],
    ],
    wear: 0.9,
    grass: ['prop_meadow_grass', 'prop_meadow_grass', 'prop_meadow_flowers'],
    litter: ['prop_shrub', 'prop_stones'],
    trees: ['prop_peach_tree', 'prop_pine', 'prop_pine'],
    beside: { prop_cottage: ['prop_garden', 5.6, 0.6], prop_peach_tree: ['prop_petals', 0, 0.6] },
    afloat: ['prop_lotus', 400],
  },
  yujing: {
    square: {
      floor: ({ r, angle }) =>
        r < 7.4 || (r > 15 && r < 17) || r > 24
          ? 'road'
          : offSpoke({ r, angle, wear: 0 }, 8) < 0.9
            ? 'road'
            : 'jade',
      inlay: (s) =>
        addMedallion(s, {
          radius: 7.2,
          petals: 16,
          colors: [0x84322a, 0x2c5c50],
          gilt: 0xc89840,
          stone: PALE_STONE,
          rims: [
            [15, 0.2],
            [17, 0.2],
            [23.9, 0.3],
          ],
        }),
    },
    tones: [
      [1.12, 1.25, 0.9],
      [1.75, 1.55, 1.05],
    ],
    wear: 0.1,
    grass: ['prop_meadow_grass', 'prop_meadow_grass', 'prop_meadow_flowers'],
    litter: ['prop_shrub', 'prop_stones'],
    trees: [],
    beside: { prop_cottage: ['prop_garden', 5.6, 0.6], prop_peach_tree: ['prop_petals', 0, 0.6] },
    afloat: ['prop_lotus', 400],
  },
  yunhai: {
    square: {
      floor: ({ r, angle }) =>
        r < 6 || (r > 15 && r < 16.5) || r > 22 || offSpoke({ r, angle, wear: 0 }, 12) < 0.5
          ? 'road'
          : 'jade',
      inlay: (s) =>
        addMedallion(s, {
          radius: 6,
          petals: 12,
          colors: [0x3c6ca4, 0x6c5c9c],
          gilt: 0xd8c080,
          stone: shaded(0xd4dce8, 0x7c88a0),
          rims: [
            [15, 0.16],
            [16.5, 0.16],
            [22, 0.3],
          ],
        }),
    },
    tones: [
      [0.95, 1.15, 1.05],
      [1.55, 1.5, 1.2],
    ],
    wear: 0.5,
    grass: ['prop_cloud_grass'],
    litter: ['prop_shrub', 'prop_stones'],
    trees: [],
    beside: { prop_peach_tree: ['prop_petals', 0, 0.6] },
    afloat: ['prop_mist', 90],
  },
  // A parade ground, trampled to ash between its paving.
  yaoyu: {
    square: {
      floor: (point) =>
        point.r < 6 + point.wear || offSpoke(point, 4) < 2.6 + point.wear
          ? 'road'
          : Math.abs(point.r - 18) < 2 + 2 * point.wear
            ? 'demon'
            : 'wild',
      inlay: (s) =>
        addMedallion(s, {
          radius: 6,
          petals: 8,
          colors: [0x8c3024, 0x3c2c38],
          gilt: 0x9c6434,
          stone: shaded(0x6c6068, 0x2c242c),
          rims: [],
        }),
    },
    tones: [
      [0.9, 0.8, 0.95],
      [1.7, 1.3, 1.1],
    ],
    wear: 1.2,
    shore: 'demon',
    grass: ['prop_ash_grass'],
    litter: ['prop_ash_stones'],
    trees: ['prop_obsidian_spike', 'prop_dead_tree'],
    onJade: 'prop_jade_shard',
    beside: { prop_tent: ['prop_campfire', 4.2, 2] },
  },
};
