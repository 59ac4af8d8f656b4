import type { GoldTimelinePoint } from '#shared/view/spectate-records';

type Sample = Pick<GoldTimelinePoint, 'timeSec' | 'diff'>;

export const PLOT = { width: 720, left: 36, right: 704, margin: 12 };

/**
 * SVG paths for the blue team's gold lead over time, for a picture of this height. Without a history, the
 * line starts at 0 and ends at `now`.
 */
export function goldCurveOf(timeline: readonly Sample[], now: Sample, height: number) {
  const samples =
    timeline.length >= 2
      ? timeline
      : [
          { timeSec: 0, diff: 0 },
          { ...now, timeSec: Math.max(15, now.timeSec) },
        ];
  const diffs = samples.map(({ diff }) => diff);
  const blueBest = Math.max(0, ...diffs);
  const redBest = Math.max(0, -Math.min(...diffs));
  const scale = Math.max(1500, blueBest, redBest);
  const spanSec = Math.max(30, samples.at(-1)!.timeSec);
  const middle = height / 2;
  const points = samples.map(({ timeSec, diff }) => ({
    x: (PLOT.left + (timeSec / spanSec) * (PLOT.right - PLOT.left)).toFixed(1),
    y: (middle - (diff / scale) * (middle - PLOT.margin)).toFixed(1),
  }));
  const line = `M${points.map(({ x, y }) => `${x} ${y}`).join('L')}`;
  const end = points.at(-1)!;
  return {
    blueBest,
    redBest,
    scale,
    line,
    area: `${line}V${middle}H${points[0]!.x}Z`,
    end,
    isBlueAhead: diffs.at(-1)! >= 0,
  };
}
