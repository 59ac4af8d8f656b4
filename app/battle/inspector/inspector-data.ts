import type { CombatDebugPayload, CombatDebugUnitRow, DamageTrace } from '#core/model/damage-trace';
import type { ExplainedShield, UnitStatExplanation } from '#core/model/unit-stats';

type Explanations = Readonly<Record<string, UnitStatExplanation>>;

/** All data received from the match host. The object is replaced with every change. */
export interface CombatInspectorData {
  matchTimeSec: number;
  units: readonly CombatDebugUnitRow[];
  /** Keyed by unit id. */
  liveBreakdowns: Explanations;
  traces: readonly DamageTrace[];
  /** Keyed by the ids used in traces. */
  statSnapshots: Explanations;
}

export const NO_DATA: CombatInspectorData = {
  matchTimeSec: 0,
  units: [],
  liveBreakdowns: {},
  traces: [],
  statSnapshots: {},
};

const KEPT_TRACES = 1500;
const TRIM_ABOVE = 1600;

/** Returns the same record if nothing has changed, so that nothing is redrawn. */
export function mergePayload(before: CombatInspectorData, payload: CombatDebugPayload): CombatInspectorData {
  const held = payload.fullSync ? NO_DATA : before;
  const merged: CombatInspectorData = {
    matchTimeSec: Math.abs(payload.timeSec - held.matchTimeSec) > 0.1 ? payload.timeSec : held.matchTimeSec,
    units: JSON.stringify(payload.units) === JSON.stringify(held.units) ? held.units : payload.units,
    liveBreakdowns: laidOver(held.liveBreakdowns, payload.liveBreakdowns),
    traces: payload.traces.length > 0 ? [...held.traces, ...payload.traces] : held.traces,
    statSnapshots: laidOver(held.statSnapshots, payload.statSnapshots),
  };
  if (Object.entries(merged).every(([key, value]) => value === held[key as keyof CombatInspectorData]))
    return held;
  merged.matchTimeSec = payload.timeSec;
  if (merged.traces.length <= TRIM_ABOVE) return merged;
  const traces = merged.traces.slice(-KEPT_TRACES);
  return { ...merged, traces, statSnapshots: keepReferencedSnapshots(merged.statSnapshots, traces) };
}

function laidOver(held: Explanations, newer: Explanations): Explanations {
  return Object.keys(newer).length > 0 ? { ...held, ...newer } : held;
}

export function keepReferencedSnapshots(
  snapshots: Explanations,
  traces: readonly DamageTrace[],
): Explanations {
  const keys = new Set(traces.flatMap((trace) => [trace.attackerBreakdownKey, trace.targetBreakdownKey]));
  return Object.fromEntries(Object.entries(snapshots).filter(([key]) => keys.has(key)));
}

/** Attacker and defender of a hit. Each may be unknown. */
export interface HitSides {
  attacker: UnitStatExplanation | undefined;
  defender: UnitStatExplanation | undefined;
}

type HeldHits = Pick<CombatInspectorData, 'statSnapshots' | 'liveBreakdowns' | 'traces'>;

/** The stats at the time of the hit. If they were not recorded, the current ones. */
export function sidesOf(trace: DamageTrace, { statSnapshots, liveBreakdowns, traces }: HeldHits): HitSides {
  const defender = statSnapshots[trace.targetBreakdownKey ?? ''] ?? liveBreakdowns[trace.targetId];
  return {
    attacker: statSnapshots[trace.attackerBreakdownKey ?? ''] ?? liveBreakdowns[trace.sourceId],
    defender: defender && { ...defender, shields: shieldsLeft(trace, defender.shields, traces) },
  };
}

/** Hits that follow each other closely share a snapshot, which has the shields as the first hit met them. */
function shieldsLeft(
  { id, targetBreakdownKey }: DamageTrace,
  shields: readonly ExplainedShield[],
  traces: readonly DamageTrace[],
): ExplainedShield[] {
  const left = new Map(
    traces
      .filter((earlier) => earlier.id < id && earlier.targetBreakdownKey === targetBreakdownKey)
      .flatMap(({ shieldDetails }) => shieldDetails.map((used) => [used.shieldId, used.afterAmount])),
  );
  return shields.map((shield) => ({ ...shield, amount: left.get(shield.id) ?? shield.amount }));
}

export interface KnownUnit {
  id: number;
  name: string;
  team: DamageTrace['sourceTeam'];
  kind: DamageTrace['sourceKind'];
}

/** All units of the match, including those that only appear in traces. */
export function knownUnits(units: readonly KnownUnit[], traces: readonly DamageTrace[]): KnownUnit[] {
  const known = new Map(units.map((unit) => [unit.id, unit]));
  for (const {
    sourceId,
    sourceName,
    sourceTeam,
    sourceKind,
    targetId,
    targetName,
    targetTeam,
    targetKind,
  } of traces) {
    if (sourceId > 0 && !known.has(sourceId))
      known.set(sourceId, { id: sourceId, name: sourceName, team: sourceTeam, kind: sourceKind });
    if (targetId > 0 && !known.has(targetId))
      known.set(targetId, { id: targetId, name: targetName, team: targetTeam, kind: targetKind });
  }
  return [...known.values()];
}
