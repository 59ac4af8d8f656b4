/** Cells in a row and rows in a grid of the tactical map. */
export const GRID_SIZE = 30;

export function createGrid(): Float32Array {
  return new Float32Array(GRID_SIZE * GRID_SIZE);
}
