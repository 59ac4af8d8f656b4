/** Number of rows and columns in the grids of the tactical map. */
export const GRID_SIZE = 30;

export function createGrid(): Float32Array {
  return new Float32Array(GRID_SIZE * GRID_SIZE);
}
