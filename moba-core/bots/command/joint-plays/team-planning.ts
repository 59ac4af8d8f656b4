import type { CommanderTurn, CommittedOrder } from '#core/bots/command/commander-turn';
import { planBuffRaid } from '#core/bots/command/joint-plays/buff-raids';
import { callAmbush, callGank } from '#core/bots/command/joint-plays/roaming-calls';
import { watchSkirmishes } from '#core/bots/command/joint-plays/skirmish-watch';
import { planWards } from '#core/bots/command/joint-plays/ward-requests';

/**
 * Plans for several members: skirmishes to join, raids on enemy buffs, ganks, ambushes and wards. They are
 * written to the team's blackboard, where bots look for them.
 */
export function updateTeamBlackboard(turn: CommanderTurn, committed: CommittedOrder): void {
  watchSkirmishes(turn);
  // In the shrinking-ring mode, members stay together.
  if (turn.world.royaleZone) return;
  planBuffRaid(turn, committed);
  callGank(turn, committed);
  callAmbush(turn);
  planWards(turn);
}
