import type { Vec2 } from '#core/model/basics';
import type { MapWall } from '#core/model/map-layout';
import type { NavMapLayout } from '#core/navigation/nav-grid';
import { box } from '#core/testing/open-map';

/** An empty square map for tests of the ground: no boundary, its playable area starts 35 from the sides. */
export function flatMap(walls: MapWall[] = [], size = 4000): NavMapLayout {
  return { variant: 'aram', width: size, height: size, walls };
}

export function wallOf(polygon: Vec2[], thin = false): MapWall {
  return { id: 'wall', name: '', team: 'neutral', thin, thickness: 100, blocksVision: true, polygon };
}

/** A rectangular wall between two corners. */
export function boxWall(x0: number, y0: number, x1: number, y1: number, thin = false): MapWall {
  return wallOf(box(x0, y0, x1, y1), thin);
}
