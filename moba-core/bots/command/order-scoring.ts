import type { CommanderTurn, OrderChoice } from '#core/bots/command/commander-turn';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import type { LaneId, Vec2 } from '#core/model/basics';

export interface OrderCandidateOptions {
  immuneToNoise?: boolean;
  turn?: boolean;
  bait?: boolean;
  pullOff?: boolean;
  /** "top" when absent. */
  tradeLane?: LaneId;
}

/** Keeps the best order of one decision, with its runner-up. */
export class OrderScoring {
  readonly turn: CommanderTurn;
  best: OrderChoice | undefined;

  constructor(turn: CommanderTurn) {
    this.turn = turn;
  }

  /** Scores a candidate of the rules. The slot is the number of the rule: it seeds that rule's noise. */
  considerOrder(
    _order: MacroOrder,
    _utility: number,
    _anchor: Vec2,
    _slot: number,
    _options: OrderCandidateOptions = {},
  ): void {}
}
