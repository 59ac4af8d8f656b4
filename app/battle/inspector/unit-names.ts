/*
 * Turns the keys that units carry in the match into names a player can read, in two stages. The
 * payload is first copied with keys replaced by Chinese names, through tables built once when the
 * module loads. On display, a name found in those tables is translated, and any other name is left
 * to unitName.
 */
import { unitName } from '#app/battle/hud/hud-texts';
import { LANE_NAMES_ZH, MINION_NAMES_ZH } from '#core/lanes/commander/commander-texts';
import { TURRET_NAMES_ZH } from '#core/match-facts/objective-narration';
import type { PlayTeam, Team } from '#core/model/basics';
import type { CombatDebugPayload, DamageTrace } from '#core/model/damage-trace';
import type { UnitStatExplanation } from '#core/model/unit-stats';
import { translate } from '#shared/text/translate';
import { DRAGON_WIRE_IDS } from '#shared/wire/template-ids';
import { MONSTER_TEMPLATE_VISUALS } from '#shared/wire/template-visuals';

/**
 * Makes one pair of key and name for each lane, with the lane's name in front.
 */
const inEachLane = (key: (lane: string) => string, name: string) =>
  Object.entries(LANE_NAMES_ZH).map(([lane, laneName]) => [key(lane), laneName + name] as const);
/**
 * For a lane with the key "top", tw_LANE_1 yields tw_top_1_b and tw_top_1_r, both with the same
 * name.
 */
const ofBothTeams = (key: string, name: string) =>
  ['b', 'r'].flatMap((team) => inEachLane((lane) => `${key.replace('LANE', lane)}_${team}`, name));

/**
 * These keys hold no team, so blue and red need separate maps; in a single one the later team
 * would overwrite the earlier.
 */
const minionsOf = (team: PlayTeam) =>
  Object.entries(MINION_NAMES_ZH[team]).flatMap(([type, name]) =>
    inEachLane((lane) => `${type}_${lane}`, name),
  );

/** In the match, many units have only a key such as "cannon_top" for a name. */
const MINIONS_BY_KEY = { blue: new Map(minionsOf('blue')), red: new Map(minionsOf('red')) };
/**
 * The last entry maps a name to itself, which changes nothing in the payload but puts the name
 * into GIVEN_NAMES and so makes it translatable. The value of each dragon element serves as an
 * index into the visuals; an index without a visual would throw on loading.
 */
const NAMES_BY_KEY: ReadonlyMap<string, string> = new Map([
  ...ofBothTeams('tw_LANE_1', TURRET_NAMES_ZH.T1),
  ...ofBothTeams('tw_LANE_2', TURRET_NAMES_ZH.T2),
  ...ofBothTeams('tw_LANE_3', TURRET_NAMES_ZH.T3),
  ...ofBothTeams('inh_LANE', '高地水晶'),
  ...['a_b', 'b_b', 'a_r', 'b_r'].map((place) => [`tw_nex_${place}`, TURRET_NAMES_ZH.nexus] as const),
  ['nexus_blue', '水晶枢纽'],
  ['nexus_red', '水晶枢纽'],
  ['ward_stealth', '隐形守卫'],
  ['ward_control', '控制守卫'],
  ['ward_farsight', '远见守卫'],
  ...Object.entries(DRAGON_WIRE_IDS).map(
    ([element, index]) => [`元素灵龙(${element})`, MONSTER_TEMPLATE_VISUALS[index]!.nameZh] as const,
  ),
  ['裂隙先锋(攻城)', '攻城先锋'],
  ['环境', '环境'],
]);

const GIVEN_NAMES: ReadonlySet<string> = new Set(
  [NAMES_BY_KEY, MINIONS_BY_KEY.blue, MINIONS_BY_KEY.red].flatMap((names) => [...names.values()]),
);

/** Returns the name of a unit in the current language. */
export function inspectedName(name: string): string {
  return GIVEN_NAMES.has(name) ? translate(name) : unitName(name);
}

function readable(name: string, team: DamageTrace['sourceTeam']): string {
  // Any team other than red is looked up among the blue minions. A name found in neither table is
  // returned unchanged.
  return MINIONS_BY_KEY[team === 'red' ? 'red' : 'blue'].get(name) ?? NAMES_BY_KEY.get(name) ?? name;
}

const named = <Unit extends { name: string; team: Team }>(unit: Unit): Unit => ({
  ...unit,
  name: readable(unit.name, unit.team),
});
const allNamed = (units: Record<string, UnitStatExplanation>) =>
  Object.fromEntries(Object.entries(units).map(([key, unit]) => [key, named(unit)]));

/**
 * Returns new objects and leaves the given payload as it was.
 */
export function withReadableNames(payload: CombatDebugPayload): CombatDebugPayload {
  return {
    ...payload,
    units: payload.units.map(named),
    liveBreakdowns: allNamed(payload.liveBreakdowns),
    statSnapshots: allNamed(payload.statSnapshots),
    traces: payload.traces.map((trace) => {
      // Needed twice below. The label is searched for the raw name, since it was put together with
      // that one; replace changes the first occurrence and leaves a label without it untouched.
      const sourceName = readable(trace.sourceName, trace.sourceTeam);
      return {
        ...trace,
        sourceName,
        // The label of a hit without a name of its own contains that of its source.
        sourceLabel: trace.sourceLabel.replace(trace.sourceName, sourceName),
        targetName: readable(trace.targetName, trace.targetTeam),
      };
    }),
  };
}
