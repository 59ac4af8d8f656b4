import { randomInt } from 'node:crypto';
import { ONLINE_BOT_NAMES } from '#battle/host/bot-names';
import type { PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import { teamLanesOn } from '#shared/lanes/lane-defaults';
import { hasChosenLanes, USUAL_LANE_WISHES } from '#shared/lanes/lane-wishes';
import { modeIdFromMatchInfo } from '#shared/lobby/match-modes';
import { spellsForLane } from '#shared/lobby/mode-spells';
import type { GameModeDef } from '#shared/matchmaking/game-modes';
import type { Player, Seat } from './lobby';
import { ALL_HEROES, profileOf } from './profiles';

export const SIDES: readonly PlayTeam[] = ['blue', 'red'];

const FULL_TEAM = 5;

/** In the royale mode, all squads play as two full teams. */
export function teamSizeOf({ teams, teamSize }: GameModeDef): number {
  return teams === 2 ? teamSize : FULL_TEAM;
}

/** Both teams, blue first. Seats without a player get bots. */
export function seatTeams(mode: GameModeDef, teams: Record<PlayTeam, readonly Player[]>): Seat[] {
  return SIDES.flatMap((side) =>
    assignLanes(mode, teams[side]).map((lane, index): Seat => {
      const player = teams[side][index];
      if (!player) return { ...botAt(side, index), side, lane, isBot: true, rank: null };
      const { name, avatarHeroId, rank } = profileOf(player);
      return { player, playerId: `r_${player.roleId}`, name, avatarHeroId, side, lane, isBot: false, rank };
    }),
  );
}

export function usualSpells({ mapMode, ruleset }: GameModeDef, lane: SeatRole): string[] {
  // All custom rooms share one mode id, so only their map and rules tell which spells they allow.
  return spellsForLane(modeIdFromMatchInfo(mapMode, ruleset), lane);
}

export function shuffled<Item>(items: readonly Item[]): Item[] {
  const rest = [...items];
  return items.map(() => rest.splice(randomInt(rest.length), 1)[0]!);
}

/**
 * Assigns a lane to each seat. The first choices of all players are considered before any second ones. Whoever has chosen
 * nothing leaves his lane to a mate who would get none of his own, if the other usual one is free.
 */
function assignLanes(mode: GameModeDef, people: readonly Player[]): SeatRole[] {
  // The jungle comes last, so that a bot goes there rather than somebody who hasn't asked for it.
  const played = teamLanesOn(mode.mapId).toSorted((a, b) => Number(a === 'jungle') - Number(b === 'jungle'));
  const free = Array.from({ length: teamSizeOf(mode) }, (_, seat) => played[seat % played.length]!);
  const lanes: (SeatRole | undefined)[] = free.map(() => undefined);
  for (const wish of [0, 1]) {
    for (const [seat, player] of people.entries()) {
      const wished = free.indexOf(player.lanes[wish]!);
      if (wished !== -1) lanes[seat] ??= free.splice(wished, 1)[0];
    }
  }
  for (const [seat, player] of people.entries()) {
    const mate = people.findIndex(
      (one, place) => !hasChosenLanes(one.lanes) && player.lanes.includes(lanes[place]!),
    );
    const other = free.findIndex((lane) => USUAL_LANE_WISHES.includes(lane));
    if (!lanes[seat] && mate !== -1 && other !== -1)
      [lanes[seat], lanes[mate]] = [lanes[mate], free.splice(other, 1)[0]];
  }
  return lanes.map((lane) => lane ?? free.shift()!);
}

function botAt(side: PlayTeam, index: number) {
  const avatarHeroId = ALL_HEROES[randomInt(ALL_HEROES.length)]!;
  return { playerId: `${side}_ai_${index}`, name: ONLINE_BOT_NAMES[side][index]!, avatarHeroId };
}
