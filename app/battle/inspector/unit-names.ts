import { MINION_NAMES } from '#battle/client/entity-view';
import { LANE_NAMES_ZH } from '#core/lanes/commander/commander-texts';
import type { CombatDebugPayload } from '#core/model/damage-trace';
import type { UnitStatExplanation } from '#core/model/unit-stats';

/** The match knows soldiers and wards only by keys, such as "cannon_top". */
const NAMES_BY_KEY: ReadonlyMap<string, string> = new Map([
  ...Object.entries(MINION_NAMES).flatMap(([type, name]) =>
    Object.entries(LANE_NAMES_ZH).map(([lane, laneName]) => [`${type}_${lane}`, laneName + name] as const),
  ),
  ['ward_stealth', '隐形守卫'],
  ['ward_control', '控制守卫'],
  ['ward_farsight', '远见守卫'],
]);

const readable = (name: string) => NAMES_BY_KEY.get(name) ?? name;
const named = <Unit extends { name: string }>(unit: Unit): Unit => ({ ...unit, name: readable(unit.name) });
const allNamed = (units: Record<string, UnitStatExplanation>) =>
  Object.fromEntries(Object.entries(units).map(([key, unit]) => [key, named(unit)]));

export function withReadableNames(payload: CombatDebugPayload): CombatDebugPayload {
  return {
    ...payload,
    units: payload.units.map(named),
    liveBreakdowns: allNamed(payload.liveBreakdowns),
    statSnapshots: allNamed(payload.statSnapshots),
    traces: payload.traces.map((trace) => ({
      ...trace,
      sourceName: readable(trace.sourceName),
      targetName: readable(trace.targetName),
    })),
  };
}
