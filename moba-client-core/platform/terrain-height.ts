import { MAP_EXTENT } from '#client/platform/scene-coordinates';

/** Height of the river's surface in scene metres. */
export const RIVER_SURFACE_M = -0.32;

/** Returns the height of the ground in metres at a map point, or null if the terrain has no surface there. */
export type TerrainElevationSampler = (coreX: number, coreY: number) => number | null;

/** `size` x `size` heights in metres, row by row, starting at the map's (0, 0) corner. */
export interface HeightGrid {
  size: number;
  values: ArrayLike<number>;
}

let elevationSampler: TerrainElevationSampler | null = null;
let heightGrid: HeightGrid | null = null;
let revision = 0;

/** Changes with the ground. Heights that were stored with another number are outdated. */
export function terrainRevision(): number {
  return revision;
}

export function setTerrainElevationSampler(sampler: TerrainElevationSampler | null): void {
  elevationSampler = sampler;
  revision += 1;
}

/** An invalid grid removes the current one. */
export function setTerrainHeightGrid(grid: HeightGrid | null): void {
  heightGrid = isHeightGrid(grid) ? grid : null;
  revision += 1;
}

/**
 * Height of the ground in metres at a map point: from the terrain's surface, or else from the height grid, or
 * else 0. Always finite. Called thousands of times per frame.
 */
export function terrainElevationAtCore(coreX: number, coreY: number): number {
  if (elevationSampler !== null) {
    const height = elevationSampler(coreX, coreY);
    if (height !== null && Number.isFinite(height)) return height;
  }
  return heightGrid === null ? 0 : interpolateGrid(heightGrid, coreX, coreY);
}

function isHeightGrid(grid: HeightGrid | null): grid is HeightGrid {
  if (!grid || !(grid.size >= 2) || !grid.values) return false;
  const isList = Array.isArray(grid.values) || ArrayBuffer.isView(grid.values);
  return isList && grid.values.length === grid.size * grid.size;
}

function interpolateGrid(grid: HeightGrid, coreX: number, coreY: number): number {
  const last = grid.size - 1;
  const column = clampToGrid((coreX / MAP_EXTENT) * last, last);
  const row = clampToGrid((coreY / MAP_EXTENT) * last, last);
  const c = Math.min(last - 1, Math.floor(column));
  const r = Math.min(last - 1, Math.floor(row));
  const u = column - c;
  const v = row - r;
  const at = r * grid.size + c;
  const near = heightAt(grid, at) * (1 - u) + heightAt(grid, at + 1) * u;
  const far = heightAt(grid, at + grid.size) * (1 - u) + heightAt(grid, at + grid.size + 1) * u;
  return near * (1 - v) + far * v;
}

function clampToGrid(position: number, last: number): number {
  return position > 0 ? Math.min(last, position) : 0;
}

function heightAt(grid: HeightGrid, index: number): number {
  const height = grid.values[index];
  return height !== undefined && Number.isFinite(height) ? height : 0;
}
