/*
 * Checks and carries out trades between two seats of one team, changing the given `DraftState` in
 * place. A trade with a bot happens within the request itself; otherwise `ask` stores a request,
 * which the other seat accepts or declines and the sender can cancel. Turn trades and hero trades
 * have separate lists and conditions, but share `ask` and `withdraw`. A completed trade drops the
 * open requests of both seats from its list.
 */
import { areTeammates, isChoosing, pickStepIndexOfSeat } from '#shared/draft/draft-sets';
import {
  ACCEPTED,
  type DraftResult,
  type DraftState,
  type DraftSwapRequest,
  refused,
} from '#shared/draft/draft-state';

/* Teammates can swap turns before picking and heroes afterwards. Bots accept immediately. */

type SwapList = 'swaps' | 'orderSwaps';

export function draftRequestOrderSwap(state: DraftState, seat: number, toSeat: number): DraftResult {
  if (!mayTradeTurns(state)) return refused('bad_phase');
  const [mine, theirs] = [seat, toSeat].map((one) => pickStepIndexOfSeat(state, one));
  // Both turns must still be ahead and in different steps. With the steps B1|R1 R2|B2 B3|R3, seats
  // 1 and 2 both get index 2, so a trade would change nothing.
  const areApart = mine !== -1 && theirs !== -1 && mine !== theirs;
  if (!areApart || !areWaitingTeammates(state, seat, toSeat)) return refused('bad_target');
  if (state.seats[toSeat]!.isBot) swapPickOrder(state, seat, toSeat);
  else ask(state, 'orderSwaps', { from: seat, to: toSeat });
  return ACCEPTED;
}

export function draftAcceptOrderSwap(state: DraftState, seat: number, fromSeat: number): DraftResult {
  if (!mayTradeTurns(state)) return refused('bad_phase');
  // Declining finds the request and removes it in one go, and fails if there was none.
  const taken = draftDeclineOrderSwap(state, seat, fromSeat);
  if (!taken.ok || !areWaitingTeammates(state, seat, fromSeat)) return refused('bad_target');
  swapPickOrder(state, fromSeat, seat);
  return ACCEPTED;
}

export function draftDeclineOrderSwap(state: DraftState, seat: number, fromSeat: number): DraftResult {
  return withdraw(state, 'orderSwaps', ({ from, to }) => from === fromSeat && to === seat);
}

export function draftCancelOrderSwap(state: DraftState, seat: number): DraftResult {
  return withdraw(state, 'orderSwaps', ({ from }) => from === seat);
}

export function draftRequestSwap(state: DraftState, seat: number, toSeat: number): DraftResult {
  const me = state.seats[seat];
  const mate = state.seats[toSeat];
  if (!mayTradeHeroes(state, seat, toSeat)) return refused('bad_phase');
  // Also catches seat indexes that do not exist, since `mayTradeHeroes` does not look at the seats
  // in the swap phase.
  if (!me?.heroId || !mate?.heroId || !areTeammates(me, mate)) return refused('bad_target');
  if (!me.pool.includes(mate.heroId) || !mate.pool.includes(me.heroId)) return refused('hero_unavailable');
  if (mate.isBot) swapSeatHeroes(state, seat, toSeat);
  else ask(state, 'swaps', { from: seat, to: toSeat });
  return ACCEPTED;
}

export function draftAcceptSwap(state: DraftState, seat: number, fromSeat: number): DraftResult {
  if (!state.swaps.some(({ from, to }) => from === fromSeat && to === seat)) return refused('bad_target');
  if (!mayTradeHeroes(state, seat, fromSeat)) return refused('bad_phase');
  swapSeatHeroes(state, fromSeat, seat);
  return ACCEPTED;
}

export function draftDeclineSwap(state: DraftState, seat: number, fromSeat: number): DraftResult {
  return withdraw(state, 'swaps', ({ from, to }) => from === fromSeat && to === seat);
}

export function draftCancelSwap(state: DraftState, seat: number): DraftResult {
  return withdraw(state, 'swaps', ({ from }) => from === seat);
}

/** Removes requests from or to these seats. */
export function requestsWithout(
  requests: readonly DraftSwapRequest[],
  ...seats: number[]
): DraftSwapRequest[] {
  return requests.filter(({ from, to }) => !seats.includes(from) && !seats.includes(to));
}

function mayTradeTurns(state: DraftState): boolean {
  return state.kind === 'ranked' && isChoosing(state);
}

/**
 * `areTeammates` is false for a missing seat, so the non-null assertions after it hold.
 */
function areWaitingTeammates({ seats }: DraftState, a: number, b: number): boolean {
  return areTeammates(seats[a], seats[b]) && !seats[a]!.locked && !seats[b]!.locked;
}

/**
 * In the swap phase nothing else is asked. Elsewhere only ranked drafts allow it, once both seats
 * have locked: throughout the pick phase, and in the final phase until one of them is ready.
 */
function mayTradeHeroes({ kind, phase, seats }: DraftState, a: number, b: number): boolean {
  if (phase === 'swap') return true;
  const pair = [seats[a], seats[b]];
  if (kind !== 'ranked' || !pair.every((seat) => seat?.locked)) return false;
  return phase === 'pick' || (phase === 'final' && !pair.some((seat) => seat?.ready));
}

/** A seat can have only one open request of each kind. */
function ask(state: DraftState, list: SwapList, request: DraftSwapRequest): void {
  state[list] = [...state[list].filter(({ from }) => from !== request.from), request];
}

function withdraw(
  state: DraftState,
  list: SwapList,
  isMeant: (request: DraftSwapRequest) => boolean,
): DraftResult {
  if (!state[list].some(isMeant)) return refused('bad_target');
  state[list] = state[list].filter((request) => !isMeant(request));
  return ACCEPTED;
}

/**
 * Past steps keep their seats and ban steps are skipped, so only pending picks move. The slice is
 * a new array of the same step objects, so assigning `step.seats` changes the draft. Trading seats
 * 0 and 2 turns [0] [3,4] [1,2] [5] into [2] [3,4] [1,0] [5].
 */
function swapPickOrder(state: DraftState, a: number, b: number): void {
  for (const step of state.steps.slice(state.stepIndex)) {
    if (step.kind === 'pick') step.seats = step.seats.map((seat) => (seat === a ? b : seat === b ? a : seat));
  }
  // Other requests of the two were made for their old turns.
  state.orderSwaps = requestsWithout(state.orderSwaps, a, b);
}

function swapSeatHeroes(state: DraftState, a: number, b: number): void {
  const one = state.seats[a]!;
  const other = state.seats[b]!;
  [one.heroId, other.heroId] = [other.heroId, one.heroId];
  // The skin belonged to the previous hero.
  delete one.loadout.skinId;
  delete other.loadout.skinId;
  state.swaps = requestsWithout(state.swaps, a, b);
}
