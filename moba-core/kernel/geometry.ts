import { cos, sin } from '#core/kernel/deterministic-math';
import type { Vec2 } from '#core/model/basics';

/**
 * 2D geometry of the simulation, in map units. Directions must be unit vectors; they are not normalised
 * here. A polygon is a list of corners in either winding, closed implicitly. Its edges run from each
 * corner's predecessor to the corner, so the closing edge comes first.
 */

type Point = Readonly<Vec2>;
export type Polygon = readonly Point[];

/** A full circle, in radians. */
export const TURN = 2 * Math.PI;

/** Cross products and lengths below this count as parallel or zero. */
const PARALLEL = 1e-9;
/** Squared length below which a segment counts as its start point. */
const DEGENERATE_SQ = 1e-12;
/** Squared distance within which a point counts as the tip of a cone, where no angle exists. */
const AT_APEX_SQ = 1e-6;

export function distSq(x1: number, y1: number, x2: number, y2: number): number {
  const dx = x2 - x1;
  const dy = y2 - y1;
  return dx * dx + dy * dy;
}

export function dist(x1: number, y1: number, x2: number, y2: number): number {
  return Math.sqrt(distSq(x1, y1, x2, y2));
}

export function distanceBetween(a: Point, b: Point): number {
  return dist(a.x, a.y, b.x, b.y);
}

/** A new unit vector along (x, y); (1, 0) for a vector of length zero. */
export function normalize(x: number, y: number): Vec2 {
  const length = Math.sqrt(x * x + y * y);
  return length > PARALLEL ? { x: x / length, y: y / length } : { x: 1, y: 0 };
}

/**
 * The point at a distance from the first one in the direction of the second; a negative distance leads
 * away.
 */
export function pointTowards(from: Readonly<Vec2>, to: Readonly<Vec2>, distance: number): Vec2 {
  const direction = normalize(to.x - from.x, to.y - from.y);
  return { x: from.x + direction.x * distance, y: from.y + direction.y * distance };
}

/** The point at a share of the way from the first one to the second. */
export function pointBetween(from: Readonly<Vec2>, to: Readonly<Vec2>, share: number): Vec2 {
  return { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share };
}

/** A new vector, turned counter-clockwise by the angle. */
export function rotated({ x, y }: Readonly<Vec2>, angle: number): Vec2 {
  return { x: x * cos(angle) - y * sin(angle), y: x * sin(angle) + y * cos(angle) };
}

export function isWithin(a: Readonly<Vec2>, b: Readonly<Vec2>, radius: number): boolean {
  return distSq(a.x, a.y, b.x, b.y) <= radius * radius;
}

/**
 * Written out because a spread would create objects of another internal layout, which slows down all code
 * that reads points.
 */
export function copyPoint(point: Readonly<Vec2>): Vec2;
export function copyPoint(point: Readonly<Vec2> | undefined): Vec2 | undefined;
export function copyPoint(point: Readonly<Vec2> | undefined): Vec2 | undefined {
  return point && { x: point.x, y: point.y };
}

export function clamp01(value: number): number {
  return clamp(value, 0, 1);
}

/** Clamps a share to [0, 1] and eases it in and out. */
export function smoothShare(share: number): number {
  const t = clamp01(share);
  return t * t * (3 - 2 * t);
}

/** Linear interpolation between two numbers. */
export function lerp(from: number, to: number, share: number): number {
  return from + (to - from) * share;
}

export function clamp(value: number, lo: number, hi: number): number {
  if (value < lo) return lo;
  return value > hi ? hi : value;
}

/** The point of segment AB nearest to P; written to `out` if given, otherwise a new point. */
export function closestPointOnSegment(
  px: number,
  py: number,
  ax: number,
  ay: number,
  bx: number,
  by: number,
  out: Vec2 = { x: 0, y: 0 },
): Vec2 {
  const t = nearestSegmentT(px, py, ax, ay, bx, by);
  out.x = ax + t * (bx - ax);
  out.y = ay + t * (by - ay);
  return out;
}

export function pointSegmentDistSq(
  px: number,
  py: number,
  ax: number,
  ay: number,
  bx: number,
  by: number,
): number {
  const t = nearestSegmentT(px, py, ax, ay, bx, by);
  return distSq(px, py, ax + t * (bx - ax), ay + t * (by - ay));
}

function nearestSegmentT(px: number, py: number, ax: number, ay: number, bx: number, by: number): number {
  const rx = bx - ax;
  const ry = by - ay;
  const lengthSq = rx * rx + ry * ry;
  if (lengthSq <= DEGENERATE_SQ) return 0;
  return clamp(((px - ax) * rx + (py - ay) * ry) / lengthSq, 0, 1);
}

/** Whether segments AB and CD share a point; touching ends and collinear overlap count. */
export function segmentsIntersect(
  ax: number,
  ay: number,
  bx: number,
  by: number,
  cx: number,
  cy: number,
  dx: number,
  dy: number,
): boolean {
  return segmentsMeet({ x: ax, y: ay }, { x: bx, y: by }, { x: cx, y: cy }, { x: dx, y: dy });
}

function segmentsMeet(a: Point, b: Point, c: Point, d: Point): boolean {
  const { x: ax, y: ay } = a;
  const { x: cx, y: cy } = c;
  const { x: dx, y: dy } = d;
  const rx = b.x - ax;
  const ry = b.y - ay;
  const sx = dx - cx;
  const sy = dy - cy;
  const qx = cx - ax;
  const qy = cy - ay;
  const denominator = rx * sy - ry * sx;
  const qCrossR = qx * ry - qy * rx;
  if (Math.abs(denominator) <= PARALLEL) {
    if (Math.abs(qCrossR) > PARALLEL) return false;
    const lengthSq = rx * rx + ry * ry;
    if (lengthSq <= PARALLEL) return pointSegmentDistSq(ax, ay, cx, cy, dx, dy) <= PARALLEL;
    const t0 = (qx * rx + qy * ry) / lengthSq;
    const t1 = t0 + (sx * rx + sy * ry) / lengthSq;
    return Math.max(t0, t1) >= 0 && Math.min(t0, t1) <= 1;
  }
  const t = (qx * sy - qy * sx) / denominator;
  const u = qCrossR / denominator;
  return t >= 0 && t <= 1 && u >= 0 && u <= 1;
}

/**
 * Distance from O along the ray to the segment AB, in lengths of the direction vector, or -1 for a miss.
 */
export function raySegmentHitT(
  ox: number,
  oy: number,
  dirX: number,
  dirY: number,
  ax: number,
  ay: number,
  bx: number,
  by: number,
): number {
  const sx = bx - ax;
  const sy = by - ay;
  const denominator = dirX * sy - dirY * sx;
  if (Math.abs(denominator) <= PARALLEL) return -1;
  const qx = ax - ox;
  const qy = ay - oy;
  const t = (qx * sy - qy * sx) / denominator;
  const u = (qx * dirY - qy * dirX) / denominator;
  return t >= 0 && u >= 0 && u <= 1 ? t : -1;
}

/** Even-odd test; always false with fewer than three corners. */
export function pointInPolygon(px: number, py: number, polygon: Polygon): boolean {
  asked.x = px;
  asked.y = py;
  return polygonHolds(polygon, asked);
}

const asked: Vec2 = { x: 0, y: 0 };

/**
 * Takes a point instead of two numbers, because some engines allocate for every fraction passed to a
 * function that is not inlined.
 */
export function polygonHolds(polygon: Polygon, { x: px, y: py }: Readonly<Vec2>): boolean {
  const n = polygon.length;
  if (n < 3) return false;
  let inside = false;
  let from = polygon[n - 1]!;
  for (let i = 0; i < n; i++) {
    const to = polygon[i]!;
    if (to.y > py !== from.y > py && px < ((from.x - to.x) * (py - to.y)) / (from.y - to.y) + to.x) {
      inside = !inside;
    }
    from = to;
  }
  return inside;
}

export function pointPolygonEdgeDistSq(px: number, py: number, polygon: Polygon): number {
  let nearest = Number.POSITIVE_INFINITY;
  let from = polygon[polygon.length - 1]!;
  for (let i = 0; i < polygon.length; i++) {
    const to = polygon[i]!;
    const d = pointSegmentDistSq(px, py, from.x, from.y, to.x, to.y);
    if (d < nearest) nearest = d;
    from = to;
  }
  return nearest;
}

/**
 * All ray parameters in [0, maxT] at which the ray meets an edge, ascending; a corner counts for both of
 * its edges.
 */
export function rayPolygonHits(
  ox: number,
  oy: number,
  dirX: number,
  dirY: number,
  maxT: number,
  polygon: Polygon,
  out: number[] = [],
): number[] {
  out.length = 0;
  let from = polygon[polygon.length - 1]!;
  for (let i = 0; i < polygon.length; i++) {
    const to = polygon[i]!;
    const t = raySegmentHitT(ox, oy, dirX, dirY, from.x, from.y, to.x, to.y);
    if (t >= 0 && t <= maxT) out.push(t);
    from = to;
  }
  return out.sort(ascending);
}

const ascending = (a: number, b: number): number => a - b;

export function segmentIntersectsPolygon(
  ax: number,
  ay: number,
  bx: number,
  by: number,
  polygon: Polygon,
): boolean {
  return segmentMeetsPolygon({ x: ax, y: ay }, { x: bx, y: by }, polygon);
}

export function segmentMeetsPolygon(a: Point, b: Point, polygon: Polygon): boolean {
  if (polygonHolds(polygon, a) || polygonHolds(polygon, b)) return true;
  let from = polygon[polygon.length - 1]!;
  for (let i = 0; i < polygon.length; i++) {
    const to = polygon[i]!;
    if (segmentsMeet(a, b, from, to)) return true;
    from = to;
  }
  return false;
}

export function pointInCapsule(
  px: number,
  py: number,
  radius: number,
  ax: number,
  ay: number,
  bx: number,
  by: number,
): boolean {
  return pointSegmentDistSq(px, py, ax, ay, bx, by) <= radius * radius;
}

/** Cone test. `pad`, usually the target's radius, extends the range but not the angle. */
export function pointInCone(
  px: number,
  py: number,
  apexX: number,
  apexY: number,
  dirX: number,
  dirY: number,
  range: number,
  cosHalfAngle: number,
  pad = 0,
): boolean {
  const ox = px - apexX;
  const oy = py - apexY;
  const d2 = ox * ox + oy * oy;
  const reach = range + pad;
  if (d2 > reach * reach) return false;
  if (d2 <= AT_APEX_SQ) return true;
  return (ox * dirX + oy * dirY) / Math.sqrt(d2) >= cosHalfAngle;
}

/** The rectangle starts at the origin and runs `length` along the direction, `halfWidth` to each side. */
export function pointInOrientedRect(
  px: number,
  py: number,
  originX: number,
  originY: number,
  dirX: number,
  dirY: number,
  length: number,
  halfWidth: number,
  pad = 0,
): boolean {
  const ox = px - originX;
  const oy = py - originY;
  const along = ox * dirX + oy * dirY;
  if (along < -pad || along > length + pad) return false;
  return Math.abs(dirX * oy - dirY * ox) <= halfWidth + pad;
}
