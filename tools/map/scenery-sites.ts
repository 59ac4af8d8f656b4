import type { Vec2 } from '#core/model/basics';
import { toPoints } from './outlines';

/**
 * Places of the classic map at which scenery stands at fixed coordinates. The terrain has to suit
 * them: fires burn on walls or beyond the playable edge, fish swim in open water, and the glowing
 * guides of the opening lead over free ground.
 */

export const FIRE_SITES: readonly Vec2[] = toPoints([
  295, 4210, 1675, 4220, 2730, 3655, 3715, 2700, 4250, 1645, 4225, 265, 10480, 14575, 10575, 13240, 11155,
  12125, 12110, 11170, 13225, 10590, 14545, 10090, 6410, 7430, 7445, 6395, 7395, 8445, 8445, 7440, 5507, 6763,
  9325, 8104,
]);

export const FISH_SITES: readonly Vec2[] = toPoints([
  5073, 8386, 5664, 9386, 3903, 10467, 4923, 9256, 3572, 10957, 6094, 9426, 5284, 8576, 3062, 11658, 4413,
  9316, 4673, 9626, 5974, 8566, 3082, 12008, 4223, 9887, 5914, 9016, 4043, 10197, 4963, 8986, 3302, 11528,
  5704, 8796, 9066, 5424, 9917, 5964, 10997, 4843, 11828, 3152, 10307, 5093, 9516, 5554, 11408, 3202, 8636,
  5844, 10087, 5694, 9767, 5434, 9076, 6304, 9006, 5874, 11007, 5304, 10547, 4753, 11037, 4473, 11017, 3382,
  9937, 6444, 10537, 5504,
]);

/** Metres along the river from the map's centre, then the water's two edges across its middle line. */
type ChannelRow = readonly [along: number, minAcross: number, maxAcross: number];

const UPPER_CHANNEL: readonly ChannelRow[] = [
  [-61, -1.8, 2],
  [-55, -2.4, 1.8],
  [-49, -5.7, -0.6],
  [-43, -10.5, -3.7],
  [-37, -9.5, -3.3],
  [-31, -8.9, -1.6],
  [-25, -10, 5.8],
  [-19, -6.9, 3.8],
];

const LOWER_CHANNEL: readonly ChannelRow[] = [
  [17, -3.2, 5.8],
  [23, -4.5, 9.8],
  [29, -1.4, 9.8],
  [35, 2.9, 8.1],
  [41, 3.3, 10.2],
  [47, 1.1, 6.9],
  [53, -3.9, 0.8],
  [59, -2.8, 1.6],
  [65, -3.2, 2.1],
];

/** Outlines of the water in which fish swim about, above and below the mid lane. */
export const FISH_WATERS: readonly Vec2[][] = [UPPER_CHANNEL, LOWER_CHANNEL].map((rows) => [
  ...rows.map(([along, min]) => riverPoint(along, min)),
  ...rows.map(([along, , max]) => riverPoint(along, max)).reverse(),
]);

function riverPoint(along: number, across: number): Vec2 {
  const diagonal = 100 * Math.SQRT1_2;
  return { x: 7435 + (across + along) * diagonal, y: 7435 + (across - along) * diagonal };
}

/** Waypoints of the guides from the blue fountain to each lane, on the classic map. */
export const GUIDE_ROUTES: Readonly<Record<'top' | 'bot' | 'jungle' | 'mid', readonly Vec2[]>> = {
  top: toPoints([
    573, 573, 660, 1140, 840, 1740, 1120, 2450, 1340, 3348, 1340, 3838, 1260, 5160, 1330, 6495, 1210, 8340,
    1110, 10180, 1240, 11050,
  ]),
  bot: toPoints([
    573, 573, 1140, 660, 1740, 840, 2450, 1120, 3367, 1330, 3857, 1330, 5460, 1280, 7062, 1340, 8930, 1270,
    10802, 1310, 11520, 1340,
  ]),
  jungle: toPoints([
    573, 573, 760, 1080, 960, 1780, 1040, 2360, 1580, 2680, 2300, 2880, 2650, 3230, 3120, 3680, 2780, 4340,
    2575, 5025, 2775, 6325, 3320, 7120, 3920, 7680,
  ]),
  mid: toPoints([
    573, 573, 760, 1115, 960, 1780, 1040, 2360, 1580, 2680, 2300, 2880, 2650, 3230, 3800, 3980, 4540, 4780,
    5540, 5380, 6180, 5940, 6680, 6620,
  ]),
};
