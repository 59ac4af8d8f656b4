/*
 * Converts a timeline into the geometry of its chart. The scales come first, as the layers are
 * placed with their functions, and the same scales translate a pointer position back to a time.
 * Values are read by mode, either per bin or accumulated, and a series that is absent from a point
 * counts as 0.
 */
import { buildBandPath, buildMonotonePath } from '#app/battle/inspector/timeline/monotone-path';
import type { DamageTimeline, DamageTimelinePoint } from '#core/combat/inspector/damage-timeline';
import { clamp01 } from '#core/kernel/geometry';

export type ChartMode = 'stacked' | 'cumulative' | 'lines';

/**
 * In pixels: left and right are margins, while top and bottom are y positions. The 26 pixels
 * between bottom and the frame's end hold the time labels.
 */
export const PLOT = { left: 50, right: 16, top: 18, bottom: 190, frameHeight: 216 };

const TIMELINE_SERIES_PALETTE = [
  '#7dd3fc',
  '#f472b6',
  '#4ade80',
  '#a78bfa',
  '#facc15',
  '#fb923c',
  '#2dd4bf',
  '#94a3b8',
];

export function seriesColor(colorIdx: number): string {
  // Colours repeat after eight series, so index 9 gets the same one as index 1.
  return TIMELINE_SERIES_PALETTE[colorIdx % TIMELINE_SERIES_PALETTE.length]!;
}

export type ChartScales = ReturnType<typeof chartScales>;

export function chartScales(timeline: DamageTimeline, mode: ChartMode, chartWidth: number) {
  // A chart 680 wide leaves 614 for the plot; a very narrow one still gets 160, so the width stays
  // positive.
  const width = Math.max(160, chartWidth - PLOT.left - PLOT.right);
  const { minSec, maxSec, binSec } = timeline;
  // Falls back to one bin if the timeline starts and ends at the same time, since xOf divides by
  // it.
  const span = Math.max(binSec, maxSec - minSec);
  const highest = {
    cumulative: timeline.maxCumulativeTotal,
    stacked: timeline.maxBucketTotal,
    lines: timeline.maxBucketSingleSeries,
  }[mode];
  // Leaves 12% of headroom: a peak of 500 gives 560, with guides at 0, 140, 280, 420 and 560.
  // Without damage the axis runs to 100, which avoids a division by 0.
  const ceiling = highest > 1e-6 ? highest * 1.12 : 100;
  const steps = chartWidth >= 640 ? 6 : 4;
  return {
    width,
    guides: [0, 0.25, 0.5, 0.75, 1].map((share) => share * ceiling),
    ticks: Array.from({ length: steps + 1 }, (_, step) => minSec + (span * step) / steps),
    xOf: (seconds: number) => PLOT.left + clamp01((seconds - minSec) / span) * width,
    // The inverse of xOf within the plot: with a width of 614 and a span of 0 to 60 s, x = 357
    // gives 30 s.
    secondsAt: (x: number) => minSec + clamp01((x - PLOT.left) / width) * span,
    yOf: (value: number) => PLOT.bottom - (Math.max(0, value) / ceiling) * (PLOT.bottom - PLOT.top),
  };
}

export function valueAt(point: DamageTimelinePoint, key: string, mode: ChartMode): number {
  return (mode === 'cumulative' ? point.cumulativeValues : point.values)[key] ?? 0;
}

export function totalAt(point: DamageTimelinePoint, mode: ChartMode): number {
  return mode === 'cumulative' ? point.cumulativeTotal : point.total;
}

/**
 * Returns an area for each series and a line for their sum. The areas are stacked unless the mode is "lines".
 */
export function chartLayers({ points, series }: DamageTimeline, mode: ChartMode, { xOf, yOf }: ChartScales) {
  const placed = (values: number[]) =>
    values.map((value, index) => ({ x: xOf(points[index]!.midSec), y: yOf(value) }));
  let base = points.map(() => 0);
  const layers = series.map(({ key, label, colorIdx }) => {
    // Must be read before base moves up. If a bin holds 30 and 20, the second area reaches from 30
    // to 50 when stacked, but from 0 to 20 in "lines", where base stays at 0.
    const lower = base;
    const upper = points.map((point, index) => lower[index]! + valueAt(point, key, mode));
    if (mode !== 'lines') base = upper;
    const line = buildMonotonePath(placed(upper), PLOT.top, PLOT.bottom);
    return {
      key,
      label,
      color: seriesColor(colorIdx),
      line,
      area: buildBandPath(placed(upper), placed(lower), PLOT.top, PLOT.bottom),
    };
  });
  return {
    layers,
    total: buildMonotonePath(placed(points.map((point) => totalAt(point, mode))), PLOT.top, PLOT.bottom),
  };
}

export function nearestPoint(
  points: readonly DamageTimelinePoint[],
  seconds: number,
): DamageTimelinePoint | undefined {
  const away = ({ midSec }: DamageTimelinePoint) => Math.abs(midSec - seconds);
  // Between two equally distant points the earlier in the list wins, and an empty list gives
  // undefined.
  return points.reduce((best, point) => (best && away(best) <= away(point) ? best : point), points[0]);
}
