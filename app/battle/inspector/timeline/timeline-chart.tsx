/*
 * Draws the damage of a timeline as coloured bands over time and turns pointer gestures into a
 * chosen period. One set of scales, derived from the timeline, the mode and the measured width,
 * places the drawing and converts pointer positions back to seconds, so both must use the same
 * object. Hovering is local state, whereas a chosen period goes out through choose and comes back
 * in the choices, from which the highlighted rectangle is drawn.
 */
import { type PointerEvent, useMemo, useRef, useState } from 'react';
import styles from '#app/battle/inspector/inspector.module.css';
import { Dot, Line, useBoxSize } from '#app/battle/inspector/marks.tsx';
import type { TimelinePart } from '#app/battle/inspector/timeline/timeline-choices';
import {
  type ChartMode,
  type ChartScales,
  chartLayers,
  chartScales,
  nearestPoint,
  PLOT,
  seriesColor,
  totalAt,
  valueAt,
} from '#app/battle/inspector/timeline/timeline-shapes';
import { clockText, explained } from '#app/battle/inspector/value-texts';
import { mapClientPointToElement } from '#client/viewport/virtual-landscape';
import { formatNum as num } from '#core/catalogs/number-format';
import type { DamageTimeline, DamageTimelinePoint } from '#core/combat/inspector/damage-timeline';
import { plural } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';

const PLOT_HEIGHT = PLOT.bottom - PLOT.top;

export function TimelineChart(part: TimelinePart) {
  const {
    timeline,
    choices: { chartMode, window },
  } = part;
  const [measure, { width }] = useBoxSize({ width: 680, height: 0 });
  // Hovering renders the chart again on pointer moves, so scales and paths are kept until the
  // timeline, the mode or the width changes.
  const scales = useMemo(() => chartScales(timeline, chartMode, width), [timeline, chartMode, width]);
  const { layers, total } = useMemo(
    () => chartLayers(timeline, chartMode, scales),
    [timeline, chartMode, scales],
  );
  const { hovered, handlers } = usePlotPointer(part, scales);
  const { xOf, yOf } = scales;
  // The 0 is a filler: the marker line and the card are drawn only while a point is hovered.
  const hoveredX = hovered ? xOf(hovered.midSec) : 0;
  // The card sits right of the marker in the left 58% of the chart and left of it beyond that. At
  // a width of 680 the switch is at 394.4: a marker at 300 puts the card at 312, one at 500 puts
  // it at 286.
  const cardLeft =
    hoveredX <= 0.58 * width ? Math.min(hoveredX + 12, width - 210) : Math.max(8, hoveredX - 214);
  return (
    <div ref={measure} className={styles.chart} {...handlers}>
      <svg
        width={width}
        height={PLOT.frameHeight}
        role="img"
        aria-label={say('伤害时间轴', 'Damage over time')}
      >
        {scales.guides.map((value) => (
          <g key={value}>
            <path className={styles.guide} d={`M${PLOT.left} ${yOf(value)}h${scales.width}`} />
            <text x={PLOT.left - 6} y={yOf(value) + 4} textAnchor="end">
              {num(value, 0)}
            </text>
          </g>
        ))}
        {scales.ticks.map((seconds) => (
          <text key={seconds} x={xOf(seconds)} y={PLOT.bottom + 17} textAnchor="middle">
            {clockText(seconds)}
          </text>
        ))}
        {layers.map(({ key, color, line, area }) => (
          <g key={key}>
            <path d={area} fill={color} opacity={chartMode === 'lines' ? 0.08 : 0.35} />
            <path d={line} fill="none" stroke={color} strokeWidth={1.5} />
          </g>
        ))}
        <path d={total} fill="none" stroke="var(--gold-light)" strokeDasharray="4 3" />
        {window && (
          <rect
            x={xOf(window.startSec)}
            y={PLOT.top}
            width={xOf(window.endSec) - xOf(window.startSec)}
            height={PLOT_HEIGHT}
            fill="var(--wash-gold)"
            stroke={window.isLocked ? 'var(--gold)' : 'var(--line)'}
          />
        )}
        {hovered && <path d={`M${hoveredX} ${PLOT.top}v${PLOT_HEIGHT}`} stroke="var(--text)" />}
      </svg>
      <p className={styles.chips}>
        {layers.map(({ key, color, label }) => (
          <small key={key}>
            <Dot color={color} />
            {explained(label)}
          </small>
        ))}
      </p>
      {hovered && <HoverCard point={hovered} timeline={timeline} mode={chartMode} left={cardLeft} />}
    </div>
  );
}

const DRAG_PIXELS = 5;
const EDGE_PIXELS = 8;

/** Dragging selects a period, a click selects a single bin. */
function usePlotPointer(
  { timeline: { points, binSec }, choose }: TimelinePart,
  { width, secondsAt }: ChartScales,
) {
  // An index is kept instead of the point, so a new timeline is read afresh; -1 stands for no
  // hover.
  const [hoveredIndex, setHoveredIndex] = useState(-1);
  // A ref, since these changes need no render of their own. It is null unless a press is in
  // progress.
  const drag = useRef<{ fromX: number; anchorSec: number; hasMoved: boolean } | null>(null);
  const xOf = ({ currentTarget, clientX, clientY }: PointerEvent) =>
    mapClientPointToElement(currentTarget, clientX, clientY).x;
  const handlers = {
    onPointerDown(event: PointerEvent) {
      const x = xOf(event);
      // Presses up to 8 pixels outside the plot still count, and secondsAt pulls them to the
      // nearest end. With the plot starting at 50, a press at 45 anchors at minSec.
      if (x < PLOT.left - EDGE_PIXELS || x > PLOT.left + width + EDGE_PIXELS) return;
      // Without the capture, a release outside the chart would not arrive here and the drag would
      // stay open.
      event.currentTarget.setPointerCapture(event.pointerId);
      drag.current = { fromX: x, anchorSec: secondsAt(x), hasMoved: false };
    },
    onPointerMove(event: PointerEvent) {
      const x = xOf(event);
      setHoveredIndex(nearestPoint(points, secondsAt(x))?.index ?? -1);
      const held = drag.current;
      if (!held) return;
      // Once the pointer has moved 5 pixels the gesture stays a drag, even if it returns to its
      // start; smaller jitter still ends as a click.
      held.hasMoved ||= Math.abs(x - held.fromX) >= DRAG_PIXELS;
      if (!held.hasMoved) return;
      // Dragging left of the anchor swaps the ends. The end is kept at least min(0.05, binSec / 2)
      // after the start, so with bins of 0.5 s a drag back to 10 s gives 10 to 10.05 and not an
      // empty period.
      const startSec = Math.min(held.anchorSec, secondsAt(x));
      choose({
        window: {
          startSec,
          endSec: Math.max(held.anchorSec, secondsAt(x), startSec + Math.min(0.05, binSec / 2)),
        },
      });
    },
    onPointerUp() {
      // After a drag, or without a press, this is false, and the period chosen during the last
      // move stands. With no points it is undefined, and nothing is chosen either.
      const clicked = drag.current?.hasMoved === false && nearestPoint(points, drag.current.anchorSec);
      drag.current = null;
      if (!clicked) return;
      const {
        startSec,
        endSec,
        traceIds: [selectedHitId],
      } = clicked;
      // A bin without hits leaves selectedHitId out of the change altogether, instead of passing
      // undefined for it.
      choose({
        window: { startSec, endSec, isLocked: true },
        ...(selectedHitId !== undefined && { selectedHitId }),
      });
    },
    onPointerCancel() {
      drag.current = null;
    },
    onPointerLeave: () => setHoveredIndex(-1),
  };
  // Relies on the index of a point being its position in points. An index of -1 or past the end
  // gives undefined, which hides the marker and the card.
  return { hovered: points[hoveredIndex], handlers };
}

const MOST_SERIES_ON_CARD = 6;

function HoverCard({
  point,
  timeline,
  mode,
  left,
}: {
  point: DamageTimelinePoint;
  timeline: DamageTimeline;
  mode: ChartMode;
  left: number;
}) {
  // Filtering makes a new array, so the sort leaves the series of the timeline in their order.
  // Rows beyond the sixth are cut, but the total comes from the point and still includes them.
  const rows = timeline.series
    .map((series) => ({ ...series, value: valueAt(point, series.key, mode) }))
    .filter(({ value }) => value > 0)
    .sort((a, b) => b.value - a.value);
  return (
    <div className={styles.hoverCard} style={{ left }}>
      <Line
        quiet
        figure={say(`${point.hits}次命中`, plural(point.hits, 'hit'))}
      >{`${clockText(point.startSec)} ~ ${clockText(point.endSec)}`}</Line>
      <Line figure={num(totalAt(point, mode), 1)}>
        {mode === 'cumulative' ? say('累计总计', 'So far') : say('该刻总计', 'Total')}
      </Line>
      {mode !== 'cumulative' && point.total > 0 && (
        <Line figure={`${num(point.dps, 0)}/s`}>{say('瞬时 DPS', 'DPS')}</Line>
      )}
      {rows.slice(0, MOST_SERIES_ON_CARD).map(({ key, label, colorIdx, value }) => (
        <Line key={key} quiet figure={num(value, 1)}>
          <Dot color={seriesColor(colorIdx)} />
          {explained(label)}
        </Line>
      ))}
      <small>
        {say('点击锁定此时间点 · 左右拖拽划选任意时间段', 'Click to hold this moment, drag to choose a span')}
      </small>
    </div>
  );
}
