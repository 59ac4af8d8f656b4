import type { CommanderTurn, CommittedOrder } from '#core/bots/command/commander-turn';

/**
 * Plans that several members carry out together: skirmishes to join, raids on enemy buffs, whom to focus. They go
 * onto the team's blackboard; without them nobody joins a fight or raids.
 */
export function updateTeamBlackboard(_turn: CommanderTurn, _committed: CommittedOrder): void {}
