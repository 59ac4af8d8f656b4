import type { BotArchetype } from '#core/heroes/profiles/bot-hero-profile';
import type { SeatRole } from '#core/model/systems';

/** The order in which bots take free lanes. */
export const LANE_FILL_ORDER: readonly SeatRole[] = ['mid', 'top', 'jungle', 'bot', 'support'];

/** By map: the positions in teams that are too small for all lanes. */
const SMALL_TEAMS: ReadonlyMap<string, readonly SeatRole[]> = new Map([
  ['classic_1v1', ['mid']],
  ['classic_3v3', ['top', 'jungle', 'bot']],
]);

/** The positions of a team on this map, in the order in which bots take them. */
export function teamLanesOn(mapId: string): readonly SeatRole[] {
  return SMALL_TEAMS.get(mapId) ?? LANE_FILL_ORDER;
}

/** On the bridge all share one lane, and nobody has a place of his own. */
export function hasLaneRoles(modeId: string): boolean {
  return modeId !== 'aram';
}

/** Whether one hero of a team leaves the minions to a teammate. */
export function hasSupports(modeId: string, mapId: string): boolean {
  return hasLaneRoles(modeId) && teamLanesOn(mapId).includes('support');
}

/** The requested lane, or its replacement on maps that do not have it. */
export function laneOn(mapId: string, wish: SeatRole): SeatRole {
  const lanes = teamLanesOn(mapId);
  return lanes.includes(wish) ? wish : lanes.at(-1)!;
}

export const ROLE_LANE_PREFERENCES: Readonly<Record<BotArchetype, readonly SeatRole[]>> = {
  tank: ['top', 'jungle', 'support'],
  fighter: ['top', 'jungle', 'mid'],
  assassin: ['jungle', 'mid', 'top'],
  mage: ['mid', 'support', 'top'],
  marksman: ['bot', 'mid', 'top'],
  support: ['support', 'mid', 'top'],
};

const SPELL_BY_LANE: Readonly<Record<SeatRole, string>> = {
  top: 's_tp',
  jungle: 's_smite',
  mid: 's_ignite',
  bot: 's_heal',
  support: 's_exhaust',
};

export function defaultSpellsForLane(lane: SeatRole, isSnowballMode = false): [string, string] {
  return [isSnowballMode ? 's_snowball' : SPELL_BY_LANE[lane], 's_flash'];
}

const TELLING_LANES: readonly SeatRole[] = ['jungle', 'top', 'support', 'bot'];

/** The lane suggested by a choice of spells, if any. */
export function laneOfSpells(spells: readonly string[]): SeatRole | undefined {
  return TELLING_LANES.find((lane) => spells.includes(SPELL_BY_LANE[lane]));
}
