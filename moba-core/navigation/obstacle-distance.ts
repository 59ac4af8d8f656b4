import { dist, pointInPolygon } from '#core/kernel/geometry';
import type { Team, Vec2 } from '#core/model/basics';
import { EDGE_STRIDE, edgeDistanceSq } from '#core/navigation/edge-distances';
import {
  NAV_CELL_OUTSIDE,
  NAV_HERO_CLEARANCE,
  NAV_HERO_STRUCTURE_PAD,
  NAV_SMALL_CLEARANCE,
  NAV_SMALL_STRUCTURE_PAD,
  NAV_STRUCTURE_SURROUNDINGS,
  NAV_WALL_BUCKET_SIZE,
} from '#core/navigation/nav-constants';
import type { NavGrid } from '#core/navigation/nav-grid';
import { ringBlocksTeam, type StructureObstacle } from '#core/navigation/obstacles';

/** The nearest obstacle surface, seen from a point. */
export interface ObstacleSdfSample {
  /**
   * Distance, negative inside. Structures are enlarged so that `sdf >= clearance` means walkable for them
   * as well.
   */
  sdf: number;
  /** Unit vector pointing away from the obstacle. */
  nx: number;
  ny: number;
  /** Whether the nearest surface is a structure; followed by its centre and enlarged radius. */
  isCircularStructure: boolean;
  structCx: number;
  structCy: number;
  structEffR: number;
}

export function newObstacleSample(): ObstacleSdfSample {
  return { sdf: 0, nx: 0, ny: 0, isCircularStructure: false, structCx: 0, structCy: 0, structEffR: 0 };
}

/** Obstacles farther away than this are ignored. */
const SAMPLE_REACH = 180;
/**
 * Closer to the boundary than this, the point may be on the other side of it than the centre of its cell.
 */
const EXACT_SIDE_REACH_SQ = 40 * 40;
const BUCKET_REACH_SQ = 260 * 260;
/** Below this distance to an edge, its normal is used, because the direction to it is undefined. */
const ON_EDGE = 1e-6;

/**
 * Writes to `out` the nearest surface of the playable edge, walls, structures (if requested) and rings that
 * block the team. The first one wins in a tie. Performance-critical; allocates nothing.
 */
export function sampleStaticObstacleSdfInto(
  grid: NavGrid,
  x: number,
  y: number,
  out: ObstacleSdfSample,
  includeStructures: boolean,
  small: boolean,
  team: Team,
): void {
  out.sdf = Number.POSITIVE_INFINITY;
  out.nx = 0;
  out.ny = 0;
  out.isCircularStructure = false;
  out.structCx = 0;
  out.structCy = 0;
  out.structEffR = 0;
  const inset = grid.outerWallInset;
  keepNearer(out, x - inset, 1, 0);
  keepNearer(out, grid.width - inset - x, -1, 0);
  keepNearer(out, y - inset, 0, 1);
  keepNearer(out, grid.height - inset - y, 0, -1);
  const bucket = bucketOf(grid, x, y);
  if (grid.outerEdgeBuckets) sampleBoundary(grid, grid.outerEdgeBuckets[bucket]!, x, y, out);
  sampleWalls(grid, grid.wallBuckets[bucket]!, x, y, out);
  if (includeStructures) sampleStructures(grid, x, y, out, small);
  if (team !== 'neutral') sampleRings(grid, x, y, out, team);
}

/** The 500-unit square that contains the point; points outside the map use the nearest one. */
export function bucketOf(grid: NavGrid, x: number, y: number): number {
  const col = Math.floor(x / NAV_WALL_BUCKET_SIZE);
  const row = Math.floor(y / NAV_WALL_BUCKET_SIZE);
  const safeCol = col > 0 ? Math.min(col, grid.wallBucketCols - 1) : 0;
  const safeRow = row > 0 ? Math.min(row, grid.wallBucketRows - 1) : 0;
  return safeRow * grid.wallBucketCols + safeCol;
}

/** Structures whose edge may be within `NAV_STRUCTURE_SURROUNDINGS` of the point, in the grid's order. */
export function structuresAround(grid: NavGrid, point: Readonly<Vec2>): readonly StructureObstacle[] {
  const bucket = bucketOf(grid, point.x, point.y);
  return grid.structureBuckets[bucket] ?? listStructures(grid, bucket);
}

function listStructures(grid: NavGrid, bucket: number): StructureObstacle[] {
  const x = ((bucket % grid.wallBucketCols) + 0.5) * NAV_WALL_BUCKET_SIZE;
  const y = (Math.floor(bucket / grid.wallBucketCols) + 0.5) * NAV_WALL_BUCKET_SIZE;
  const reach = NAV_STRUCTURE_SURROUNDINGS + NAV_WALL_BUCKET_SIZE * Math.SQRT1_2;
  const list = grid.structureList.filter(({ cx, cy, radius }) => dist(x, y, cx, cy) - radius <= reach);
  grid.structureBuckets[bucket] = list;
  return list;
}

function keepNearer(out: ObstacleSdfSample, sdf: number, nx: number, ny: number): void {
  if (!(sdf < out.sdf)) return;
  out.sdf = sdf;
  out.nx = nx;
  out.ny = ny;
}

function sampleBoundary(
  grid: NavGrid,
  listed: Uint16Array,
  x: number,
  y: number,
  out: ObstacleSdfSample,
): void {
  const cell = grid.worldToGridY(y) * grid.cols + grid.worldToGridX(x);
  const isCellOutside = (grid.staticGrid[cell]! & NAV_CELL_OUTSIDE) !== 0;
  if (listed.length === 0 && !isCellOutside) return;

  const edges = grid.wallEdges;
  let nearest = 0;
  let nearestSq = Number.POSITIVE_INFINITY;
  for (let i = 0; i < listed.length; i++) {
    const edge = grid.outerEdgeOffset + listed[i]! * EDGE_STRIDE;
    const distanceSq = edgeDistanceSq(edges, edge, x, y);
    if (distanceSq < nearestSq) {
      nearestSq = distanceSq;
      nearest = edge;
    }
  }
  const inside = nearestSq > EXACT_SIDE_REACH_SQ ? !isCellOutside : grid.pointInOuterBoundary(x, y);
  if (!inside && nearestSq > BUCKET_REACH_SQ) {
    nearestSq = Number.POSITIVE_INFINITY;
    for (let edge = grid.outerEdgeOffset; edge < edges.length; edge += EDGE_STRIDE) {
      const distanceSq = edgeDistanceSq(edges, edge, x, y);
      if (distanceSq < nearestSq) {
        nearestSq = distanceSq;
        nearest = edge;
      }
    }
  }
  const distance = Math.sqrt(nearestSq);
  const sdf = inside ? distance : -distance;
  if (!(sdf < out.sdf)) return;
  out.sdf = sdf;
  if (distance > ON_EDGE) {
    pointAlongEdgeOffset(grid, nearest, x, y, inside ? distance : -distance, out);
  } else {
    const dx = edges[nearest + 2]!;
    const dy = edges[nearest + 3]!;
    const length = Math.sqrt(edges[nearest + 4]!) || 1;
    out.nx = -dy / length;
    out.ny = dx / length;
  }
}

function sampleWalls(grid: NavGrid, listed: Uint16Array, x: number, y: number, out: ObstacleSdfSample): void {
  const { wallAabbs, wallEdges } = grid;
  for (let i = 0; i < listed.length; i++) {
    const wall = listed[i]!;
    const boxX = outsideBy(x, wallAabbs[wall * 4]!, wallAabbs[wall * 4 + 2]!);
    const boxY = outsideBy(y, wallAabbs[wall * 4 + 1]!, wallAabbs[wall * 4 + 3]!);
    if (boxX > SAMPLE_REACH || boxY > SAMPLE_REACH) continue;
    const boxSq = boxX * boxX + boxY * boxY;
    if (boxSq > 0 && out.sdf > 0 && boxSq >= out.sdf * out.sdf) continue;

    const first = grid.wallEdgeOffset[wall]!;
    const end = first + grid.wallEdgeCount[wall]! * EDGE_STRIDE;
    if (first === end) continue;
    let nearest = first;
    let nearestSq = Number.POSITIVE_INFINITY;
    for (let edge = first; edge < end; edge += EDGE_STRIDE) {
      const distanceSq = edgeDistanceSq(wallEdges, edge, x, y);
      if (distanceSq < nearestSq) {
        nearestSq = distanceSq;
        nearest = edge;
      }
    }
    const inside = boxSq === 0 && pointInPolygon(x, y, grid.walls[wall]!.polygon);
    const distance = Math.sqrt(nearestSq);
    const sdf = inside ? -distance : distance;
    if (!(sdf < out.sdf)) continue;
    out.sdf = sdf;
    if (distance > ON_EDGE) pointAlongEdgeOffset(grid, nearest, x, y, sdf, out);
  }
}

/** How far a coordinate lies outside the range. */
function outsideBy(value: number, min: number, max: number): number {
  return value < min ? min - value : value > max ? value - max : 0;
}

/** Sets the direction from the nearest point of the edge to the point, reversed for a negative distance. */
function pointAlongEdgeOffset(
  grid: NavGrid,
  edge: number,
  x: number,
  y: number,
  signedDistance: number,
  out: ObstacleSdfSample,
): void {
  const edges = grid.wallEdges;
  const dx = edges[edge + 2]!;
  const dy = edges[edge + 3]!;
  const fromX = x - edges[edge]!;
  const fromY = y - edges[edge + 1]!;
  const lengthSq = edges[edge + 4]!;
  const t = lengthSq > 1e-12 ? Math.max(0, Math.min(1, (fromX * dx + fromY * dy) / lengthSq)) : 0;
  out.nx = (fromX - t * dx) / signedDistance;
  out.ny = (fromY - t * dy) / signedDistance;
}

function sampleStructures(grid: NavGrid, x: number, y: number, out: ObstacleSdfSample, small: boolean): void {
  const pad = small ? NAV_SMALL_STRUCTURE_PAD : NAV_HERO_STRUCTURE_PAD;
  const clearance = small ? NAV_SMALL_CLEARANCE : NAV_HERO_CLEARANCE;
  const structures = grid.structureList;
  for (let i = 0; i < structures.length; i++) {
    const { cx, cy, radius } = structures[i]!;
    const dx = x - cx;
    const dy = y - cy;
    const surface = radius + pad - clearance;
    const reach = surface + SAMPLE_REACH;
    if (Math.abs(dx) > reach || Math.abs(dy) > reach) continue;
    const distance = Math.sqrt(dx * dx + dy * dy);
    if (distance > reach || !(distance - surface < out.sdf)) continue;
    keepNearer(out, distance - surface, distance > 0 ? dx / distance : 1, distance > 0 ? dy / distance : 0);
    out.isCircularStructure = true;
    out.structCx = cx;
    out.structCy = cy;
    out.structEffR = radius + pad;
  }
}

function sampleRings(grid: NavGrid, x: number, y: number, out: ObstacleSdfSample, team: Team): void {
  const rings = grid.ringList;
  for (let i = 0; i < rings.length; i++) {
    const ring = rings[i]!;
    if (!ringBlocksTeam(ring, team)) continue;
    const dx = x - ring.cx;
    const dy = y - ring.cy;
    const distance = Math.sqrt(dx * dx + dy * dy);
    const inHole = distance < (ring.innerR + ring.outerR) / 2;
    const sdf = inHole ? ring.innerR - distance : distance - ring.outerR;
    if (!(sdf < out.sdf)) continue;
    const side = inHole ? -1 : 1;
    if (distance > 0) keepNearer(out, sdf, (side * dx) / distance, (side * dy) / distance);
    else keepNearer(out, sdf, 1, 0);
    out.isCircularStructure = false;
  }
}
