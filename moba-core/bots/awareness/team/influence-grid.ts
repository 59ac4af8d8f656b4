import { MAP_EXTENT } from '#core/map/layout-geometry';

/** Number of rows and columns in the grids of the tactical map. */
export const GRID_SIZE = 30;

/**
 * Where the grid begins on an axis of this length. A smaller map lies in its middle, or one team's turrets would
 * seem to reach farther than the other's.
 */
export function gridStart(length: number): number {
  return (length - MAP_EXTENT) / 2;
}

export function createGrid(): Float32Array {
  return new Float32Array(GRID_SIZE * GRID_SIZE);
}
