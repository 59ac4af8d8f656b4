/*
 * Turns a hero's roles, spells and team into a guide path from the fountain, or the hero's
 * position, along a lane. A lane is guessed, mapped to one that the map variant has, and looked up
 * as blue waypoints, which are scaled and, for red, mirrored. Sampling then lays a spline through
 * the waypoints, measures it and places frames at equal distances on the terrain. Map units become
 * metres at 100 to 1 in this last stage.
 */
import { coreToScene } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import {
  LANE_GUIDE_REFERENCE_WIDTH,
  LANE_ROUTES,
  SINGLE_LANE_ROUTE,
} from '#client/scenery/opening/lane-routes';
import { clamp01, dist } from '#core/kernel/geometry';
import { roundHalfUp } from '#core/map/layout-geometry';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import type { SeatRole } from '#core/model/systems';

/** One point of the path. */
export interface LaneGuideFrame {
  coreX: number;
  coreY: number;
  /** In scene metres, on the ground. */
  x: number;
  y: number;
  z: number;
  /** Unit vector toward the end of the path. */
  tanX: number;
  tanY: number;
  tanZ: number;
  /** Horizontal unit vector across the path. */
  rightX: number;
  rightZ: number;
  /** Position along the path, 0 to 1. */
  u: number;
  /**
   * Metres from the first point, measured on the flat map, so slopes add nothing to it.
   */
  distM: number;
}

export interface LaneGuidePath {
  frames: LaneGuideFrame[];
  totalLengthM: number;
}

type RoutedMap = Pick<MapLayout, 'variant' | 'width' | 'height' | 'fountain'>;

const SAMPLES_PER_SEGMENT = 14;
const LEAST_FRAMES = 4;
const LEAST_LENGTH_M = 0.5;
const ANCHOR = { classic: 245, singleLane: 240 };

/** Guesses a hero's lane from its roles and summoner spells. */
export function inferOpeningLane(
  roles: readonly string[] | undefined,
  spells: readonly string[] | undefined,
): SeatRole {
  const is = (...names: string[]) => names.some((name) => roles?.includes(name));
  // The first match wins, so the order of these checks is the priority. The spell outranks every
  // role: a support with s_smite still gets the jungle.
  if (spells?.includes('s_smite') || is('jungle')) return 'jungle';
  if (is('support')) return 'support';
  if (is('marksman', 'bot')) return 'bot';
  if (is('mage', 'mid')) return 'mid';
  if (is('assassin')) return 'jungle';
  return is('top', 'fighter', 'tank') ? 'top' : 'mid';
}

/** The lane on this map for a player's role. */
export function normalizeGuideLane({ variant }: Pick<MapLayout, 'variant'>, lane: SeatRole): SeatRole {
  if (variant === 'aram' || variant === 'classic_1v1') return 'mid';
  if (variant !== 'classic_3v3') return lane;
  if (lane === 'bot' || lane === 'support') return 'bot';
  // The middle lane falls through to top here, as does top itself.
  return lane === 'jungle' ? 'jungle' : 'top';
}

/** The start of the path if the hero's position is not known. */
export function getFountainGuideAnchor(map: RoutedMap, team: PlayTeam): Vec2 {
  const { x, y } = map.fountain[team];
  const side = team === 'blue' ? 1 : -1;
  if (map.variant === 'aram') return { x: roundHalfUp(x + ANCHOR.singleLane * side), y };
  // The anchor lies 245 units from the fountain along the diagonal, which is about 173 on each
  // axis at the reference width. Red steps toward smaller coordinates, and the distance grows with
  // the map's width.
  const step = (side * ANCHOR.classic * map.width * Math.SQRT1_2) / LANE_GUIDE_REFERENCE_WIDTH;
  return { x: roundHalfUp(x + step), y: roundHalfUp(y + step) };
}

/** Ordered from the start to the end. */
export function buildLaneGuideWaypoints(
  map: RoutedMap,
  team: PlayTeam,
  lane: SeatRole,
  start?: Vec2 | null,
): Vec2[] {
  const first = start
    ? { x: roundHalfUp(start.x), y: roundHalfUp(start.y) }
    : getFountainGuideAnchor(map, team);
  // The single lane has its own route, so the requested lane has no effect here.
  if (map.variant === 'aram') return [first, ...singleLaneWay(map, team)];
  const { width, height } = map;
  const { points, redMirror } = LANE_ROUTES[normalizeGuideLane(map, lane)];
  const scale = width / LANE_GUIDE_REFERENCE_WIDTH;
  const mirror = redMirror === 'throughCentre' ? mirrorThroughCentre : mirrorAcrossAntiDiagonal;
  // Points are scaled by the width on both axes and rounded before they are mirrored. Both teams
  // therefore start from the same rounded values.
  const way = points.map(([x, y]) => {
    const point = { x: roundHalfUp(x * scale), y: roundHalfUp(y * scale) };
    return team === 'blue' ? point : mirror(point, width, height);
  });
  return [first, ...way];
}

export function mirrorAcrossAntiDiagonal({ x, y }: Vec2, width: number, height: number): Vec2 {
  return { x: width - y, y: height - x };
}

export function mirrorThroughCentre({ x, y }: Vec2, width: number, height: number): Vec2 {
  return { x: width - x, y: height - y };
}

/**
 * A smooth path through all the points, in evenly spaced steps on the ground. Empty if it would have no
 * length.
 */
export function sampleLaneGuidePath(points: readonly Vec2[], count: number): LaneGuidePath {
  const curve = smoothCurve(points);
  // Entry k holds the metres travelled from the start to curve point k, which lets the loop below
  // look up positions by distance.
  const lengths = [0];
  for (let k = 1; k < curve.length; k++) {
    const [from, to] = [curve[k - 1]!, curve[k]!];
    lengths.push(lengths[k - 1]! + dist(from.x, from.y, to.x, to.y) / 100);
  }
  const totalLengthM = lengths.at(-1)!;
  // The negated comparison also catches NaN, which a plain "less than" would let through. With no
  // points or a single one the total is 0, so the result is empty too.
  if (!(totalLengthM >= LEAST_LENGTH_M)) return { frames: [], totalLengthM: 0 };

  // At least four frames also keep the divisor frameCount - 1 above zero.
  const frameCount = Math.max(LEAST_FRAMES, count);
  const frames: LaneGuideFrame[] = [];
  let at = 0;
  for (let k = 0; k < frameCount; k++) {
    const u = k / (frameCount - 1);
    const distM = u * totalLengthM;
    // Distances grow from frame to frame, so the search continues where it stopped. It ends at the
    // last but one curve point, because the code below reads at + 1.
    while (at < curve.length - 2 && lengths[at + 1]! < distM) at += 1;
    // The lower bound avoids a division by zero where two curve points coincide.
    const share = clamp01((distM - lengths[at]!) / Math.max(1e-6, lengths[at + 1]! - lengths[at]!));
    const [from, to] = [curve[at]!, curve[at + 1]!];
    const coreX = from.x + (to.x - from.x) * share;
    const coreY = from.y + (to.y - from.y) * share;
    const { x, z } = coreToScene(coreX, coreY);
    const y = terrainElevationAtCore(coreX, coreY);
    frames.push({ coreX, coreY, x, y, z, tanX: 0, tanY: 0, tanZ: 0, rightX: 0, rightZ: 0, u, distM });
  }
  // Directions need a second pass, since each one reads the position of the following frame.
  for (const [k, frame] of frames.entries()) {
    aimFrame(frames, k);
    const level = Math.hypot(frame.tanX, frame.tanZ) || 1;
    // A quarter turn of the horizontal direction: a tangent of (0.6, 0, -0.8) gives right = (0.8,
    // 0.6), and their product is 0.48 - 0.48 = 0.
    frame.rightX = -frame.tanZ / level;
    frame.rightZ = frame.tanX / level;
  }
  return { frames, totalLengthM };
}

/** Sets the direction at a point from its previous neighbour to the next one. */
export function aimFrame(frames: readonly LaneGuideFrame[], index: number): void {
  const frame = frames[index]!;
  // At either end the frame stands in for its missing neighbour, so the direction there comes from
  // one side only.
  const back = frames[Math.max(0, index - 1)]!;
  const ahead = frames[Math.min(frames.length - 1, index + 1)]!;
  const way = [ahead.x - back.x, ahead.y - back.y, ahead.z - back.z] as const;
  const length = Math.hypot(...way) || 1;
  [frame.tanX, frame.tanY, frame.tanZ] = way.map((part) => part / length) as [number, number, number];
}

function singleLaneWay({ width, height }: RoutedMap, team: PlayTeam): Vec2[] {
  const middle = height / 2;
  // The height - 760 limit takes effect on maps lower than 2640. At a height of 3000 the lines are
  // 1840, 2060 and 1500.
  const lines = { start: middle + 340, beside: Math.min(height - 760, middle + 560), middle };
  // Red mirrors only x, so both teams walk on the same side of the centre line.
  return SINGLE_LANE_ROUTE.map(([x, line]) => ({ x: team === 'blue' ? x : width - x, y: lines[line] }));
}

/** A uniform Catmull-Rom spline with closely spaced points. */
function smoothCurve(points: readonly Vec2[]): Vec2[] {
  const last = points.length - 1;
  const curve: Vec2[] = [];
  for (let k = 0; k < last; k++) {
    // The first and last points are repeated where the spline needs a neighbour beyond the end.
    const [p0, p1, p2, p3] = [
      points[Math.max(0, k - 1)]!,
      points[k]!,
      points[k + 1]!,
      points[Math.min(last, k + 2)]!,
    ];
    for (let sample = 0; sample < SAMPLES_PER_SEGMENT; sample++) {
      const s = sample / SAMPLES_PER_SEGMENT;
      curve.push({ x: spline(p0.x, p1.x, p2.x, p3.x, s), y: spline(p0.y, p1.y, p2.y, p3.y, s) });
    }
  }
  // Each segment stops short of its end point, which the next one supplies as its first sample.
  // The final point has no next segment and is added here: three points give 2 * 14 + 1 = 29.
  if (last >= 0) curve.push({ ...points[last]! });
  return curve;
}

function spline(a: number, b: number, c: number, d: number, s: number): number {
  // Yields b at s = 0 and c at s = 1, so the curve passes through its points. The slope at b is (c
  // - a) / 2, which neighbouring segments share, so there is no kink.
  return (
    0.5 * (2 * b + (c - a) * s + (2 * a - 5 * b + 4 * c - d) * s ** 2 + (3 * b - a - 3 * c + d) * s ** 3)
  );
}
