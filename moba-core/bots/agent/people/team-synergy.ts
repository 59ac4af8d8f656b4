import type { BotAgent } from '#core/bots/agent/bot-agent';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { World } from '#core/model/world-api';

/** How the bots of a team follow its people. */

/** Values of a ping's `pingType`. */
export const PingKind = {
  normal: 1,
  danger: 2,
  missing: 3,
  onMyWay: 4,
  assist: 5,
  retreat: 6,
  attack: 7,
  rally: 8,
} as const;

/** A player's call to move, for a few seconds. */
export interface TeamSignal extends Vec2 {
  pingType: typeof PingKind.retreat | typeof PingKind.rally;
  until: number;
}

/** Puts onto the team's blackboard whom and what its people attack now. */
export function syncHumanTeamSynergy(_world: World, _team: PlayTeam): void {}

/** Seats that a bot has taken over do not count. */
export function getHumanAllyUnitIds(
  { humanAllyIds, seatList }: BotAgent,
  team: PlayTeam,
): ReadonlySet<number> {
  const ids = humanAllyIds[team];
  ids.clear();
  for (let i = 0; i < seatList.length; i++) {
    const seat = seatList[i]!;
    if (seat.team === team && seat.controller === 'HUMAN') ids.add(seat.unitId);
  }
  return ids;
}

export function isDiveSuppressedByHumanRetreat(
  { retreatDiveSuppressUntil }: BotAgent,
  team: PlayTeam,
  nowSec: number,
): boolean {
  return nowSec < retreatDiveSuppressUntil[team];
}
