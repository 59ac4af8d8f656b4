import type { SeatRole } from '#core/model/systems';

/** Width of the map for which the routes below were drawn. */
export const LANE_GUIDE_REFERENCE_WIDTH = 14870;

type Route = readonly (readonly [x: number, y: number])[];
type Mirror = 'acrossAntiDiagonal' | 'throughCentre';

const BOTTOM: Route = [
  [1140, 660],
  [1740, 840],
  [2450, 1120],
  [3367, 1330],
  [3857, 1330],
  [5460, 1280],
  [7062, 1340],
  [8930, 1270],
  [10802, 1310],
];
/** From the steps of the fountain to the gate toward the middle lane. */
const BY_THE_GATE: Route = [
  [960, 1780],
  [1040, 2360],
  [1580, 2680],
  [2300, 2880],
  [2650, 3230],
];

/**
 * The routes of the blue team from the fountain to the start of each lane, and how to mirror them for the red
 * team.
 */
export const LANE_ROUTES: Readonly<Record<SeatRole, { points: Route; redMirror: Mirror }>> = {
  top: {
    points: [
      [660, 1140],
      [840, 1740],
      [1120, 2450],
      [1340, 3348],
      [1340, 3838],
      [1260, 5160],
      [1330, 6495],
      [1210, 8340],
      [1110, 10180],
      [1240, 11050],
    ],
    redMirror: 'acrossAntiDiagonal',
  },
  bot: { points: [...BOTTOM, [11520, 1340]], redMirror: 'acrossAntiDiagonal' },
  support: { points: [...BOTTOM, [11260, 1340]], redMirror: 'acrossAntiDiagonal' },
  jungle: {
    points: [
      [760, 1080],
      ...BY_THE_GATE,
      [3120, 3680],
      [2780, 4340],
      [2575, 5025],
      [2775, 6325],
      [3320, 7120],
      [3920, 7680],
    ],
    redMirror: 'throughCentre',
  },
  mid: {
    points: [
      [760, 1115],
      ...BY_THE_GATE,
      [3800, 3980],
      [4540, 4780],
      [5540, 5380],
      [6180, 5940],
      [6680, 6620],
    ],
    redMirror: 'throughCentre',
  },
};

/**
 * On the single lane, heroes walk beside its centre line and join it where they meet the enemy. Each point
 * consists of an `x` and a line along the map.
 */
export const SINGLE_LANE_ROUTE: readonly (readonly [x: number, line: 'start' | 'beside' | 'middle'])[] = [
  [760, 'start'],
  [1250, 'beside'],
  [1800, 'beside'],
  [2600, 'beside'],
  [3500, 'beside'],
  [4400, 'beside'],
  [5200, 'middle'],
];
