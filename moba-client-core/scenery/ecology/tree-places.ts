import type { Vector3 } from 'three';
import {
  JADE_PINE_EXTRA_SPOTS,
  JADE_PINE_SPOTS,
  PEACH_TREE_EXTRA_SPOTS,
  PEACH_TREE_SPOTS,
  type TreeSpot,
} from '#client/scenery/ecology/flora-tables';
import { mirrorPoint } from '#core/map/layout-geometry';
import type { Vec2 } from '#core/model/basics';

/** One instance: its position on the map, the height of its foot in scene metres, and its rotation. */
export interface FloraPlacement extends Vec2 {
  yM: number;
  yaw: number;
  scale: number | Vector3;
  tint?: number;
}

/* Positions of the large trees on the classic map. Lower quality settings keep the first ones. */

export function placePeachTrees(): FloraPlacement[] {
  return placeTrees(PEACH_TREE_SPOTS, PEACH_TREE_EXTRA_SPOTS, {
    rootsM: 0.54,
    spot: (i) => 1.47 * i,
    twin: (i) => 1.47 * i + Math.PI,
    extra: (i) => 0.7 + 2.1 * i,
  });
}

export function placeJadePines(): FloraPlacement[] {
  const leaning = (i: number) => (((37 * i) % 9) - 4) * 0.11;
  return placeTrees(JADE_PINE_SPOTS, JADE_PINE_EXTRA_SPOTS, {
    rootsM: 0.34,
    spot: leaning,
    twin: (i) => leaning(i) + Math.PI,
    extra: (i) => leaning(i + 12) + (i % 2 === 1 ? Math.PI : 0),
  });
}

interface TreeStance {
  /** How far the roots reach into the ground. */
  rootsM: number;
  spot(i: number): number;
  twin(i: number): number;
  extra(i: number): number;
}

function placeTrees(
  paired: readonly TreeSpot[],
  extra: readonly TreeSpot[],
  { rootsM, ...yaw }: TreeStance,
): FloraPlacement[] {
  return [
    ...paired.flatMap(({ x, y, elevM, redElevM = elevM, scale }, i) => [
      { x, y, yM: elevM - rootsM, yaw: yaw.spot(i), scale },
      { ...mirrorPoint({ x, y }), yM: redElevM - rootsM, yaw: yaw.twin(i), scale },
    ]),
    ...extra.map(({ x, y, elevM, scale }, i) => ({ x, y, yM: elevM - rootsM, yaw: yaw.extra(i), scale })),
  ];
}
