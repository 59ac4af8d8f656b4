/**
 * What a whole side does; some orders are given to single members only. The place in this list is the order's
 * place in the neural policy's output, so a new order can only come last.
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

/** The order's place in the policy's output; a name that it does not know counts as laning. */
export function macroOrderIndex(order: string): number {
  return INDEX.get(order) ?? MACRO_ORDERS.length - 1;
}
