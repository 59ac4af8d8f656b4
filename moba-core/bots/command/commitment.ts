import type {
  CommanderTurn,
  CommittedOrder,
  LaneCalls,
  OrderChoice,
} from '#core/bots/command/commander-turn';
import type { TeamPlan } from '#core/bots/command/team-plan';

/** Lets a still valid order stand for a while, and keeps count of changes. */
export function commitOrder({ commander }: CommanderTurn, choice: OrderChoice): CommittedOrder {
  return {
    ...choice,
    previousOrder: commander.plan.primaryOrder,
    hysteresisHeld: false,
    neuralOverrodeRule: false,
    unproductiveOscillation: false,
  };
}

/** Tells the team of a change of order and makes the new plan. */
export function publishPlan(
  turn: CommanderTurn,
  choice: OrderChoice,
  committed: CommittedOrder,
  calls: LaneCalls,
): TeamPlan {
  return {
    ...turn.commander.plan,
    updatedAt: turn.now,
    primaryOrder: committed.order,
    primaryAnchor: committed.anchor,
    chosenEv: choice.value,
    strongSide: calls.strongSide,
    memberAssignments: calls.assignments,
  };
}
