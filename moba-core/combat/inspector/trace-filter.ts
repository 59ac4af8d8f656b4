/*
 * Selects, sorts and sums recorded damage traces for a reader who looks through them.
 * filterDamageTraces works out a time window once, then keeps the traces that pass the window, the
 * perspective, the field, flag and text tests together. The sums cover just the traces that are
 * kept, and the filter also decides the time span behind the damage per second. Nothing is stored
 * between calls, and neither the given list nor its traces are changed.
 */
import type { DamageType, Team, UnitKind } from '#core/model/basics';
import type { DamageSourceTag, DamageTrace } from '#core/model/damage-trace';

/** "all" in a field means no restriction. */
export interface DamageTraceFilter {
  /** Any other value, such as "all", looks at every trace. */
  perspective: 'me_any' | 'me_dealt' | 'me_taken' | 'hero_vs_hero' | 'hero_any' | 'all';
  localHeroId: number;
  /**
   * Hits without a source unit carry id 0, so 0 picks those.
   */
  sourceId: number | 'all';
  targetId: number | 'all';
  sourceKind: UnitKind | 'environment' | 'all';
  targetKind: UnitKind | 'all';
  sourceTeam: Team | 'environment' | 'all';
  targetTeam: Team | 'all';
  damageType: DamageType | 'all';
  sourceKindTag: DamageSourceTag | 'all';
  onlyCrit: boolean;
  /** Also hits that fired a lifeline item. */
  onlyShielded: boolean;
  /** Also hits that triggered a revive. */
  onlyKilled: boolean;
  onlyBlockedOrMissed: boolean;
  /**
   * Null, zero or a negative number means no recent window.
   */
  recentWindowSec?: number | null;
  /** End of the recent window; the last trace's time when absent. */
  referenceTimeSec?: number;
  timeFromSec?: number | null;
  timeToSec?: number | null;
  searchText: string;
  /** Translates a text of the trace into the reader's language; the search looks at both versions. */
  inOtherWords?: (text: string) => string;
  sortBy: DamageTraceSortKey;
  sortDir: 'asc' | 'desc';
}

export type DamageTraceSortKey =
  'time' | 'finalHpDamage' | 'postMitigationDamage' | 'rawAmount' | 'shieldAbsorbed' | 'mitigationPct';

/** Post-mitigation damage by type. */
export type DamageByType = Record<DamageType, number>;

export interface DamageTraceSummary {
  count: number;
  totalRaw: number;
  totalPostMit: number;
  totalFinalHp: number;
  totalShieldAbsorbed: number;
  totalVampHeal: number;
  critCount: number;
  killCount: number;
  blockedOrMissedCount: number;
  /** The time that `dps` is measured over. */
  spanSec: number;
  dps: number;
  byType: DamageByType;
}

/** The traces that pass the filter, sorted as it asks, and their sums. */
export function filterDamageTraces(
  traces: readonly DamageTrace[],
  filter: DamageTraceFilter,
): { items: DamageTrace[]; summary: DamageTraceSummary } {
  const time = timeWindow(traces, filter);
  const search = filter.searchText.trim().toLowerCase();
  // filter builds a new array, so the sort below leaves the caller's list in its order. The text
  // search comes last because it joins and lower-cases several strings per trace; an empty search
  // skips that work.
  const items = traces.filter(
    (trace) =>
      trace.timeSec >= time.from &&
      trace.timeSec <= time.to &&
      matchesPerspective(trace, filter) &&
      matchesFields(trace, filter) &&
      matchesFlags(trace, filter) &&
      (search === '' || searchableText(trace, filter.inOtherWords).includes(search)),
  );
  const summary = summarize(items, filter);
  items.sort(traceOrder(filter));
  return { items, summary };
}

/** Damage before resistances; a fully blocked hit counts with its raw amount. */
export function postCritAmount(trace: DamageTrace): number {
  return trace.outcome === 'normal' ? trace.postCritDamage : trace.rawAmount;
}

/**
 * 200 after the crit and 140 after mitigation gives 60. A hit that was amplified from 100 to 120
 * gives 0, not -20.
 */
export function mitigatedAmount(trace: DamageTrace): number {
  return Math.max(0, postCritAmount(trace) - trace.postMitigationDamage);
}

/** Tolerance for comparing times, which are multiples of 1/30 s. */
export const TIME_EPSILON = 0.000001;

/**
 * The bounds are inclusive, and the lower one is the later of the recent window's start and
 * timeFromSec. With a reference of 12 and a window of 5, traces from second 7 on pass; adding a
 * timeFromSec of 9 moves that to 9. The upper bound comes from timeToSec alone.
 */
function timeWindow(traces: readonly DamageTrace[], filter: DamageTraceFilter): { from: number; to: number } {
  let from = Number.NEGATIVE_INFINITY;
  const recent = filter.recentWindowSec ?? 0;
  if (recent > 0) {
    // Taking the last element as the latest relies on the traces being in order of time. An empty
    // list falls back to 0.
    const reference = filter.referenceTimeSec ?? traces[traces.length - 1]?.timeSec ?? 0;
    // The clamp comes before the tolerance is taken off, so a window reaching back past the start
    // still includes a trace at time 0.
    from = Math.max(0, reference - recent) - TIME_EPSILON;
  }
  const { timeFromSec, timeToSec } = filter;
  if (timeFromSec != null) from = Math.max(from, timeFromSec - TIME_EPSILON);
  const to = timeToSec != null ? timeToSec + TIME_EPSILON : Number.POSITIVE_INFINITY;
  return { from, to };
}

function matchesPerspective(trace: DamageTrace, filter: DamageTraceFilter): boolean {
  switch (filter.perspective) {
    case 'me_any':
      return trace.sourceId === filter.localHeroId || trace.targetId === filter.localHeroId;
    case 'me_dealt':
      return trace.sourceId === filter.localHeroId;
    case 'me_taken':
      return trace.targetId === filter.localHeroId;
    case 'hero_vs_hero':
      return trace.sourceKind === 'hero' && trace.targetKind === 'hero';
    case 'hero_any':
      return trace.sourceKind === 'hero' || trace.targetKind === 'hero';
    default:
      return true;
  }
}

/**
 * Each name must exist in both the filter and the trace, with the same meaning. A new filter field
 * of this kind takes effect once it is listed here.
 */
const FILTERED_FIELDS = [
  'sourceId',
  'targetId',
  'sourceKind',
  'targetKind',
  'sourceTeam',
  'targetTeam',
  'damageType',
  'sourceKindTag',
] as const;

function matchesFields(trace: DamageTrace, filter: DamageTraceFilter): boolean {
  return FILTERED_FIELDS.every((field) => filter[field] === 'all' || filter[field] === trace[field]);
}

/**
 * Switches that are on add up: with onlyCrit and onlyKilled both set, a trace must satisfy both. A
 * switch that is off tests nothing.
 */
function matchesFlags(trace: DamageTrace, filter: DamageTraceFilter): boolean {
  if (filter.onlyCrit && !trace.isCrit) return false;
  if (filter.onlyShielded && !(trace.shieldAbsorbed > 0) && !trace.lifelineTriggered) return false;
  if (filter.onlyKilled && !trace.killed && !trace.triggeredRevive) return false;
  return !filter.onlyBlockedOrMissed || trace.outcome !== 'normal';
}

/**
 * sourceKey and rawFormula may be absent from a trace and then count as empty text. The parts are
 * joined with spaces, so a search text with a space in it can match across two neighbouring parts.
 */
function searchableText(trace: DamageTrace, inOtherWords?: (text: string) => string): string {
  const { sourceName, targetName, sourceLabel, sourceKey = '', rawFormula = '' } = trace;
  const texts = [sourceName, targetName, sourceLabel, sourceKey, rawFormula];
  return [...texts, ...(inOtherWords ? texts.map(inOtherWords) : [])].join(' ').toLowerCase();
}

function summarize(items: readonly DamageTrace[], filter: DamageTraceFilter): DamageTraceSummary {
  const summary: DamageTraceSummary = {
    count: items.length,
    totalRaw: 0,
    totalPostMit: 0,
    totalFinalHp: 0,
    totalShieldAbsorbed: 0,
    totalVampHeal: 0,
    critCount: 0,
    killCount: 0,
    blockedOrMissedCount: 0,
    spanSec: 0,
    dps: 0,
    byType: { physical: 0, magical: 0, true: 0 },
  };
  // The infinities make the first trace set both ends. They are not read unless at least two
  // traces were kept, so they cannot reach the span.
  let earliest = Number.POSITIVE_INFINITY;
  let latest = Number.NEGATIVE_INFINITY;
  for (const trace of items) {
    earliest = Math.min(earliest, trace.timeSec);
    latest = Math.max(latest, trace.timeSec);
    summary.totalRaw += trace.rawAmount;
    summary.totalPostMit += trace.postMitigationDamage;
    summary.totalFinalHp += trace.finalHpDamage;
    summary.totalShieldAbsorbed += trace.shieldAbsorbed;
    for (const heal of trace.vampHeals) summary.totalVampHeal += heal.actualRestored;
    if (trace.isCrit) summary.critCount++;
    if (trace.killed) summary.killCount++;
    if (trace.outcome !== 'normal') summary.blockedOrMissedCount++;
    // Types are summed after mitigation, like totalPostMit, so the three entries add up to that
    // total and not to the health lost.
    summary.byType[trace.damageType] += trace.postMitigationDamage;
  }
  const { timeFromSec, timeToSec, recentWindowSec } = filter;
  // The span asked for wins over the one observed: both explicit bounds first, then the recent
  // window, then the distance between first and last trace. Three hits at 10, 12 and 14 s span 4
  // s, but a recent window of 10 makes it 10 even if its edges are quiet.
  if (timeFromSec != null && timeToSec != null) summary.spanSec = Math.max(0, timeToSec - timeFromSec);
  else if (recentWindowSec != null && recentWindowSec > 0) summary.spanSec = recentWindowSec;
  else if (items.length >= 2) summary.spanSec = latest - earliest;
  // A single hit has a span of 0, and a very short span would blow the rate up, so up to 0.05 s
  // the total itself is returned. 600 damage over 4 s gives 150; one hit of 100 gives 100.
  summary.dps = summary.spanSec > 0.05 ? summary.totalPostMit / summary.spanSec : summary.totalPostMit;
  return summary;
}

/** Equal values are ordered by trace id, in the direction of the sort. */
function traceOrder(filter: DamageTraceFilter): (a: DamageTrace, b: DamageTrace) => number {
  const direction = filter.sortDir === 'asc' ? 1 : -1;
  const value = sortValue(filter.sortBy);
  // The id difference counts only when the values differ by 0. Since the direction multiplies
  // both, descending order puts id 7 before id 4 at equal values.
  return (a, b) => direction * (value(a) - value(b) || a.id - b.id);
}

function sortValue(sortBy: DamageTraceSortKey): (trace: DamageTrace) => number {
  switch (sortBy) {
    case 'time':
      return (trace) => trace.timeSec;
    case 'finalHpDamage':
    case 'postMitigationDamage':
    case 'rawAmount':
    case 'shieldAbsorbed':
      return (trace) => trace[sortBy];
    case 'mitigationPct':
      // True damage has no resistance and sorts as 0, above hits that a negative resistance
      // amplified.
      return (trace) => trace.resistance?.mitigationPct ?? 0;
    default:
      // With every value equal, the order falls back to the trace ids.
      return () => 0;
  }
}
