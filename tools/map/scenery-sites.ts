import { RIVER_CHANNEL_PROFILE_NW, RIVER_CHANNEL_PROFILE_SE } from '#client/scenery/ecology/river-channels';
import { RIVER_FISH_SPOTS_NW, RIVER_FISH_SPOTS_SE } from '#client/scenery/ecology/spirit-fish';
import { LANE_ROUTES } from '#client/scenery/opening/lane-routes';
import { TORCH_ANCHORS } from '#client/scenery/palaces/torch-anchors';
import { buildMapLayout } from '#core/map/map-layouts';
import type { Vec2 } from '#core/model/basics';
import { toPoints } from './outlines';

/**
 * Places of the classic map with scenery at fixed positions. The terrain has to fit them: fires are on walls
 * or outside the playable area, fish swim in open water, and the guides at the start of a match lead over
 * free ground.
 */

export const FIRE_SITES: readonly Vec2[] = TORCH_ANCHORS.map(({ at }) => ({ x: at.x * 100, y: at.y * 100 }));

export const FISH_SITES: readonly Vec2[] = toPoints([...RIVER_FISH_SPOTS_NW, ...RIVER_FISH_SPOTS_SE]);

/** Outlines of the water in which fish swim, above and below the middle lane. */
export const FISH_WATERS: readonly Vec2[][] = [RIVER_CHANNEL_PROFILE_NW, RIVER_CHANNEL_PROFILE_SE].map(
  (rows) => [
    ...rows.map(([along, min]) => riverPoint(along, min)),
    ...rows.map(([along, , max]) => riverPoint(along, max)).reverse(),
  ],
);

function riverPoint(along: number, across: number): Vec2 {
  const diagonal = 100 * Math.SQRT1_2;
  return { x: 7435 + (across + along) * diagonal, y: 7435 + (across - along) * diagonal };
}

/** Routes of the guides from the blue fountain. */
export const GUIDE_ROUTES = Object.entries(LANE_ROUTES).map(([seat, { points, redMirror }]) => ({
  seat,
  redMirror,
  points: [buildMapLayout('classic_5v5').fountain.blue, ...points.map(([x, y]) => ({ x, y }))],
}));
