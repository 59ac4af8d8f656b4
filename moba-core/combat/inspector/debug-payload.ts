/*
 * Builds the next update for the analysis panel from the stored traces and the current state of
 * the world. The request carries the receiver's progress: the last trace id it has, the snapshot
 * keys sent so far and a signature for each unit. The key set and the signature map are changed
 * here while the payload is built, so the caller must pass the same two objects again next time,
 * along with the returned latestTraceId. A full sync empties both and starts from the oldest
 * stored trace.
 */
import { getShieldTotal } from '#core/combat/heals-and-shields';
import type { UnitKind } from '#core/model/basics';
import type {
  CombatDebugPayload,
  CombatDebugPayloadRequest,
  CombatDebugUnitRow,
  DamageTrace,
} from '#core/model/damage-trace';
import type { Unit } from '#core/model/unit';
import type { UnitStatExplanation } from '#core/model/unit-stats';
import type { World } from '#core/model/world-api';

/** The part of the collector that a payload needs. */
export interface CombatDebugStore {
  world: Pick<World, 'tick' | 'timeSec' | 'getUnits' | 'getUnit' | 'explainUnitStats'>;
  traces: readonly DamageTrace[];
  statSnapshots: ReadonlyMap<string, UnitStatExplanation>;
}

/** Rows of the panel's unit list; kinds that are not named come last. */
const KIND_ORDER: readonly UnitKind[] = [
  'hero',
  'monster',
  'turret',
  'inhibitor',
  'nexus',
  'summon',
  'minion',
];
/**
 * Must stay above the last index of KIND_ORDER, which is 6.
 */
const RANK_OF_OTHERS = 9;

export function buildCombatDebugPayload(
  store: CombatDebugStore,
  request: CombatDebugPayloadRequest,
): { latestTraceId: number; payload: CombatDebugPayload } {
  const { world } = store;
  const isFullSync = request.fullSync === true;
  const since = isFullSync ? 0 : (request.sinceTraceId ?? 0);
  if (isFullSync) {
    request.sentSnapshotKeys?.clear();
    request.sentLiveSignatures?.clear();
  }
  const traces = store.traces.slice(since > 0 ? indexAfterTrace(store.traces, since) : 0);
  // Ids of 0 or below mean no unit and are dropped; the set also removes a local hero that is
  // inspected as well.
  const inspected = new Set([request.localHeroId, ...(request.inspectUnitIds ?? [])].filter((id) => id > 0));

  const liveBreakdowns: Record<number, UnitStatExplanation> = {};
  // The signature is stored only once an explanation exists, so a unit without one is tried again
  // next time. Without a signature map, the unit is explained on each call.
  const explainLive = (unit: Unit) => {
    const signature = liveSignature(unit, world.timeSec);
    if (request.sentLiveSignatures?.get(unit.id) === signature) return;
    const explanation = world.explainUnitStats(unit);
    if (!explanation) return;
    request.sentLiveSignatures?.set(unit.id, signature);
    liveBreakdowns[unit.id] = explanation;
  };
  const units = world.getUnits().filter(isListed);
  // The deletion has to come first in the condition: after a hero test that already succeeds it
  // would be skipped, and the hero would be visited again below.
  for (const unit of units) {
    // Whatever remains in `inspected` has no row yet: wards and dead units that are not heroes.
    if (inspected.delete(unit.id) || unit.kind === 'hero') explainLive(unit);
  }
  for (const id of inspected) {
    const unit = world.getUnit(id);
    if (unit) explainLive(unit);
  }

  // With no stored traces, latestTraceId stays at the requested id, so clearing the history does
  // not move the receiver back to 0.
  return {
    latestTraceId: store.traces[store.traces.length - 1]?.id ?? since,
    payload: {
      tick: world.tick,
      timeSec: world.timeSec,
      localHeroId: request.localHeroId,
      ...(isFullSync ? { fullSync: true } : undefined),
      traces,
      statSnapshots: collectSnapshots(store, traces, request.sentSnapshotKeys),
      liveBreakdowns,
      units: units.map(unitRow).sort(compareRows),
    },
  };
}

/** Index of the first trace newer than the id; traces are sorted by id. */
export function indexAfterTrace(traces: readonly DamageTrace[], traceId: number): number {
  // Searches from the end because new traces sit there. For ids 3, 5 and 8, id 5 gives index 2 and
  // id 8 gives 3, the length. The id itself may already have been trimmed away.
  let index = traces.length;
  while (index > 0 && traces[index - 1]!.id > traceId) index--;
  return index;
}

/** Every stored explanation that the traces refer to and the receiver does not have yet. */
function collectSnapshots(
  store: CombatDebugStore,
  traces: readonly DamageTrace[],
  sentKeys = new Set<string>(),
): Record<string, UnitStatExplanation> {
  const snapshots: Record<string, UnitStatExplanation> = {};
  for (const trace of traces) {
    for (const key of [trace.attackerBreakdownKey, trace.targetBreakdownKey]) {
      // Also prevents repeats within one payload, as keys are added below. A key without a stored
      // snapshot is not marked as sent and can still follow later.
      if (key === undefined || sentKeys.has(key)) continue;
      const snapshot = store.statSnapshots.get(key);
      if (!snapshot) continue;
      snapshots[key] = snapshot;
      sentKeys.add(key);
    }
  }
  return snapshots;
}

/** Changes whenever something shown in the panel changes for this unit. */
function liveSignature(unit: Unit, timeSec: number): string {
  const shields = `${unit.shields.length}:${Math.round(getShieldTotal(unit, timeSec))}`;
  const { statRevision, alive, hp, mp, buffs, ccs } = unit;
  // Rounding keeps tiny changes from causing an update: 500.2 and 500.4 health both give 500. A
  // result looks like "12|1|500|300|1:80|2|0".
  return [
    statRevision,
    alive ? 1 : 0,
    Math.round(hp),
    Math.round(mp),
    shields,
    buffs.length,
    ccs.length,
  ].join('|');
}

/**
 * Dead heroes keep their row, while other units lose theirs on death.
 */
function isListed(unit: Unit): boolean {
  return unit.kind !== 'flag' && unit.kind !== 'ward' && (unit.alive || unit.kind === 'hero');
}

function unitRow(unit: Unit): CombatDebugUnitRow {
  const { id, name, kind, team, heroId, level, alive, hp, stats, statRevision } = unit;
  const { maxHp, ad, ap, armor, mr } = stats;
  return {
    id,
    name,
    kind,
    team,
    ...(heroId === undefined ? undefined : { heroId }),
    level,
    alive,
    hp,
    maxHp,
    ad,
    ap,
    armor,
    mr,
    statRevision,
  };
}

function compareRows(a: CombatDebugUnitRow, b: CombatDebugUnitRow): number {
  const byKind = kindRank(a.kind) - kindRank(b.kind);
  if (byKind !== 0) return byKind;
  // Teams are compared as text; the id then settles the order within a team.
  if (a.team !== b.team) return a.team < b.team ? -1 : 1;
  return a.id - b.id;
}

function kindRank(kind: UnitKind): number {
  const rank = KIND_ORDER.indexOf(kind);
  // indexOf gives -1 for an unnamed kind, which would otherwise sort it to the top.
  return rank < 0 ? RANK_OF_OTHERS : rank;
}
