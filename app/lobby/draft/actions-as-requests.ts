/*
 * Maps each action of the draft screen to one tagged request and hands it to ask. It keeps no
 * state and checks no turn, so the host has to judge what it gets. Leaving and chatting are no
 * draft requests, so the caller adds them.
 */
import type { DraftRequest } from '#shared/draft/draft-requests';
import type { DraftActions } from './draft-reading';

/**
 * Turns the actions of the draft screen into requests to the host of the draft, which is the server or this
 * page.
 */
export function actionsAsRequests(
  ask: (request: DraftRequest) => unknown,
): Omit<DraftActions, 'onLeave' | 'onSendChat'> {
  // Whatever ask returns is passed back, and failures are left to ask as well.
  return {
    onIntent: (heroId) => ask({ t: 'draft.intent', heroId }),
    onBanSuggest: (heroId) => ask({ t: 'draft.banSuggest', heroId }),
    onBan: (heroId) => ask({ t: 'draft.ban', heroId }),
    onPick: (heroId) => ask({ t: 'draft.pick', heroId }),
    onHelpPick: (heroId) => ask({ t: 'draft.helpPick', heroId }),
    onFulfillHelpPick: (forPlayerId) => ask({ t: 'draft.fulfillHelpPick', forPlayerId }),
    // A request names the player who is asked, while accepting or declining names the one who
    // asked. Cancelling needs no name.
    onOrderSwap: (toPlayerId) => ask({ t: 'draft.orderSwap', toPlayerId }),
    onOrderSwapAccept: (fromPlayerId) => ask({ t: 'draft.orderSwapAccept', fromPlayerId }),
    onOrderSwapDecline: (fromPlayerId) => ask({ t: 'draft.orderSwapDecline', fromPlayerId }),
    onOrderSwapCancel: () => ask({ t: 'draft.orderSwapCancel' }),
    onSwap: (toPlayerId) => ask({ t: 'draft.swap', toPlayerId }),
    onSwapAccept: (fromPlayerId) => ask({ t: 'draft.swapAccept', fromPlayerId }),
    onSwapDecline: (fromPlayerId) => ask({ t: 'draft.swapDecline', fromPlayerId }),
    onSwapCancel: () => ask({ t: 'draft.swapCancel' }),
    // The board sends only what changed, such as the spells alone.
    onLoadout: (loadout) => ask({ t: 'draft.loadout', loadout }),
    onReady: () => ask({ t: 'draft.ready' }),
  };
}
