import type { RegionId } from '#adventure/world/catalog/region-records';
import type { PropType } from '#adventure/world/terrain/region-layout';
import type { FigureSculptor } from '#client/assets/fallback/figure-sculptor';
import { type FloorPoint, offSpoke, type Paving } from './arena-designs';
import type { BUILDINGS } from './buildings';
import { addRosette } from './floors';
import type { PLANTS } from './plants';

export type SceneryType = PropType | keyof typeof PLANTS | keyof typeof BUILDINGS;

/** What a region shows beyond what its rules know of: none of it is in anybody's way. */
interface RegionDesign {
  /** The floor of the first terrace, where everybody arrives. */
  square: { floor(point: FloorPoint): Paving; inlay(s: FigureSculptor): void };
  /** By how many metres the edges of roads are worn. */
  wear: number;
  /** Laid along the liquid in place of sand. */
  shore?: 'demon';
  /** They take turns underfoot. */
  grass: readonly SceneryType[];
  /** Beyond the bounds. */
  trees: readonly SceneryType[];
  /** Laid beside each prop of a kind: to its right, and forward. */
  beside: Partial<Record<PropType, readonly [type: SceneryType, right: number, forward: number]>>;
  afloat?: SceneryType;
  /** Strewn over the terraces of jade. */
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
      inlay: (s) => addRosette(s, 0xb07c88, 5, [[5.9, 0.14]]),
    },
    wear: 0.9,
    grass: ['prop_meadow_grass', 'prop_meadow_grass', 'prop_meadow_flowers'],
    trees: ['prop_peach_tree', 'prop_pine', 'prop_pine'],
    beside: { prop_cottage: ['prop_garden', 5.6, 0.6], prop_peach_tree: ['prop_petals', 0, 0.6] },
    afloat: 'prop_lotus',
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
        addRosette(s, 0xc89840, 8, [
          [7.2, 0.2],
          [15, 0.2],
          [17, 0.2],
          [23.9, 0.3],
        ]),
    },
    wear: 0.1,
    grass: ['prop_meadow_grass', 'prop_meadow_grass', 'prop_meadow_flowers'],
    trees: [],
    beside: { prop_cottage: ['prop_garden', 5.6, 0.6], prop_peach_tree: ['prop_petals', 0, 0.6] },
    afloat: 'prop_lotus',
  },
  yunhai: {
    square: {
      floor: ({ r, angle }) =>
        r < 6 || (r > 15 && r < 16.5) || r > 22 || offSpoke({ r, angle, wear: 0 }, 12) < 0.5
          ? 'road'
          : 'jade',
      inlay: (s) =>
        addRosette(s, 0xd8c080, 6, [
          [5.9, 0.16],
          [15, 0.16],
          [16.5, 0.16],
          [22, 0.3],
        ]),
    },
    wear: 0.5,
    grass: ['prop_cloud_grass'],
    trees: [],
    beside: { prop_peach_tree: ['prop_petals', 0, 0.6] },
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
      inlay: (s) => addRosette(s, 0x8c5434, 4, [[5.9, 0.2]]),
    },
    wear: 1.2,
    shore: 'demon',
    grass: ['prop_ash_grass'],
    trees: ['prop_obsidian_spike', 'prop_dead_tree'],
    onJade: 'prop_jade_shard',
    beside: { prop_tent: ['prop_campfire', 4.2, 2] },
  },
};
