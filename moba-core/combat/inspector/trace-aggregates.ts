/*
 * Condenses a list of damage traces into tables by source, target, skill and pair, plus a bucketed
 * strip of damage over time. One pass adds each trace to four rows, which are created on first
 * sight. Mitigation shares are worked out only after that pass, because they are ratios of
 * finished sums, and the rows are sorted last. The time buckets are filled separately from the
 * same traces and may leave out old ones, so their sum can be smaller than that of the tables.
 */
import type { DamageByType } from '#core/combat/inspector/trace-filter';
import { mitigatedAmount, postCritAmount } from '#core/combat/inspector/trace-filter';
import type { DamageType, Team, UnitKind } from '#core/model/basics';
import type { DamageSourceTag, DamageTrace } from '#core/model/damage-trace';

export interface DamageTraceAggregates {
  bySource: DamageTraceUnitRow[];
  byTarget: DamageTraceUnitRow[];
  bySkill: DamageTraceSkillRow[];
  byPair: DamageTracePairRow[];
  timelineBuckets: DamageTraceBucket[];
  bucketStepSec: number;
}

/** What a number of hits did together. */
export interface DamageTotals {
  hits: number;
  crits: number;
  kills: number;
  totalRaw: number;
  totalPostCrit: number;
  totalPostMit: number;
  totalFinalHp: number;
  totalShieldAbsorbed: number;
  totalMitigated: number;
  /**
   * Damage after mitigation, split by damage type.
   */
  byType: DamageByType;
}

export interface DamageTraceUnitRow extends DamageTotals {
  id: number;
  name: string;
  team: Team | 'environment';
  kind: UnitKind | 'environment';
  /** Negative when amplifiers outweigh what was mitigated. */
  mitigationPct: number;
}

export interface DamageTraceSkillRow extends DamageTotals {
  /**
   * Label and damage type joined by '|', so one skill that deals two types has two rows.
   */
  key: string;
  label: string;
  sourceTag: DamageSourceTag;
  damageType: DamageType;
}

export interface DamageTracePairRow extends DamageTotals {
  key: string;
  sourceId: number;
  sourceName: string;
  sourceTeam: Team | 'environment';
  targetId: number;
  targetName: string;
  targetTeam: Team;
  mitigationPct: number;
}

export interface DamageTraceBucket {
  startSec: number;
  endSec: number;
  physical: number;
  magical: number;
  trueDmg: number;
  total: number;
  hits: number;
}

/**
 * Bounds the length of the strip; when a fight needs more, the oldest buckets go.
 */
const MAX_BUCKETS = 48;

/** Who hurt whom and with what, hardest first, and a coarse strip of damage over time. */
export function aggregateDamageTraces(traces: readonly DamageTrace[]): DamageTraceAggregates {
  const sources = new Map<number, DamageTraceUnitRow>();
  const targets = new Map<number, DamageTraceUnitRow>();
  const skills = new Map<string, DamageTraceSkillRow>();
  const pairs = new Map<string, DamageTracePairRow>();
  for (const trace of traces) {
    const { sourceId, sourceName, sourceTeam, sourceKind, sourceLabel, damageType } = trace;
    const { targetId, targetName, targetTeam, targetKind } = trace;
    // The source is not part of the key: equally labelled hits of different units share a row, and
    // its tag is that of the first trace.
    const skillKey = `${sourceLabel}|${damageType}`;
    // Directed, so hits from 1 to 2 and hits from 2 to 1 are separate pairs.
    const pairKey = `${sourceId}->${targetId}`;
    // The trace counts once in each table. Names, teams and kinds come from the first trace that
    // created the row; later traces only change the totals.
    for (const row of [
      rowOf(sources, sourceId, () => newUnitRow(sourceId, sourceName, sourceTeam, sourceKind)),
      rowOf(targets, targetId, () => newUnitRow(targetId, targetName, targetTeam, targetKind)),
      rowOf(skills, skillKey, () => newSkillRow(skillKey, trace)),
      rowOf(pairs, pairKey, () => newPairRow(pairKey, trace)),
    ])
      addToTotals(row, trace);
  }
  // Taken from the sums, so large hits weigh more: 200 before and 180 after mitigation give 0.1.
  // The small threshold avoids dividing by zero. Skill rows have no such field.
  for (const row of [...sources.values(), ...targets.values(), ...pairs.values()]) {
    row.mitigationPct =
      row.totalPostCrit > 0.000001 ? (row.totalPostCrit - row.totalPostMit) / row.totalPostCrit : 0;
  }
  // Targets are ranked by damage before mitigation, so one that blocks a great deal still ranks
  // high; the other tables go by damage after it.
  return {
    bySource: sortedBy(sources, (row) => row.totalPostMit),
    byTarget: sortedBy(targets, (row) => row.totalPostCrit),
    bySkill: sortedBy(skills, (row) => row.totalPostMit),
    byPair: sortedBy(pairs, (row) => row.totalPostMit),
    ...fillBuckets(traces),
  };
}

/** Returns the row of a key, creating it at the end if it is new. */
export function rowOf<Key, Row>(rows: Map<Key, Row>, key: Key, create: () => Row): Row {
  let row = rows.get(key);
  if (row === undefined) {
    row = create();
    rows.set(key, row);
  }
  return row;
}

/** Largest first; equal rows keep the order in which they were created. */
export function sortedBy<Row>(rows: Map<unknown, Row>, value: (row: Row) => number): Row[] {
  return [...rows.values()].sort((a, b) => value(b) - value(a));
}

function newUnitRow(
  id: number,
  name: string,
  team: Team | 'environment',
  kind: UnitKind | 'environment',
): DamageTraceUnitRow {
  return { id, name, team, kind, ...emptyTotals(), mitigationPct: 0 };
}

/**
 * Builds a new object on each call, byType included, because addToTotals changes rows in place and
 * shared totals would mix.
 */
export function emptyTotals(): DamageTotals {
  return {
    hits: 0,
    crits: 0,
    kills: 0,
    totalRaw: 0,
    totalPostCrit: 0,
    totalPostMit: 0,
    totalFinalHp: 0,
    totalShieldAbsorbed: 0,
    totalMitigated: 0,
    byType: { physical: 0, magical: 0, true: 0 },
  };
}

export function addToTotals(row: DamageTotals, trace: DamageTrace): void {
  row.hits++;
  if (trace.isCrit) row.crits++;
  if (trace.killed) row.kills++;
  row.totalRaw += trace.rawAmount;
  row.totalPostCrit += postCritAmount(trace);
  row.totalPostMit += trace.postMitigationDamage;
  row.totalFinalHp += trace.finalHpDamage;
  row.totalShieldAbsorbed += trace.shieldAbsorbed;
  row.totalMitigated += mitigatedAmount(trace);
  row.byType[trace.damageType] += trace.postMitigationDamage;
}

function newSkillRow(key: string, trace: DamageTrace): DamageTraceSkillRow {
  const { sourceLabel: label, sourceKindTag: sourceTag, damageType } = trace;
  return { key, label, sourceTag, damageType, ...emptyTotals() };
}

function newPairRow(key: string, trace: DamageTrace): DamageTracePairRow {
  const { sourceId, sourceName, sourceTeam, targetId, targetName, targetTeam } = trace;
  const pair = { sourceId, sourceName, sourceTeam, targetId, targetName, targetTeam };
  return { key, ...pair, ...emptyTotals(), mitigationPct: 0 };
}

/**
 * The last bucket ends at the latest trace; older traces that would need more buckets than allowed are left
 * out.
 */
function fillBuckets(
  traces: readonly DamageTrace[],
): Pick<DamageTraceAggregates, 'timelineBuckets' | 'bucketStepSec'> {
  // Without traces the earliest and latest times would stay infinite and no bucket could be
  // computed.
  if (traces.length === 0) return { timelineBuckets: [], bucketStepSec: 1 };
  let earliest = Number.POSITIVE_INFINITY;
  let latest = Number.NEGATIVE_INFINITY;
  for (const trace of traces) {
    earliest = Math.min(earliest, trace.timeSec);
    latest = Math.max(latest, trace.timeSec);
  }
  const step = bucketStep(latest - earliest);
  // Buckets lie on multiples of the step, not on the first trace. For times 0 and 500 the step is
  // 10 and the last index 50; 51 buckets would be needed, 48 are kept, and the first index is 3,
  // which starts at 30 s.
  const last = Math.floor(latest / step);
  const count = Math.min(MAX_BUCKETS, last - Math.floor(earliest / step) + 1);
  const first = last - count + 1;
  const buckets = Array.from({ length: count }, (_, k) => ({
    startSec: (first + k) * step,
    endSec: (first + k) * step + step,
    physical: 0,
    magical: 0,
    trueDmg: 0,
    total: 0,
    hits: 0,
  }));
  for (const trace of traces) {
    const bucket = buckets[Math.floor(trace.timeSec / step) - first];
    // A trace older than the first bucket gets a negative index, finds nothing and is skipped.
    if (bucket === undefined) continue;
    bucket.hits++;
    bucket.total += trace.postMitigationDamage;
    // The bucket field for true damage is called trueDmg, while the other two types match their
    // field names.
    bucket[trace.damageType === 'true' ? 'trueDmg' : trace.damageType] += trace.postMitigationDamage;
  }
  return { timelineBuckets: buckets, bucketStepSec: step };
}

/**
 * The limits are inclusive. Up to 180 s the strip holds every trace, as steps of 5 s need at most
 * 37 buckets; a span of 600 s would need 61 and loses its oldest part.
 */
function bucketStep(spanSec: number): number {
  if (spanSec <= 24) return 1;
  if (spanSec <= 60) return 2;
  if (spanSec <= 180) return 5;
  if (spanSec <= 600) return 10;
  return 30;
}
