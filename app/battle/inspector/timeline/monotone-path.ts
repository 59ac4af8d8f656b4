/*
 * Builds the SVG paths of the timeline chart. Slopes are first estimated at each point, then
 * limited, and finally turned into cubic curves. A band joins its upper edge to its lower edge
 * drawn backwards, so both directions must yield the same curve.
 */
import { clamp } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';

const at = (x: number, y: number): string => `${x.toFixed(1)} ${y.toFixed(1)}`;

/** A smooth line that never exceeds its points, so that no damage is shown where there was none. */
export function buildMonotonePath(points: readonly Vec2[], top: number, bottom: number): string {
  if (points.length <= 2)
    return points.map(({ x, y }, index) => `${index === 0 ? 'M' : 'L'}${at(x, y)}`).join(' ');
  const tangents = monotoneTangents(points);
  const segments = points.slice(1).map((to, index) => {
    const from = points[index]!;
    // Control points lie a third of the way along, where a cubic curve takes on exactly the given
    // slopes.
    const third = (to.x - from.x) / 3;
    const leaving = at(from.x + third, clamp(from.y + tangents[index]! * third, top, bottom));
    const arriving = at(to.x - third, clamp(to.y - tangents[index + 1]! * third, top, bottom));
    return `C${leaving} ${arriving} ${at(to.x, to.y)}`;
  });
  return `M${at(points[0]!.x, points[0]!.y)} ${segments.join(' ')}`;
}

/** Points may run from right to left, as for the lower edge of an area. */
function monotoneTangents(points: readonly Vec2[]): number[] {
  // The signed distance gives an edge the same slope in both directions; its minimum avoids
  // division by zero.
  const secants = points.slice(1).map((to, index) => {
    const from = points[index]!;
    return (to.y - from.y) / (Math.max(1e-4, Math.abs(to.x - from.x)) * (to.x < from.x ? -1 : 1));
  });
  const tangents = points.map((_, index) => {
    const before = secants[index - 1] ?? secants[index]!;
    const after = secants[index] ?? before;
    // A peak, a valley or a flat neighbour gets slope 0, so the curve cannot overshoot there.
    return before * after > 0 ? (before + after) / 2 : 0;
  });
  secants.forEach((secant, index) => {
    const steepness = Math.hypot(tangents[index]!, tangents[index + 1]!) / Math.abs(secant);
    // Slopes 1 and 5 on a segment of slope 1 are scaled by 3 / 5.1 to about 0.59 and 2.94.
    const scale = Math.abs(secant) < 1e-6 ? 0 : Math.min(1, 3 / steepness);
    tangents[index]! *= scale;
    tangents[index + 1]! *= scale;
  });
  return tangents;
}

export function buildBandPath(
  upper: readonly Vec2[],
  lower: readonly Vec2[],
  top: number,
  bottom: number,
): string {
  const [only] = upper;
  if (!only) return '';
  // A single point has no width, so it becomes a bar 12 wide.
  if (upper.length === 1) return `M${at(only.x - 6, only.y)} h12 V${lower[0]!.y.toFixed(1)} h-12 Z`;
  return `${buildMonotonePath(upper, top, bottom)} L${buildMonotonePath(lower.toReversed(), top, bottom).slice(1)} Z`;
}
