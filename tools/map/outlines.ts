/*
 * Measures and compares outlines given as lists of corners, in which the last corner joins the
 * first without being repeated. Areas, distances and contact tests are built on walking or picking
 * these edges, with the wrap-around kept in forEachEdge and edgeAt. The functions leave their
 * input unchanged. Two helpers handle open data instead: pointsBetween subdivides a line, and
 * toPoints reads flat number lists.
 */
import {
  dist,
  pointBetween,
  pointInPolygon,
  pointPolygonEdgeDistSq,
  segmentsIntersect,
} from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';

/** Measurements of closed outlines, used by the generator and the checks. */

export interface Box {
  minX: number;
  maxX: number;
  minY: number;
  maxY: number;
}

export function boxOf(outline: readonly Vec2[]): Box {
  // An empty outline keeps these inverted bounds, which overlap no other box, so outlinesTouch
  // returns false before it reads a first corner.
  const box = { minX: Infinity, maxX: -Infinity, minY: Infinity, maxY: -Infinity };
  for (const { x, y } of outline) {
    box.minX = Math.min(box.minX, x);
    box.maxX = Math.max(box.maxX, x);
    box.minY = Math.min(box.minY, y);
    box.maxY = Math.max(box.maxY, y);
  }
  return box;
}

/** Positive for outlines that run counter-clockwise with y upward. */
export function signedArea(outline: readonly Vec2[]): number {
  let doubled = 0;
  forEachEdge(outline, (a, b) => {
    // For the unit square from (0, 0) via (1, 0), the terms are 0, 1, 1 and 0, which makes an area
    // of 1.
    doubled += a.x * b.y - b.x * a.y;
  });
  return doubled / 2;
}

/** Distance to the outline; negative inside it. */
export function signedDistance(point: Vec2, outline: readonly Vec2[]): number {
  const distance = Math.sqrt(pointPolygonEdgeDistSq(point.x, point.y, outline));
  return pointInPolygon(point.x, point.y, outline) ? -distance : distance;
}

/** Whether edges touch only at the corners between neighbours. */
export function isSimple(outline: readonly Vec2[]): boolean {
  const n = outline.length;
  for (let i = 0; i < n; i++) {
    // Starts two edges on, since neighbours share a corner and would count as touching. The first
    // and the last edge are neighbours too, hence the exception below.
    for (let j = i + 2; j < n; j++) {
      if (i === 0 && j === n - 1) continue;
      if (edgesTouch(edgeAt(outline, i), edgeAt(outline, j))) return false;
    }
  }
  return true;
}

export function outlinesTouch(a: readonly Vec2[], b: readonly Vec2[]): boolean {
  const [boxA, boxB] = [boxOf(a), boxOf(b)];
  if (boxA.minX > boxB.maxX || boxB.minX > boxA.maxX || boxA.minY > boxB.maxY || boxB.minY > boxA.maxY) {
    return false;
  }
  // If one outline lies wholly within the other, no edges meet, but its first corner is inside.
  // The edge comparison below handles the remaining overlaps.
  if (signedDistance(a[0]!, b) <= 0 || signedDistance(b[0]!, a) <= 0) return true;
  return a.some((_, i) => b.some((_, j) => edgesTouch(edgeAt(a, i), edgeAt(b, j))));
}

/** The largest distance between the two outlines. */
export function largestGap(a: readonly Vec2[], b: readonly Vec2[]): number {
  // Samples the closed outline at most 20 units apart and keeps the largest squared distance to
  // the other one.
  const reach = (from: readonly Vec2[], to: readonly Vec2[]) =>
    Math.max(...pointsBetween([...from, from[0]!], 20).map(({ x, y }) => pointPolygonEdgeDistSq(x, y, to)));
  // Both directions are needed: a spike on one outline can be far from the other, although every
  // point of the other has a near neighbour.
  return Math.sqrt(Math.max(reach(a, b), reach(b, a)));
}

/** The points of the line, with additional ones so that no two are farther apart than the spacing. */
export function pointsBetween(line: readonly Vec2[], spacing: number): Vec2[] {
  return line.flatMap((from, i) => {
    const to = line[i + 1];
    if (!to) return [from];
    // A length of 50 with a spacing of 20 gives 3 steps, at 0, 1/3 and 2/3. The end is left to the
    // next corner, so it is not doubled. Equal corners still give one step.
    const steps = Math.max(1, Math.ceil(dist(from.x, from.y, to.x, to.y) / spacing));
    return Array.from({ length: steps }, (_, k) => pointBetween(from, to, k / steps));
  });
}

export function toPoints(coordinates: readonly number[]): Vec2[] {
  const points: Vec2[] = [];
  // Reads x and y in pairs; a single number left at the end is ignored.
  for (let i = 0; i + 1 < coordinates.length; i += 2)
    points.push({ x: coordinates[i]!, y: coordinates[i + 1]! });
  return points;
}

function forEachEdge(outline: readonly Vec2[], visit: (from: Vec2, to: Vec2) => void): void {
  outline.forEach((from, i) => {
    visit(from, outline[(i + 1) % outline.length]!);
  });
}

type Edge = readonly [Vec2, Vec2];

function edgeAt(outline: readonly Vec2[], i: number): Edge {
  return [outline[i]!, outline[(i + 1) % outline.length]!];
}

function edgesTouch([a, b]: Edge, [c, d]: Edge): boolean {
  return segmentsIntersect(a.x, a.y, b.x, b.y, c.x, c.y, d.x, d.y);
}
