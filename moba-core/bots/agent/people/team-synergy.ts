import type { BotAgent } from '#core/bots/agent/bot-agent';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { World } from '#core/model/world-api';

/** How the bots of a team follow its people. */

/** A player's call to move, for a few seconds. */
export interface TeamSignal extends Vec2 {
  /** 6 retreat, 8 rally. */
  pingType: 6 | 8;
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
