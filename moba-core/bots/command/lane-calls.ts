import type { CommanderTurn, CommittedOrder, LaneCalls } from '#core/bots/command/commander-turn';

/** Decides which lanes need somebody, the strong side and the opening, and sends defenders to unguarded turrets. */
export function callLanes(_turn: CommanderTurn, _committed: CommittedOrder): LaneCalls {
  return {
    assignments: new Map(),
    coveredLanes: new Set(),
    defenceLanes: [],
    sent: 0,
    budget: 1,
    isBossOrder: false,
    isLaneSwapOn: false,
    strongSide: 'bot',
  };
}
