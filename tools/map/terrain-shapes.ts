import { dist, pointBetween, pointSegmentDistSq } from '#core/kernel/geometry';
import { fnv1a32 } from '#core/kernel/hashing';
import { Mulberry32Random } from '#core/kernel/random-streams';
import { TERRAIN_LATTICE } from '#core/map/classic-terrain';
import type { Vec2 } from '#core/model/basics';
import { sampleField, traceContour } from './contour';
import { type Box, boxOf, isSimple, signedArea } from './outlines';
import { createRockNoise } from './rock-noise';

/** How far the tip of a bush may be moved outwards to reach its radius. */
const TIP_SEARCH = 90;

/** A point on the centre line of a wall or bush, with the full width at that point. */
export interface SpinePoint extends Vec2 {
  width: number;
}

export interface WallShape {
  seed: string;
  /** Noise in [-1, 1] that makes the sides of the wall uneven. */
  rock: (x: number, y: number) => number;
  spine: readonly SpinePoint[];
  box: Box;
  area: number;
  vertices: number;
}

/**
 * A rocky outline around the centre line that fits the box exactly and has the requested area and number of
 * corners. The line's width is changed everywhere until the area is right.
 */
export function shapeWall({ seed, rock, spine, box, area, vertices }: WallShape): Vec2[] {
  const crest = smoothSpine(spine);
  const roughness = (0.11 * spine.reduce((sum, { width }) => sum + width, 0)) / spine.length;
  const field = sampleField(
    grow(box, 320),
    16,
    (x, y) => spineDistance(crest, x, y) + roughness * rock(x, y),
  );

  const outlineAt = (level: number, attempt: number) => {
    const contour = traceContour(field, level);
    const fitted = stretchInto(contour, box);
    return pickCorners(fitted, vertices, new Mulberry32Random(fnv1a32(`${seed} ${attempt}`)));
  };

  for (let attempt = 0; attempt < 20; attempt++) {
    let [low, high] = [-130, 260];
    for (let step = 0; step < 24; step++) {
      const middle = (low + high) / 2;
      if (signedArea(outlineAt(middle, attempt)) < area) low = middle;
      else high = middle;
    }
    const outline = outlineAt(low, attempt);
    if (Math.abs(signedArea(outline) / area - 1) < 0.008 && isSimple(outline)) return outline;
  }
  throw new Error(`${seed}: no outline has the area ${area} inside its box; change its spine`);
}

export interface BushShape {
  seed: string;
  center: Vec2;
  radius: number;
  spine: readonly SpinePoint[];
  vertices: number;
  /** Distance to the nearest wall, negative inside: bushes end at the rock instead of growing over it. */
  wallDistance: (x: number, y: number) => number;
}

/** The outline of a bush around its centre line. The farthest corner lies exactly on the radius. */
export function shapeBush(shape: BushShape): Vec2[] {
  const { seed, center, radius, spine, vertices, wallDistance } = shape;
  const stem = smoothSpine(reachRadius(spine, center, radius));
  const noise = createRockNoise(seed);
  const field = sampleField(boxAround(center, radius + 20), 10, (x, y) => {
    const height = Math.max(
      spineDistance(stem, x, y) + 18 * noise(x, y),
      dist(x, y, center.x, center.y) - (radius - 5),
    );
    return height < 0 ? Math.max(height, 12 - wallDistance(x, y)) : height;
  });
  const contour = traceContour(field, 0);
  for (let attempt = 0; attempt < 200; attempt++) {
    const random = new Mulberry32Random(fnv1a32(`${seed} ${attempt}`));
    const outline = pickCorners(contour, vertices, random);
    const tip = farthestIndex(outline, center);
    const onRadius = latticePointOnRadius(outline[tip]!, shape);
    if (!onRadius) continue;
    outline[tip] = onRadius;
    if (isSimple(outline) && signedArea(outline) > 0) return outline;
  }
  throw new Error(`${seed}: no outline reaches the radius ${radius}`);
}

/**
 * A closed line through the points with rounded corners and slight irregularities. All its points are on the
 * grid.
 */
export function shapeEdge(seed: string, corners: readonly Vec2[], spacing: number): Vec2[] {
  const noise = createRockNoise(seed);
  const outline: Vec2[] = [];
  corners.forEach((corner, i) => {
    const at = (offset: number) => corners[(i + offset + corners.length) % corners.length]!;
    const steps = Math.max(1, Math.round(dist(corner.x, corner.y, at(1).x, at(1).y) / spacing));
    for (let k = 0; k < steps; k++) {
      const { x, y } = splinePoint([at(-1), corner, at(1), at(2)], k / steps);
      outline.push(onLattice({ x: x + 14 * noise(x, y), y: y + 14 * noise(y, x) }));
    }
  });
  return outline;
}

/** The centre line as a smooth line with many points. */
function smoothSpine(spine: readonly SpinePoint[]): SpinePoint[] {
  const dense: SpinePoint[] = [];
  for (let i = 0; i + 1 < spine.length; i++) {
    const [from, to] = [spine[i]!, spine[i + 1]!];
    const window = [spine[i - 1] ?? from, from, to, spine[i + 2] ?? to] as const;
    for (let k = 0; k < 12; k++) {
      const share = k / 12;
      dense.push({ ...splinePoint(window, share), width: from.width + (to.width - from.width) * share });
    }
  }
  dense.push(spine.at(-1)!);
  return dense;
}

/** Uniform Catmull-Rom interpolation between the two middle points. */
export function splinePoint([a, b, c, d]: readonly [Vec2, Vec2, Vec2, Vec2], t: number): Vec2 {
  const along = (p0: number, p1: number, p2: number, p3: number) =>
    0.5 *
    (2 * p1 +
      (p2 - p0) * t +
      (2 * p0 - 5 * p1 + 4 * p2 - p3) * t ** 2 +
      (3 * p1 - p0 - 3 * p2 + p3) * t ** 3);
  return { x: along(a.x, b.x, c.x, d.x), y: along(a.y, b.y, c.y, d.y) };
}

/** Distance to the band along the centre line; negative inside it. */
function spineDistance(spine: readonly SpinePoint[], x: number, y: number): number {
  let nearest = Number.POSITIVE_INFINITY;
  for (let i = 0; i + 1 < spine.length; i++) {
    const [a, b] = [spine[i]!, spine[i + 1]!];
    const distance = Math.sqrt(pointSegmentDistSq(x, y, a.x, a.y, b.x, b.y));
    nearest = Math.min(nearest, distance - (a.width + b.width) / 4);
  }
  return nearest;
}

/** Extends the end that is farther from the centre until it is beyond the radius. */
function reachRadius(spine: readonly SpinePoint[], center: Vec2, radius: number): SpinePoint[] {
  const reachOf = (point: SpinePoint) => dist(point.x, point.y, center.x, center.y) + point.width / 2;
  const ordered = reachOf(spine[0]!) > reachOf(spine.at(-1)!) ? [...spine].reverse() : [...spine];
  const [before, end] = [ordered.at(-2)!, ordered.at(-1)!];
  const missing = radius + 10 - reachOf(end);
  if (missing <= 0) return ordered;
  const length = dist(before.x, before.y, end.x, end.y);
  return [...ordered, { ...pointBetween(before, end, 1 + missing / length), width: end.width }];
}

/**
 * Chooses grid points at irregular distances along an outline with many points. The outermost point on each
 * side is always among them, so the outline still fits its box.
 */
function pickCorners(outline: readonly Vec2[], count: number, random: Mulberry32Random): Vec2[] {
  const lengths = [0];
  outline.forEach((point, i) => {
    const next = outline[(i + 1) % outline.length]!;
    lengths.push(lengths[i]! + dist(point.x, point.y, next.x, next.y));
  });
  const total = lengths.at(-1)!;
  const fixed = outermostIndices(outline).map((index) => lengths[index]!);

  const gaps = fixed.map((from, i) => (fixed[i + 1] ?? fixed[0]! + total) - from);
  const shares = shareOut(count - fixed.length, gaps);
  return fixed.flatMap((from, i) => {
    const spacing = gaps[i]! / (shares[i]! + 1);
    const corners = [onLattice(pointAtLength(outline, lengths, from))];
    for (let k = 1; k <= shares[i]!; k++) {
      const wobble = 0.3 * random.range(-1, 1);
      corners.push(onLattice(pointAtLength(outline, lengths, (from + (k + wobble) * spacing) % total)));
    }
    return corners;
  });
}

function outermostIndices(outline: readonly Vec2[]): number[] {
  const indexOfLargest = (measure: (point: Vec2) => number) =>
    outline.reduce((best, point, i) => (measure(point) > measure(outline[best]!) ? i : best), 0);
  const indices = [
    indexOfLargest(({ x }) => x),
    indexOfLargest(({ x }) => -x),
    indexOfLargest(({ y }) => y),
    indexOfLargest(({ y }) => -y),
  ];
  return [...new Set(indices)].sort((a, b) => a - b);
}

/** Divides a number in proportion to the sizes. */
function shareOut(count: number, sizes: readonly number[]): number[] {
  const total = sizes.reduce((sum, size) => sum + size, 0);
  let [passed, given] = [0, 0];
  return sizes.map((size) => {
    passed += size;
    const share = Math.round((count * passed) / total) - given;
    given += share;
    return share;
  });
}

function pointAtLength(outline: readonly Vec2[], lengths: readonly number[], length: number): Vec2 {
  let [low, high] = [0, outline.length];
  while (high - low > 1) {
    const middle = (low + high) >> 1;
    if (lengths[middle]! <= length) low = middle;
    else high = middle;
  }
  const share = (length - lengths[low]!) / Math.max(1e-9, lengths[low + 1]! - lengths[low]!);
  return pointBetween(outline[low]!, outline[(low + 1) % outline.length]!, share);
}

function stretchInto(outline: readonly Vec2[], box: Box): Vec2[] {
  const from = boxOf(outline);
  const stretch = (value: number, [low, high]: [number, number], [toLow, toHigh]: [number, number]) =>
    toLow + ((value - low) / (high - low)) * (toHigh - toLow);
  return outline.map(({ x, y }) => ({
    x: stretch(x, [from.minX, from.maxX], [box.minX, box.maxX]),
    y: stretch(y, [from.minY, from.maxY], [box.minY, box.maxY]),
  }));
}

function farthestIndex(outline: readonly Vec2[], center: Vec2): number {
  const reaches = outline.map(({ x, y }) => dist(x, y, center.x, center.y));
  return reaches.indexOf(Math.max(...reaches));
}

/** The nearest free grid point whose distance from the centre, rounded up, equals the radius. */
function latticePointOnRadius(near: Vec2, { center, radius, wallDistance }: BushShape): Vec2 | undefined {
  const candidates: Vec2[] = [];
  for (let dx = -TIP_SEARCH; dx <= TIP_SEARCH; dx += TERRAIN_LATTICE) {
    for (let dy = -TIP_SEARCH; dy <= TIP_SEARCH; dy += TERRAIN_LATTICE) {
      const { x, y } = { x: near.x + dx, y: near.y + dy };
      if (Math.ceil(dist(x, y, center.x, center.y)) === radius) candidates.push({ x, y });
    }
  }
  const distanceTo = (point: Vec2) => dist(point.x, point.y, near.x, near.y);
  return candidates.sort((a, b) => distanceTo(a) - distanceTo(b)).find(({ x, y }) => wallDistance(x, y) > 0);
}

function onLattice({ x, y }: Vec2): Vec2 {
  return {
    x: TERRAIN_LATTICE * Math.round(x / TERRAIN_LATTICE),
    y: TERRAIN_LATTICE * Math.round(y / TERRAIN_LATTICE),
  };
}

function grow(box: Box, by: number): Box {
  return { minX: box.minX - by, maxX: box.maxX + by, minY: box.minY - by, maxY: box.maxY + by };
}

function boxAround({ x, y }: Vec2, reach: number): Box {
  return { minX: x - reach, maxX: x + reach, minY: y - reach, maxY: y + reach };
}
