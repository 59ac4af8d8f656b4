import type { WorldMapMeta } from '#adventure/world-scene/map/map-meta';
import type { PROPS } from './props';

type PropType = keyof typeof PROPS | 'prop_spirit_flower';
export type Paving = 'wild' | 'road' | 'river' | 'jade' | 'demon';

/**
 * A point of the floor: its distance from the centre in metres, its direction in radians from the south, and
 * slow noise around 0.
 */
export interface FloorPoint {
  r: number;
  angle: number;
  wear: number;
}

export interface ArenaDesign {
  air: Omit<WorldMapMeta, 'halfSize' | 'props'>;
  floor(point: FloorPoint): Paving;
  /** Colour of the inlaid lines, and number of points of their star. */
  inlay: readonly [color: number, points: number];
  /** Colours of the land beyond the moat, at its foot and on its peaks; without land the arena floats. */
  land?: readonly [low: number, high: number];
  pillar: PropType;
  /** Placed along the rim in turn. */
  rim: readonly PropType[];
  /** Stands at the north end. */
  landmark: PropType;
  /** Scattered beyond the moat and over the edge of the floor. */
  beyond: readonly PropType[];
  litter?: PropType;
}

/** Distance in metres to the nearest of this many evenly spaced spokes. */
export const offSpoke = ({ r, angle }: FloorPoint, spokes: number) =>
  (2 * r * Math.abs(Math.sin((spokes * angle) / 2))) / spokes;

function air(
  waterType: string,
  [fogColor, skyTop, sunColor]: [string, string, string],
  sunIntensity: number,
) {
  return { waterType, fogColor, skyHorizon: fogColor, skyTop, sunColor, sunIntensity, fogDensity: 0.0085 };
}

export const ARENAS: Readonly<Record<string, ArenaDesign>> = {
  // A jade court among peach trees, half taken back by the meadow.
  stage_arena_jade: {
    air: air('water', ['#b4d8d8', '#5a9ad0', '#fff2d8'], 2.8),
    floor(point) {
      if (point.r < 15) return 'jade';
      return point.r < 17 + point.wear || point.r > 26.5 + point.wear || offSpoke(point, 4) < 2.2 + point.wear
        ? 'road'
        : 'wild';
    },
    inlay: [0xd8b860, 5],
    land: [0x3f6a34, 0x8c9888],
    pillar: 'prop_jade_pillar',
    rim: ['prop_stone_lantern', 'prop_peach_tree', 'prop_stone_lantern', 'prop_boulder'],
    landmark: 'prop_memorial_arch',
    beyond: ['prop_peach_tree', 'prop_pine', 'prop_pine', 'prop_boulder'],
    litter: 'prop_spirit_flower',
  },
  // Basalt in a lake of fire. The floor is grey, so that red warnings stand out.
  stage_arena_flame: {
    air: air('magma', ['#582820', '#200c10', '#ffd8b8'], 2.6),
    floor: (point) =>
      point.r < 7
        ? 'jade'
        : point.r > 15 && point.r < 26 && offSpoke(point, 8) > 1.6 + point.wear
          ? 'road'
          : 'demon',
    inlay: [0xe8902c, 8],
    land: [0x241a1c, 0x60403a],
    pillar: 'prop_basalt_pillar',
    rim: ['prop_brazier', 'prop_obsidian_spike', 'prop_brazier', 'prop_war_banner'],
    landmark: 'prop_obsidian_spike',
    beyond: ['prop_obsidian_spike', 'prop_obsidian_spike', 'prop_dead_tree'],
  },
  // The terrace of an old kingdom, over the clouds.
  stage_arena_celestial: {
    air: air('cloud_sea', ['#c0d0f0', '#4a70c8', '#fff0d0'], 2.7),
    floor: (point) =>
      point.r < 7 || (point.r > 15 && point.r < 17.5) ? 'demon' : point.r > 26 ? 'road' : 'jade',
    inlay: [0xe8c460, 12],
    pillar: 'prop_marble_pillar',
    rim: ['prop_stone_lantern', 'prop_pine', 'prop_stone_lantern', 'prop_war_banner'],
    landmark: 'prop_pavilion',
    beyond: ['prop_stone_spire'],
  },
};
