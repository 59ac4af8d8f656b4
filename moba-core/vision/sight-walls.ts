import { polygonHolds, segmentsIntersect } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { VisionWallBounds } from '#core/model/vision-records';

const CELL = 100;
const CLEAR = 0;
const SOLID = 1;
const EDGES = 2;

/**
 * Checks whether a line of sight crosses a wall, using only the wall edges near the line. The result is the
 * same as testing every wall: true if an end is inside a wall, or an edge is crossed or touched.
 */
export class SightWalls {
  private readonly cols: number;
  private readonly rows: number;
  /** For each cell: no wall, completely inside one, or crossed by edges. */
  private readonly cover: Uint8Array;
  /** Edges of cell i: `cellEdges[firstEdge[i]]` up to `cellEdges[firstEdge[i + 1] - 1]`. */
  private readonly firstEdge: Uint32Array;
  private readonly cellEdges: Uint32Array;
  /** ax, ay, bx, by of every edge. */
  private readonly edges: Float64Array;

  constructor(
    private readonly walls: readonly VisionWallBounds[],
    width: number,
    height: number,
  ) {
    this.cols = Math.ceil(width / CELL);
    this.rows = Math.ceil(height / CELL);
    this.edges = listEdges(walls);
    // A map, because most cells have no edges.
    const perCell = new Map<number, number[]>();
    for (let edge = 0; edge < this.edges.length / 4; edge++) this.enterEdge(edge, perCell);
    const cellCount = this.cols * this.rows;
    const cellEdges: number[] = [];
    this.firstEdge = new Uint32Array(cellCount + 1);
    this.cover = new Uint8Array(cellCount);
    const centre = { x: 0, y: 0 };
    for (let cell = 0; cell < cellCount; cell++) {
      const edges = perCell.get(cell);
      if (edges) cellEdges.push(...edges);
      this.firstEdge[cell + 1] = cellEdges.length;
      centre.x = ((cell % this.cols) + 0.5) * CELL;
      centre.y = (Math.floor(cell / this.cols) + 0.5) * CELL;
      if (edges) this.cover[cell] = EDGES;
      else this.cover[cell] = this.isInsideWall(centre) ? SOLID : CLEAR;
    }
    this.cellEdges = Uint32Array.from(cellEdges);
  }

  /** Takes points, because some engines allocate for every fraction passed as an argument. */
  segmentHits(a: Readonly<Vec2>, b: Readonly<Vec2>): boolean {
    if (this.holdsPoint(a) || this.holdsPoint(b)) return true;
    const { x: ax, y: ay } = a;
    const { x: bx, y: by } = b;
    const top = this.rowOf(Math.min(ay, by));
    const bottom = this.rowOf(Math.max(ay, by));
    const flat = Math.abs(by - ay) < 1e-9;
    const slope = flat ? 0 : (bx - ax) / (by - ay);
    for (let row = top; row <= bottom; row++) {
      // The part of the line in this row; the first and last row also cover everything outside the map.
      let x0 = ax;
      let x1 = bx;
      if (!flat && top !== bottom) {
        const yFrom = row === top ? Math.min(ay, by) : row * CELL;
        const yTo = row === bottom ? Math.max(ay, by) : (row + 1) * CELL;
        x0 = ax + (yFrom - ay) * slope;
        x1 = ax + (yTo - ay) * slope;
      }
      const last = this.columnOf(Math.max(x0, x1) + 0.001);
      for (let column = this.columnOf(Math.min(x0, x1) - 0.001); column <= last; column++) {
        const cell = row * this.cols + column;
        if (this.cover[cell] === EDGES && this.crossesEdgeOf(cell, a, b)) return true;
      }
    }
    return false;
  }

  private crossesEdgeOf(cell: number, a: Readonly<Vec2>, b: Readonly<Vec2>): boolean {
    const { edges, cellEdges } = this;
    const { x: ax, y: ay } = a;
    const dx = b.x - ax;
    const dy = b.y - ay;
    const end = this.firstEdge[cell + 1]!;
    for (let i = this.firstEdge[cell]!; i < end; i++) {
      const at = cellEdges[i]! * 4;
      const cx = edges[at]!;
      const cy = edges[at + 1]!;
      const ex = edges[at + 2]! - cx;
      const ey = edges[at + 3]! - cy;
      // In most cases the ends are clearly on one side or on both, and no exact test is needed.
      const from = (cx - ax) * dy - (cy - ay) * dx;
      const edgeSides = from * (from + ex * dy - ey * dx);
      if (edgeSides > 1) continue;
      const start = (ax - cx) * ey - (ay - cy) * ex;
      const lineSides = start * (start + dx * ey - dy * ex);
      if (lineSides > 1) continue;
      if (edgeSides < -1 && lineSides < -1) return true;
      if (segmentsIntersect(ax, ay, b.x, b.y, cx, cy, edges[at + 2]!, edges[at + 3]!)) return true;
    }
    return false;
  }

  private holdsPoint(point: Readonly<Vec2>): boolean {
    const cover = this.cover[this.rowOf(point.y) * this.cols + this.columnOf(point.x)];
    return cover === SOLID || (cover === EDGES && this.isInsideWall(point));
  }

  private isInsideWall(point: Readonly<Vec2>): boolean {
    const { x, y } = point;
    for (let i = 0; i < this.walls.length; i++) {
      const wall = this.walls[i]!;
      if (x < wall.minX || x > wall.maxX || y < wall.minY || y > wall.maxY) continue;
      if (polygonHolds(wall.polygon, point)) return true;
    }
    return false;
  }

  private enterEdge(edge: number, perCell: Map<number, number[]>): void {
    const [ax = 0, ay = 0, bx = 0, by = 0] = this.edges.subarray(edge * 4, edge * 4 + 4);
    const lastColumn = this.columnOf(Math.max(ax, bx));
    const lastRow = this.rowOf(Math.max(ay, by));
    for (let row = this.rowOf(Math.min(ay, by)); row <= lastRow; row++) {
      for (let column = this.columnOf(Math.min(ax, bx)); column <= lastColumn; column++) {
        const cell = row * this.cols + column;
        const edges = perCell.get(cell);
        if (edges) edges.push(edge);
        else perCell.set(cell, [edge]);
      }
    }
  }

  private columnOf(x: number): number {
    return Math.max(0, Math.min(this.cols - 1, Math.floor(x / CELL)));
  }

  private rowOf(y: number): number {
    return Math.max(0, Math.min(this.rows - 1, Math.floor(y / CELL)));
  }
}

function listEdges(walls: readonly VisionWallBounds[]): Float64Array {
  const edges: number[] = [];
  for (const { polygon } of walls) {
    let from = polygon[polygon.length - 1]!;
    for (const to of polygon) {
      edges.push(from.x, from.y, to.x, to.y);
      from = to;
    }
  }
  return Float64Array.from(edges);
}
