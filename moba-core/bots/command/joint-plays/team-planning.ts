import type { CommanderTurn, CommittedOrder } from '#core/bots/command/commander-turn';
import { planBuffRaid } from '#core/bots/command/joint-plays/buff-raids';
import { callAmbush, callGank } from '#core/bots/command/joint-plays/roaming-calls';
import { watchSkirmishes } from '#core/bots/command/joint-plays/skirmish-watch';
import { planWards } from '#core/bots/command/joint-plays/ward-requests';

/**
 * Plans that several members carry out together: skirmishes to join, raids on enemy buffs, ganks, ambushes and
 * wards. They go onto the team's blackboard; without them nobody joins a fight or raids.
 */
export function updateTeamBlackboard(turn: CommanderTurn, committed: CommittedOrder): void {
  watchSkirmishes(turn);
  // Nobody leaves the others while the ring closes.
  if (turn.world.royaleZone) return;
  planBuffRaid(turn, committed);
  callGank(turn, committed);
  callAmbush(turn);
  planWards(turn);
}
