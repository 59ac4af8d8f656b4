import { buildAramMap } from '#core/map/aram-map';
import { buildClassicMap } from '#core/map/classic-map';
import { buildClassic1v1Map, buildClassic3v3Map } from '#core/map/mode-maps';
import type { LaneId } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

/** Creates the layout of the named map; unknown names give the classic one. */
export function buildMapLayout(variant = 'classic_5v5'): MapLayout {
  switch (variant) {
    case 'classic_1v1':
      return buildClassic1v1Map();
    case 'classic_3v3':
      return buildClassic3v3Map();
    case 'aram':
      return buildAramMap();
    default:
      return buildClassicMap('classic_5v5');
  }
}

const LANE_ORDER: readonly LaneId[] = ['top', 'mid', 'bot'];

/** The lanes of a map. */
export function lanesOf({ lanes }: MapLayout): LaneId[] {
  return LANE_ORDER.filter((lane) => lanes[lane].length >= 2);
}
