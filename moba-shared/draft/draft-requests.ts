/*
 * Translates messages from players into calls of the draft actions. Players are named by id in a
 * message but by seat index in the draft, so ids are looked up first. The result of the action is
 * returned unchanged, which tells the caller whether and why a request was refused. Bots are not
 * run here; tickDraft does that afterwards.
 */
import {
  draftBan,
  draftFulfillHelpPick,
  draftPick,
  draftSetBanSuggest,
  draftSetHelpPick,
  draftSetIntent,
  draftSetLoadout,
  draftSetReady,
} from '#shared/draft/draft-actions';
import type { DraftLoadout, DraftResult, DraftState } from '#shared/draft/draft-state';
import {
  draftAcceptOrderSwap,
  draftAcceptSwap,
  draftCancelOrderSwap,
  draftCancelSwap,
  draftDeclineOrderSwap,
  draftDeclineSwap,
  draftRequestOrderSwap,
  draftRequestSwap,
} from '#shared/draft/draft-swaps';

/** Requests of players to the host of a draft, as sent over the lobby socket. */
export type DraftRequest =
  | { t: 'draft.intent' | 'draft.banSuggest' | 'draft.ban' | 'draft.helpPick'; heroId: string | null }
  | { t: 'draft.pick'; heroId: string }
  | { t: 'draft.fulfillHelpPick'; forPlayerId: string }
  | { t: 'draft.orderSwap' | 'draft.swap'; toPlayerId: string }
  | {
      /**
       * Answers name the player who asked, because several requests may be open. Cancelling needs
       * no name, since it concerns the sender's own request.
       */
      t: 'draft.orderSwapAccept' | 'draft.orderSwapDecline' | 'draft.swapAccept' | 'draft.swapDecline';
      fromPlayerId: string;
    }
  | { t: 'draft.loadout'; loadout: DraftLoadout }
  | { t: 'draft.orderSwapCancel' | 'draft.swapCancel' | 'draft.ready' };

/**
 * The seat is that of the sender and must be found by the caller. There is no default case: with
 * strict null checks, a new kind of request without a case here is a compile error.
 */
export function applyDraftRequest(
  state: DraftState,
  seat: number,
  request: DraftRequest,
  now: number,
): DraftResult {
  // Gives the index in the seat list, so the player in the third seat is 2. An unknown id gives
  // -1, which is passed on to the action; draftFulfillHelpPick answers it with bad_target.
  const seatOf = (playerId: string) => state.seats.findIndex((other) => other.playerId === playerId);
  switch (request.t) {
    case 'draft.intent':
      return draftSetIntent(state, seat, request.heroId);
    case 'draft.banSuggest':
      return draftSetBanSuggest(state, seat, request.heroId);
    case 'draft.ban':
      // The time is passed only to actions that can end a step or phase, because they set the next
      // deadline.
      return draftBan(state, seat, request.heroId, now);
    case 'draft.pick':
      // The hero cannot be null here: a pick is final, whereas a ban can be skipped and a wish
      // withdrawn.
      return draftPick(state, seat, request.heroId, now);
    case 'draft.helpPick':
      return draftSetHelpPick(state, seat, request.heroId);
    case 'draft.fulfillHelpPick':
      // The sender's seat does the picking; the looked-up seat is the one that asked for the hero.
      return draftFulfillHelpPick(state, seat, seatOf(request.forPlayerId), now);
    case 'draft.orderSwap':
      return draftRequestOrderSwap(state, seat, seatOf(request.toPlayerId));
    case 'draft.orderSwapAccept':
      return draftAcceptOrderSwap(state, seat, seatOf(request.fromPlayerId));
    case 'draft.orderSwapDecline':
      return draftDeclineOrderSwap(state, seat, seatOf(request.fromPlayerId));
    case 'draft.orderSwapCancel':
      return draftCancelOrderSwap(state, seat);
    case 'draft.swap':
      return draftRequestSwap(state, seat, seatOf(request.toPlayerId));
    case 'draft.swapAccept':
      return draftAcceptSwap(state, seat, seatOf(request.fromPlayerId));
    case 'draft.swapDecline':
      return draftDeclineSwap(state, seat, seatOf(request.fromPlayerId));
    case 'draft.swapCancel':
      return draftCancelSwap(state, seat);
    case 'draft.loadout':
      return draftSetLoadout(state, seat, request.loadout);
    case 'draft.ready':
      return draftSetReady(state, seat, now);
  }
}
