/**
 * What a whole team does; some orders are only given to single members. The position in this list is the
 * order's index in the neural network's output, so new orders must be added at the end.
 */
export const MACRO_ORDERS = [
  'DEFEND_BASE',
  'PREPARE_BARON',
  'CONTEST_BARON',
  'PREPARE_DRAGON',
  'CONTEST_DRAGON',
  'CONTEST_HERALD',
  'JOIN_SKIRMISH',
  'INVADE_BUFF',
  'CROSS_MAP_TRADE',
  'BACKDOOR',
  'GROUP_FIGHT',
  'SPLIT_PUSH',
  'CATCH_WAVE',
  'LANING',
] as const;
export type MacroOrder = (typeof MACRO_ORDERS)[number];

const INDEX: ReadonlyMap<string, number> = new Map(MACRO_ORDERS.map((order, index) => [order, index]));

/** The order's index in the network's output; unknown names count as laning. */
export function macroOrderIndex(order: string): number {
  return INDEX.get(order) ?? MACRO_ORDERS.length - 1;
}
