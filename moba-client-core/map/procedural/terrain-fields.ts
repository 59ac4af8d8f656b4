import { invertMask, rasterizeOutside, rasterizePolygons } from '#client/map/polygon-raster';
import { MAP_EXTENT } from '#client/platform/scene-coordinates';
import { closestPointOnSegment, dist, type Polygon } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

const CELL = 30;
/** Distances are only measured up to this many cells. */
const FAR_CELLS = 200;
const LONGEST_TRAIL = 3400;

/**
 * Distances over the whole map that decide how the ground looks, in cells of 0.3 m. The values are in map
 * units.
 */
export interface TerrainFields {
  cols: number;
  rows: number;
  /** From open ground to the nearest wall; 0 inside walls. */
  toWall: Float32Array;
  /** From inside a wall to the nearest open ground; 0 on open ground. */
  toOpen: Float32Array;
  /** From open ground to the edge of the playable area; 0 outside. */
  toEdge: Float32Array;
  /** To the nearest bush; 0 inside bushes. */
  toBush: Float32Array;
  /** To the nearest footpath between camps, gates and river crossings. */
  toTrail: Float32Array;
  /** To the centre line of the nearest lane. */
  toLane: Float32Array;
}

export function measureTerrain(layout: MapLayout): TerrainFields {
  const cols = Math.ceil(layout.width / CELL);
  const rows = Math.ceil(layout.height / CELL);
  const grid = { cols, rows, cellWidth: CELL, cellHeight: CELL };
  const fill = (shapes: readonly { polygon: Polygon }[]) =>
    rasterizePolygons(
      shapes.map(({ polygon }) => polygon),
      grid,
    );
  const walls = fill(layout.walls);
  const outside = rasterizeOutside(layout.outerBoundary, grid);
  const obstacles: Obstacles = {
    cols,
    rows,
    toWall: distanceField(walls, cols, rows),
    toEdge: distanceField(outside, cols, rows),
  };
  const { lanes } = layout;
  return {
    ...obstacles,
    toOpen: distanceField(invertMask(walls), cols, rows),
    toBush: distanceField(fill(layout.bushes), cols, rows),
    toTrail: distanceField(drawLines(findTrails(layout, obstacles), cols, rows), cols, rows),
    toLane: distanceField(drawLines([lanes.top, lanes.mid, lanes.bot], cols, rows), cols, rows),
  };
}

type Obstacles = Pick<TerrainFields, 'cols' | 'rows' | 'toWall' | 'toEdge'>;

/** The value of a field at a map point. Points outside the map use the value at its border. */
export function fieldAt(
  fields: Pick<TerrainFields, 'cols' | 'rows'>,
  field: Float32Array,
  x: number,
  y: number,
): number {
  const column = Math.min(fields.cols - 1, Math.max(0, Math.floor(x / CELL)));
  const row = Math.min(fields.rows - 1, Math.max(0, Math.floor(y / CELL)));
  return field[row * fields.cols + column] ?? 0;
}

/** Size of the lanes, the river and the bases relative to the classic map. */
export function mapScale(layout: MapLayout): number {
  return Math.min(1, layout.size / MAP_EXTENT);
}

/** Infinite for a line with fewer than two points. */
export function distanceToPolyline(x: number, y: number, line: readonly Vec2[]): number {
  let nearest = Number.POSITIVE_INFINITY;
  for (let k = 1; k < line.length; k += 1) {
    const a = line[k - 1]!;
    const b = line[k]!;
    const point = closestPointOnSegment(x, y, a.x, a.y, b.x, b.y, SCRATCH);
    nearest = Math.min(nearest, dist(x, y, point.x, point.y));
  }
  return nearest;
}

const SCRATCH: Vec2 = { x: 0, y: 0 };

/** Marks all cells that the lines pass through. */
function drawLines(lines: readonly (readonly Vec2[])[], cols: number, rows: number): Uint8Array {
  const mask = new Uint8Array(cols * rows);
  for (const line of lines) {
    for (let k = 1; k < line.length; k += 1) {
      const a = line[k - 1]!;
      const b = line[k]!;
      const steps = Math.ceil((dist(a.x, a.y, b.x, b.y) / CELL) * 1.5);
      for (let step = 0; step <= steps; step += 1) {
        const column = Math.floor((a.x + ((b.x - a.x) * step) / steps) / CELL);
        const row = Math.floor((a.y + ((b.y - a.y) * step) / steps) / CELL);
        if (column >= 0 && column < cols && row >= 0 && row < rows) mask[row * cols + column] = 1;
      }
    }
  }
  return mask;
}

/** Distance from every cell to the nearest marked one, computed approximately in two passes. */
function distanceField(mask: Uint8Array, cols: number, rows: number): Float32Array {
  // A border of cells with maximum distance, so that every cell has all its neighbours.
  const wide = cols + 2;
  const field = new Float32Array(wide * (rows + 2)).fill(FAR_CELLS);
  for (let row = 0; row < rows; row += 1) {
    const from = row * cols;
    const to = (row + 1) * wide + 1;
    for (let column = 0; column < cols; column += 1) if (mask[from + column] === 1) field[to + column] = 0;
  }
  for (let row = 1; row <= rows; row += 1) {
    const first = row * wide + 1;
    for (let at = first; at < first + cols; at += 1) relax(field, at, -1, -wide);
  }
  for (let row = rows; row >= 1; row -= 1) {
    const first = row * wide + 1;
    for (let at = first + cols - 1; at >= first; at -= 1) relax(field, at, 1, wide);
  }
  const distances = new Float32Array(cols * rows);
  for (let row = 0; row < rows; row += 1) {
    const from = (row + 1) * wide + 1;
    for (let column = 0; column < cols; column += 1) {
      distances[row * cols + column] = field[from + column]! * CELL;
    }
  }
  return distances;
}

/**
 * Updates a cell from its neighbour `side` in the same row and from three cells of the row at offset `line`.
 */
function relax(field: Float32Array, at: number, side: number, line: number): void {
  const straight = Math.min(field[at + side]!, field[at + line]!) + 1;
  const diagonal = Math.min(field[at + line - 1]!, field[at + line + 1]!) + Math.SQRT2;
  field[at] = Math.min(field[at]!, straight, diagonal);
}

/** Connects each jungle site with its nearest neighbours, unless a wall is in between. */
function findTrails(layout: MapLayout, fields: Obstacles): Vec2[][] {
  const stops = [...layout.camps, ...layout.gates, ...layout.crabs].map(({ pos }) => pos);
  for (const { mouthTarget } of layout.pits) stops.push(mouthTarget);
  const trails: Vec2[][] = [];
  for (const [index, stop] of stops.entries()) {
    const near = stops
      .map((other, at) => ({ other, at, length: dist(stop.x, stop.y, other.x, other.y) }))
      .filter(({ at, length }) => at !== index && length < LONGEST_TRAIL)
      .sort((a, b) => a.length - b.length);
    let joined = 0;
    for (const { other, at } of near) {
      if (joined >= 3) break;
      const trail = layTrail(stop, other, fields);
      if (!trail) continue;
      joined += 1;
      if (at > index || !trails.some((known) => known[0] === other && known.at(-1) === stop))
        trails.push(trail);
    }
  }
  return trails;
}

/** A path with a slight curve, or null if it would pass through a wall. */
function layTrail(from: Vec2, to: Vec2, fields: Obstacles): Vec2[] | null {
  const length = dist(from.x, from.y, to.x, to.y);
  const steps = Math.max(4, Math.ceil(length / 180));
  for (const swing of [0.12, -0.12, 0.26, -0.26, 0]) {
    const trail: Vec2[] = [from];
    for (let k = 1; k < steps; k += 1) {
      const t = k / steps;
      const side = Math.sin(t * Math.PI) * swing;
      const x = from.x + (to.x - from.x) * t - (to.y - from.y) * side;
      const y = from.y + (to.y - from.y) * t + (to.x - from.x) * side;
      if (fieldAt(fields, fields.toWall, x, y) < 110 || fieldAt(fields, fields.toEdge, x, y) < 110) break;
      trail.push({ x, y });
    }
    if (trail.length === steps) return [...trail, to];
  }
  return null;
}
