/*
 * Turns a list of damage traces into the data of a stacked time chart. Matching hits are sorted by
 * time once, and later steps rely on that order: the chart's bounds, the sliding search for the
 * hardest second, and the first and last hit of the window. Hits are grouped into series before
 * the points are created, because a new point starts with a zero for each series. One pass over
 * the hits then fills points and series together, and only after it can the running sums and
 * shares be worked out.
 */
import type { DamageTotals, DamageTraceUnitRow } from '#core/combat/inspector/trace-aggregates';
import {
  addToTotals,
  aggregateDamageTraces,
  emptyTotals,
  rowOf,
  sortedBy,
} from '#core/combat/inspector/trace-aggregates';
import { mitigatedAmount, TIME_EPSILON } from '#core/combat/inspector/trace-filter';
import { DAMAGE_TYPE_WORDS } from '#core/combat/inspector/trace-report';
import type { DamageType, Team } from '#core/model/basics';
import type { DamageSourceTag, DamageTrace } from '#core/model/damage-trace';

export interface DamageTimelineOptions {
  /** Whether the selected units are matched against the target or the source of a hit. */
  mode: 'received' | 'dealt' | 'all';
  /** Empty means every unit. */
  selectedUnitIds: readonly number[];
  heroesOnly: boolean;
  stackBy: 'source' | 'target' | 'damageType' | 'skill';
  metric?: 'postMit' | 'finalHp' | 'raw' | 'mitigated';
  /** 0 or absent: chosen from the span. */
  binSec?: number;
  /** Bounds of the selected window; a missing one is the chart's edge. */
  rangeStartSec?: number | null;
  rangeEndSec?: number | null;
}

export interface DamageTimeline {
  matchedCount: number;
  /**
   * The chart's edges are multiples of binSec, so the first hit usually lies a little after minSec
   * and the last one before maxSec.
   */
  minSec: number;
  maxSec: number;
  binSec: number;
  windowStartSec: number;
  windowEndSec: number;
  /**
   * Null only when no hit matched; the search covers the whole chart, not just the selected
   * window.
   */
  peakBurst1s: DamageBurstWindow | null;
  series: DamageTimelineSeries[];
  points: DamageTimelinePoint[];
  maxBucketTotal: number;
  maxBucketSingleSeries: number;
  maxCumulativeTotal: number;
  maxCumulativeSingleSeries: number;
  windowSummary: DamageTimelineWindowSummary;
}

export interface DamageBurstWindow {
  startSec: number;
  endSec: number;
  damage: number;
}

export interface DamageTimelineSeries {
  key: string;
  label: string;
  subLabel?: string;
  unitId?: number;
  team?: Team | 'environment';
  damageType?: DamageType;
  /** Index in the chart's palette, 0 to 7. */
  colorIdx: number;
  /**
   * Measured in the chosen metric over all matched hits; the ranking of the series depends on it.
   */
  totalInFull: number;
  totalInWindow: number;
  hitsInWindow: number;
  shareInWindow: number;
}

export interface DamageTimelinePoint {
  /**
   * Position in the points array, counted from the chart's left edge and not from time zero.
   */
  index: number;
  startSec: number;
  endSec: number;
  midSec: number;
  total: number;
  cumulativeTotal: number;
  dps: number;
  hits: number;
  /** By series key. */
  values: Record<string, number>;
  cumulativeValues: Record<string, number>;
  traceIds: number[];
}

/** Always measures damage after mitigation, whatever the chart shows. */
export interface DamageTimelineWindowSummary extends DamageTotals {
  startSec: number;
  endSec: number;
  /**
   * At least one bin wide, except that it is 0 when no hit matched at all.
   */
  durationSec: number;
  dps: number;
  bySource: DamageTraceUnitRow[];
  byTarget: DamageTraceUnitRow[];
  bySourceSkill: DamageTimelineSkillRow[];
  windowTraces: DamageTrace[];
}

export interface DamageTimelineSkillRow extends DamageTotals {
  key: string;
  sourceId: number;
  sourceName: string;
  sourceTeam: Team | 'environment';
  sourceLabel: string;
  sourceKindTag: DamageSourceTag;
  damageType: DamageType;
  /**
   * A fraction from 0 to 1 like shareInWindow, but taken from damage after mitigation whatever the
   * metric.
   */
  sharePct: number;
}

const MAX_BINS = 160;
/** Automatic and requested widths are raised until the span fits this many bins. */
const TARGET_BINS = 140;
const MIN_BIN_SEC = 0.05;
/**
 * Number of colours in the chart. With more groups than colours, the last colour stands for all the others.
 */
const MAX_SERIES = 8;
/**
 * Cannot clash with a real group, whose key starts with tgt_, dt_, sk_ or src_.
 */
const OTHER_KEY = '__other__';
const TYPE_COLORS: Readonly<Record<DamageType, number>> = { physical: 5, magical: 3, true: 0 };

/** Damage over time as a stacked chart, with the totals of a selected window and the hardest second. */
export function buildDamageTimeline(
  traces: readonly DamageTrace[],
  options: DamageTimelineOptions,
): DamageTimeline {
  // The filter makes a new array, so sorting leaves the caller's list alone. Hits at the same
  // moment are ordered by id.
  const matched = traces
    .filter((trace) => matchesUnits(trace, options))
    .sort((a, b) => a.timeSec - b.timeSec || a.id - b.id);
  const earliest = matched[0]?.timeSec;
  const latest = matched[matched.length - 1]?.timeSec;
  if (earliest === undefined || latest === undefined) return emptyTimeline(options);

  const binSec = chooseTimelineBinSec(latest - earliest, options.binSec ?? 0);
  // Bins are numbered from time zero. Hits at 10.3 and 20.1 span 9.8 seconds, which gives
  // 0.25-second bins numbered 41 to 80: 40 points, with edges at 10.25 and 20.25.
  const lastBin = Math.floor(latest / binSec);
  const binCount = Math.min(MAX_BINS, lastBin - Math.floor(earliest / binSec) + 1);
  const firstBin = lastBin - binCount + 1;
  const minSec = firstBin * binSec;
  const maxSec = (lastBin + 1) * binSec;
  const startBound = options.rangeStartSec ?? minSec;
  const endBound = options.rangeEndSec ?? maxSec;
  // The bounds may come in either order, as after a drag to the left: 18 and 12 select the same
  // window as 12 and 18. The result is then cut to the chart's edges.
  const windowStartSec = Math.max(minSec, Math.min(startBound, endBound));
  const windowEndSec = Math.min(maxSec, Math.max(startBound, endBound));

  const { series, seriesOf } = groupIntoSeries(matched, options);
  const points = Array.from({ length: binCount }, (_, k) => newPoint(k, firstBin + k, binSec, series));
  const windowTraces: DamageTrace[] = [];
  let windowTotal = 0;
  for (const trace of matched) {
    const value = timelineMetricValue(trace, options.metric);
    const its = seriesOf(trace);
    // Uses the same division as lastBin, so the latest hit lands in the final point. A hit without
    // a point still counts towards the window below.
    const point = points[Math.floor(trace.timeSec / binSec) - firstBin];
    if (point !== undefined) {
      point.hits++;
      point.total += value;
      point.values[its.key] = (point.values[its.key] ?? 0) + value;
      point.traceIds.push(trace.id);
    }
    // Both ends are inclusive with a small tolerance, whereas a bin excludes its right edge. A hit
    // exactly on the window's end therefore counts here although it belongs to the next bin.
    if (trace.timeSec >= windowStartSec - TIME_EPSILON && trace.timeSec <= windowEndSec + TIME_EPSILON) {
      windowTraces.push(trace);
      windowTotal += value;
      its.totalInWindow += value;
      its.hitsInWindow++;
    }
  }
  // Needs the finished windowTotal, hence a loop of its own after the pass over the hits.
  for (const one of series) one.shareInWindow = share(one.totalInWindow, windowTotal);

  return {
    matchedCount: matched.length,
    minSec,
    maxSec,
    binSec,
    windowStartSec,
    windowEndSec,
    peakBurst1s: findPeakBurst(matched, options.metric, { minSec, maxSec, binSec }),
    series,
    points,
    ...accumulate(points, series, binSec),
    windowSummary: summarizeWindow(windowTraces, windowStartSec, windowEndSec, binSec),
  };
}

/**
 * A missing metric falls to the default branch and means damage after mitigation.
 */
export function timelineMetricValue(trace: DamageTrace, metric: DamageTimelineOptions['metric']): number {
  switch (metric) {
    case 'finalHp':
      return trace.finalHpDamage;
    case 'raw':
      return trace.rawAmount;
    case 'mitigated':
      return mitigatedAmount(trace);
    default:
      return trace.postMitigationDamage;
  }
}

export function chooseTimelineBinSec(spanSec: number, requestedSec: number): number {
  let width = requestedSec > 0 ? requestedSec : automaticBinSec(spanSec);
  // The width grows by a whole factor, so new bins are multiples of the requested ones. A span of
  // 30 seconds at 0.1 would need 300 bins; 30 / 140 / 0.1 is about 2.14, rounded up to 3, which
  // gives 0.3 seconds and about 100 bins.
  if (spanSec / width > TARGET_BINS) width *= Math.ceil(spanSec / TARGET_BINS / width);
  return Math.max(MIN_BIN_SEC, width);
}

/**
 * Each step keeps a span at 120 bins or fewer, up to 600 seconds. The last width passes 140 bins
 * beyond 1400 seconds, and chooseTimelineBinSec then widens it.
 */
function automaticBinSec(spanSec: number): number {
  if (spanSec <= 4) return 0.1;
  if (spanSec <= 12) return 0.25;
  if (spanSec <= 30) return 0.5;
  if (spanSec <= 90) return 1;
  if (spanSec <= 240) return 2;
  if (spanSec <= 600) return 5;
  return 10;
}

function matchesUnits(trace: DamageTrace, options: DamageTimelineOptions): boolean {
  const { mode, selectedUnitIds: selected, heroesOnly } = options;
  const looksAtSource = mode === 'dealt' || mode === 'all';
  const looksAtTarget = mode === 'received' || mode === 'all';
  if (!looksAtSource && !looksAtTarget) return true;
  // The hero test and the selection test are independent. In 'all' mode with heroesOnly, a
  // selected minion hit by a hero passes: the source satisfies the first test and the target the
  // second.
  const hasHero =
    (looksAtSource && trace.sourceKind === 'hero') || (looksAtTarget && trace.targetKind === 'hero');
  if (heroesOnly && !hasHero) return false;
  return (
    selected.length === 0 ||
    (looksAtSource && selected.includes(trace.sourceId)) ||
    (looksAtTarget && selected.includes(trace.targetId))
  );
}

/** The second with the most damage; the earliest one in a tie. */
function findPeakBurst(
  matched: readonly DamageTrace[],
  metric: DamageTimelineOptions['metric'],
  chart: { minSec: number; maxSec: number; binSec: number },
): DamageBurstWindow | null {
  let best: DamageBurstWindow | null = null;
  let sum = 0;
  // Oldest hit still inside the sliding second. It only moves forward, so each hit is added once
  // and removed at most once.
  let trailing = 0;
  for (let i = 0; i < matched.length; i++) {
    const now = matched[i]!.timeSec;
    sum += timelineMetricValue(matched[i]!, metric);
    // The margin above 1 keeps two hits that are one second apart together despite rounding. For
    // hits of 100 at 5.0, 200 at 6.0 and 150 at 6.5, the sums are 100, 300 and then 350, because
    // the first hit has dropped out.
    while (trailing < i && now - matched[trailing]!.timeSec > 1.0001) {
      sum -= timelineMetricValue(matched[trailing]!, metric);
      trailing++;
    }
    // Only a strictly larger sum replaces the best one, which is what lets the earliest second win
    // a tie.
    if (best !== null && sum <= best.damage) continue;
    const start = matched[trailing]!.timeSec;
    // The start is moved down to its bin's edge, and the end reaches at least one second past the
    // first hit unless the chart stops sooner. In the example above with 0.25-second bins, the
    // burst runs from 6.0 to 6.75, the chart's edge.
    best = {
      startSec: Math.max(chart.minSec, Math.floor(start / chart.binSec) * chart.binSec),
      endSec: Math.min(chart.maxSec, Math.max(now + 0.05, start + 1)),
      damage: sum,
    };
  }
  return best;
}

/** The largest groups become series of their own; the remaining ones are combined into the last series. */
function groupIntoSeries(
  matched: readonly DamageTrace[],
  options: DamageTimelineOptions,
): { series: DamageTimelineSeries[]; seriesOf: (trace: DamageTrace) => DamageTimelineSeries } {
  const groups = new Map<string, DamageTimelineSeries>();
  for (const trace of matched) {
    // The hit that opens a group also supplies its label, level and team. As hits come in time
    // order, a target first hit at level 3 keeps "Lv.3" even if it levels up later.
    const group = rowOf(groups, groupKey(trace, options.stackBy), () => newSeries(trace, options.stackBy));
    group.totalInFull += timelineMetricValue(trace, options.metric);
  }
  const sorted = sortedBy(groups, (group) => group.totalInFull);
  // Eight groups all keep their own series; with eleven, seven do and the other four share the
  // last one.
  const named = sorted.length <= MAX_SERIES ? sorted : sorted.slice(0, MAX_SERIES - 1);
  named.forEach((group, position) => {
    // The key's prefix is tested, not damageType, because skill series carry a damage type too but
    // need a colour by rank. Damage types keep their colour whatever their rank.
    group.colorIdx = group.key.startsWith('dt_') ? TYPE_COLORS[group.damageType!] : position;
  });
  if (named.length === sorted.length) {
    return { series: named, seriesOf: (trace) => groups.get(groupKey(trace, options.stackBy))! };
  }
  const other: DamageTimelineSeries = { ...emptySeries(OTHER_KEY, '其他来源'), colorIdx: MAX_SERIES - 1 };
  for (const group of sorted.slice(named.length)) {
    other.totalInFull += group.totalInFull;
    // Redirects the folded keys, so that seriesOf returns the combined series for their hits.
    // Window totals and hit counts are filled in later and thus gather there by themselves; only
    // totalInFull has to be added up here.
    groups.set(group.key, other);
  }
  return { series: [...named, other], seriesOf: (trace) => groups.get(groupKey(trace, options.stackBy))! };
}

function groupKey(trace: DamageTrace, stackBy: DamageTimelineOptions['stackBy']): string {
  switch (stackBy) {
    case 'target':
      return `tgt_${trace.targetId}`;
    case 'damageType':
      return `dt_${trace.damageType}`;
    case 'skill':
      // The damage type is part of the key, so one skill that deals two types forms two series.
      return `sk_${trace.sourceId}_${trace.sourceLabel}_${trace.damageType}`;
    default:
      return `src_${trace.sourceId}`;
  }
}

function newSeries(trace: DamageTrace, stackBy: DamageTimelineOptions['stackBy']): DamageTimelineSeries {
  const key = groupKey(trace, stackBy);
  const { damageType } = trace;
  const source = { unitId: trace.sourceId, team: trace.sourceTeam };
  switch (stackBy) {
    case 'target': {
      const series = {
        ...emptySeries(key, trace.targetName),
        unitId: trace.targetId,
        team: trace.targetTeam,
      };
      return trace.targetKind === 'hero' ? { ...series, subLabel: `Lv.${trace.targetLevel}` } : series;
    }
    case 'damageType':
      return { ...emptySeries(key, `${DAMAGE_TYPE_WORDS[damageType]}伤害`), damageType };
    case 'skill': {
      const label = `${trace.sourceName} · ${trace.sourceLabel}`;
      return { ...emptySeries(key, label), subLabel: DAMAGE_TYPE_WORDS[damageType], ...source, damageType };
    }
    default: {
      const series = { ...emptySeries(key, trace.sourceName), ...source };
      return trace.sourceLevel ? { ...series, subLabel: `Lv.${trace.sourceLevel}` } : series;
    }
  }
}

function emptySeries(key: string, label: string): DamageTimelineSeries {
  return { key, label, colorIdx: 0, totalInFull: 0, totalInWindow: 0, hitsInWindow: 0, shareInWindow: 0 };
}

function newPoint(
  index: number,
  bin: number,
  binSec: number,
  series: readonly DamageTimelineSeries[],
): DamageTimelinePoint {
  // Multiplied from the bin number instead of adding widths up, so rounding errors do not build up
  // along the chart.
  const startSec = bin * binSec;
  return {
    index,
    startSec,
    endSec: startSec + binSec,
    midSec: startSec + binSec / 2,
    total: 0,
    cumulativeTotal: 0,
    dps: 0,
    hits: 0,
    values: zeroByKey(series),
    cumulativeValues: zeroByKey(series),
    traceIds: [],
  };
}

/**
 * Gives a point an entry for each series, so that a stacked chart finds a 0 where a series has no
 * hit.
 */
function zeroByKey(series: readonly DamageTimelineSeries[]): Record<string, number> {
  return Object.fromEntries(series.map((one) => [one.key, 0]));
}

/** Fills the running sums of the points and finds the largest values, for the chart's axes. */
function accumulate(
  points: readonly DamageTimelinePoint[],
  series: readonly DamageTimelineSeries[],
  binSec: number,
): Pick<
  DamageTimeline,
  'maxBucketTotal' | 'maxBucketSingleSeries' | 'maxCumulativeTotal' | 'maxCumulativeSingleSeries'
> {
  const maxima = {
    maxBucketTotal: 0,
    maxBucketSingleSeries: 0,
    maxCumulativeTotal: 0,
    maxCumulativeSingleSeries: 0,
  };
  const running = zeroByKey(series);
  let total = 0;
  for (const point of points) {
    total += point.total;
    point.dps = point.total / binSec;
    point.cumulativeTotal = total;
    maxima.maxBucketTotal = Math.max(maxima.maxBucketTotal, point.total);
    maxima.maxCumulativeTotal = Math.max(maxima.maxCumulativeTotal, total);
    // Goes through the series, not the point's own hits, so sums carry over quiet bins: bins of
    // 100, 0 and 50 give 100, 100 and 150.
    for (const { key } of series) {
      const value = point.values[key] ?? 0;
      const sum = (running[key] ?? 0) + value;
      running[key] = sum;
      point.cumulativeValues[key] = sum;
      maxima.maxBucketSingleSeries = Math.max(maxima.maxBucketSingleSeries, value);
      maxima.maxCumulativeSingleSeries = Math.max(maxima.maxCumulativeSingleSeries, sum);
    }
  }
  return maxima;
}

function summarizeWindow(
  traces: DamageTrace[],
  startSec: number,
  endSec: number,
  binSec: number,
): DamageTimelineWindowSummary {
  const { bySource, byTarget } = aggregateDamageTraces(traces);
  const summary: DamageTimelineWindowSummary = {
    startSec,
    endSec,
    durationSec: endSec - startSec,
    ...emptyTotals(),
    dps: 0,
    bySource,
    byTarget,
    bySourceSkill: [],
    windowTraces: traces,
  };
  const skills = new Map<string, DamageTimelineSkillRow>();
  for (const trace of traces) {
    addToTotals(summary, trace);
    // Matches the grouping of the 'skill' stacking, but does not fold small groups together, so
    // each skill keeps its own row.
    const key = `${trace.sourceId}|${trace.sourceLabel}|${trace.damageType}`;
    addToTotals(
      rowOf(skills, key, () => newSkillRow(key, trace)),
      trace,
    );
  }
  // Computed from the totals, so that amplified hits offset mitigated ones.
  summary.totalMitigated = Math.max(0, summary.totalPostCrit - summary.totalPostMit);
  summary.bySourceSkill = sortedBy(skills, (row) => row.totalPostMit);
  for (const row of summary.bySourceSkill) row.sharePct = share(row.totalPostMit, summary.totalPostMit);

  const first = traces[0];
  const last = traces[traces.length - 1];
  if (first !== undefined && last !== undefined) {
    // The tolerance at the window's ends can admit hits slightly outside it, so the time between
    // the first and last hit may be the longer one.
    summary.durationSec = Math.max(summary.durationSec, last.timeSec - first.timeSec);
  }
  // Prevents a division by zero for a window without length: one hit of 50 in such a window with
  // 0.25-second bins gives 200 dps.
  summary.durationSec = Math.max(binSec, summary.durationSec);
  summary.dps = summary.totalPostMit / summary.durationSec;
  return summary;
}

function newSkillRow(key: string, trace: DamageTrace): DamageTimelineSkillRow {
  const { sourceId, sourceName, sourceTeam, sourceLabel, sourceKindTag, damageType } = trace;
  const skill = { sourceId, sourceName, sourceTeam, sourceLabel, sourceKindTag, damageType };
  return { key, ...skill, ...emptyTotals(), sharePct: 0 };
}

/**
 * A total of zero or next to nothing yields 0 instead of NaN or a huge ratio; 30 of 120 yields
 * 0.25.
 */
function share(part: number, whole: number): number {
  return whole > 0.000001 ? part / whole : 0;
}

/**
 * The summary is computed with a bin of 1 so that its dps is 0 / 1, and its duration is then set
 * back to 0.
 */
function emptyTimeline(options: DamageTimelineOptions): DamageTimeline {
  const requested = options.binSec ?? 0;
  return {
    matchedCount: 0,
    minSec: 0,
    maxSec: 0,
    binSec: requested > 0 ? requested : 0.25,
    windowStartSec: 0,
    windowEndSec: 0,
    peakBurst1s: null,
    series: [],
    points: [],
    maxBucketTotal: 0,
    maxBucketSingleSeries: 0,
    maxCumulativeTotal: 0,
    maxCumulativeSingleSeries: 0,
    windowSummary: { ...summarizeWindow([], 0, 0, 1), durationSec: 0 },
  };
}
