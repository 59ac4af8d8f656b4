import type { RegionId } from '#adventure/world/catalog/region-records';
import type { PropType } from '#adventure/world/terrain/region-layout';
import type { FigureSculptor } from '#client/assets/fallback/figure-sculptor';
import { type FloorPoint, offSpoke, type Paving } from './arena-designs';
import type { BUILDINGS } from './buildings';
import { addFlagstones, addInlay, addMedallion, addTaiji } from './floors';
import type { Tone } from './ground-light';
import type { PLANTS } from './plants';
import { PALE_STONE } from './prop-parts';

export type SceneryType = PropType | keyof typeof PLANTS | keyof typeof BUILDINGS;

/** What a region shows in addition to the layout that its rules use. None of it blocks the way. */
interface RegionDesign {
  /** The floor of the first terrace, where players arrive. If it is a green, roads cross it as `paths`. */
  square: { floor(point: FloorPoint): Paving; inlay(s: FigureSculptor): void; paths?: 'river' | 'road' };
  /** Factors for the colours of wild ground: in hollows, and in the sun. */
  tones: readonly [deep: Tone, sunny: Tone];
  /** Factors for patches of bare earth, which bring them closer to the grass around them. */
  bare: Tone;
  /** Factors for the colours of steep rock. */
  cliff: Tone;
  /** How far the edges of roads are worn, in metres. */
  wear: number;
  /** Ground along the shores; sand when absent. */
  shore?: 'demon';
  /** Factors for the colours of the sand. */
  pebbles?: Tone;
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
      floor: ({ r, wear }) => (r < 4.4 + 1.6 * wear ? 'river' : 'wild'),
      paths: 'river',
      inlay: addFlagstones,
    },
    tones: [
      [1.12, 1.26, 0.9],
      [1.8, 1.56, 1],
    ],
    bare: [0.64, 0.98, 0.7],
    cliff: [0.46, 0.84, 0.32],
    wear: 0.9,
    grass: ['prop_meadow_grass', 'prop_meadow_grass', 'prop_meadow_flowers'],
    litter: ['prop_shrub', 'prop_stones'],
    trees: ['prop_peach_tree', 'prop_pine', 'prop_pine'],
    beside: {
      prop_cottage: ['prop_garden', 5.6, 0.6],
      prop_peach_tree: ['prop_petals', 0, 0.6],
      prop_old_peach: ['prop_petals', 0, 1],
    },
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
    bare: [0.64, 0.98, 0.7],
    cliff: [0.46, 0.84, 0.32],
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
        r > 12.4 || (r > 6.9 && offSpoke({ r, angle, wear: 0 }, 8) < 0.4) ? 'road' : 'jade',
      inlay: (s) => addTaiji(s, { radius: 5.4, colors: [0xc4d0dc, 0x40586c], gilt: 0xc8b078 }),
    },
    tones: [
      [0.95, 1.15, 1.05],
      [1.55, 1.5, 1.2],
    ],
    bare: [0.6, 0.96, 0.8],
    cliff: [0.8, 1, 0.9],
    wear: 0.5,
    pebbles: [0.34, 0.42, 0.7],
    grass: ['prop_cloud_grass'],
    litter: ['prop_shrub', 'prop_stones'],
    trees: [],
    beside: { prop_peach_tree: ['prop_petals', 0, 0.6] },
    afloat: ['prop_mist', 90],
  },
  // A camp on trampled ash.
  yaoyu: {
    square: {
      floor: ({ r, wear }) => (r < 6.4 + wear ? 'demon' : 'wild'),
      paths: 'road',
      // The seal under the camp still glows.
      inlay: (s) => addInlay(s, { color: 0xe86a30, points: 8, rims: [] }),
    },
    tones: [
      [1.15, 1, 1.2],
      [1.95, 1.45, 1.3],
    ],
    bare: [0.44, 0.56, 0.7],
    cliff: [1.35, 1.05, 0.62],
    wear: 1.2,
    shore: 'demon',
    grass: ['prop_ash_grass'],
    litter: ['prop_ash_stones'],
    trees: ['prop_obsidian_spike', 'prop_dead_tree'],
    onJade: 'prop_jade_shard',
    beside: { prop_tent: ['prop_campfire', 4.2, 2] },
  },
};
