import { atan2, cos, sin } from '#core/kernel/deterministic-math';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

/** Side of the classic map in map units. */
export const MAP_EXTENT = 14870;

/** The other maps are smaller, or have one lane. */
export function isFullClassicMap({ variant }: Pick<MapLayout, 'variant'>): boolean {
  return variant === 'classic_5v5' || variant === 'classic_1v1';
}

/**
 * Rounds to the nearest integer, halves up. Every derived coordinate uses this, so that clients and servers
 * build identical maps.
 */
export function roundHalfUp(value: number): number {
  return Math.floor(value + 0.5);
}

/** Reflection through the map's centre. */
export function mirrorPoint(point: Vec2, size = MAP_EXTENT): Vec2 {
  return { x: size - point.x, y: size - point.y };
}

/** Reflection across the river's diagonal. */
export function mirrorPointDiagonal(point: Vec2, size = MAP_EXTENT): Vec2 {
  return { x: size - point.y, y: size - point.x };
}

export function mirrorPolygon(polygon: readonly Vec2[], size = MAP_EXTENT): Vec2[] {
  return polygon.map((point) => mirrorPoint(point, size));
}

/** The same angle in (-PI, PI]. */
export function wrapFacingAngle(angle: number): number {
  let wrapped = angle;
  while (wrapped > Math.PI) wrapped -= 2 * Math.PI;
  while (wrapped <= -Math.PI) wrapped += 2 * Math.PI;
  return wrapped;
}

/** The id of the matching site on the other side lane: replaces only the first lane suffix. */
export function swapTopBotId(id: string): string {
  return id.includes('_top') ? id.replace('_top', '_bot') : id.replace('_bot', '_top');
}

export function circlePolygon(cx: number, cy: number, radius: number, segments = 12): Vec2[] {
  const polygon: Vec2[] = [];
  for (let k = 0; k < segments; k++) {
    polygon.push(pointOnCircle({ x: cx, y: cy }, radius, (2 * Math.PI * k) / segments));
  }
  return polygon;
}

export function polygonFromCenterlineUniform(
  centerline: readonly Vec2[],
  width: number,
  capSegments = 0,
): Vec2[] {
  return polygonFromCenterline(
    centerline,
    centerline.map(() => width),
    capSegments,
  );
}

const DEFAULT_BAND_WIDTH = 220;
/** Sharp corners are cut off at this length; otherwise they would form spikes. */
const MAX_MITRE = 1.35;
const MIN_MITRE_COSINE = 0.45;

/**
 * Outline of a band along a centre line: left side, round cap at the end, right side back to the start, and
 * a cap there. With fewer than 2 cap segments the ends are square.
 */
export function polygonFromCenterline(
  centerline: readonly Vec2[],
  widths: readonly number[],
  capSegments = 4,
): Vec2[] {
  const first = centerline[0];
  const last = centerline.at(-1);
  if (!first || !last || centerline.length < 2) return [];

  const left: Vec2[] = [];
  const right: Vec2[] = [];
  let startNormal: Vec2 = { x: 0, y: 0 };
  let endNormal: Vec2 = startNormal;
  centerline.forEach((point, i) => {
    const before = centerline[i - 1];
    const after = centerline[i + 1];
    const incoming = before && leftNormal(before, point);
    const outgoing = after && leftNormal(point, after);
    const joint = jointOffset(incoming, outgoing);
    if (!incoming) startNormal = joint;
    if (!outgoing) endNormal = joint;
    const half = halfWidthAt(widths, i);
    left.push(roundedPoint(point.x + joint.x * half, point.y + joint.y * half));
    right.push(roundedPoint(point.x - joint.x * half, point.y - joint.y * half));
  });

  const endCap = capPoints(last, halfWidthAt(widths, centerline.length - 1), {
    fromAngle: atan2(endNormal.y, endNormal.x),
    segments: capSegments,
  });
  const startCap = capPoints(first, halfWidthAt(widths, 0), {
    fromAngle: atan2(-startNormal.y, -startNormal.x),
    segments: capSegments,
  });
  return [...left, ...endCap, ...right.reverse(), ...startCap];
}

/** Offset of a band's edge at a joint between two segments, per unit of half width. */
function jointOffset(incoming: Vec2 | undefined, outgoing: Vec2 | undefined): Vec2 {
  if (!incoming || !outgoing) return incoming ?? outgoing ?? { x: 0, y: 0 };
  const x = incoming.x + outgoing.x;
  const y = incoming.y + outgoing.y;
  const length = Math.sqrt(x * x + y * y);
  if (length <= 0.0001) return incoming;
  const cosine = (x * incoming.x + y * incoming.y) / length;
  const mitre = cosine > MIN_MITRE_COSINE ? Math.min(MAX_MITRE, 1 / cosine) : 1;
  return { x: (x / length) * mitre, y: (y / length) * mitre };
}

function capPoints(center: Vec2, radius: number, arc: { fromAngle: number; segments: number }): Vec2[] {
  const points: Vec2[] = [];
  for (let k = 1; k < arc.segments; k++) {
    points.push(pointOnCircle(center, radius, arc.fromAngle - (Math.PI * k) / arc.segments));
  }
  return points;
}

function leftNormal(from: Vec2, to: Vec2): Vec2 {
  const dx = to.x - from.x;
  const dy = to.y - from.y;
  const length = Math.sqrt(dx * dx + dy * dy) || 1;
  return { x: -dy / length, y: dx / length };
}

function halfWidthAt(widths: readonly number[], index: number): number {
  return 0.5 * (widths[index] ?? widths.at(-1) ?? DEFAULT_BAND_WIDTH);
}

function pointOnCircle(center: Vec2, radius: number, angle: number): Vec2 {
  return roundedPoint(center.x + radius * cos(angle), center.y + radius * sin(angle));
}

function roundedPoint(x: number, y: number): Vec2 {
  return { x: roundHalfUp(x), y: roundHalfUp(y) };
}
