/*
 * Hands a server push to its matching callback. `deliverPush` looks the push up by its `t` in a
 * table, and the entry found there picks the fields that the callback takes. `LobbyConnection`
 * calls it for pushes that it does not handle itself. A callback that is not set is skipped.
 */
import { mapCustomRoom } from '#app/online/link/custom-room';
import { mailText } from '#app/online/link/mail-text';
import type { LobbyCallbacks } from '#shared/lobby/lobby-callbacks';
import type { LobbyPush } from '#shared/lobby/lobby-messages';
import { i18n, say } from '#ui/language/i18n';

type Delivery<Push> = (to: LobbyCallbacks, push: Push) => void;

/**
 * The mapped type gives an entry the payload of its own `t`. Entries are optional, so a push type
 * without one still compiles.
 */
const DELIVERIES: { [Push in LobbyPush as Push['t']]?: Delivery<Push> } = {
  party: (to, { party }) => to.onParty?.(party),
  'party.invited': (to, { t, ...invite }) => to.onPartyInvited?.(invite),
  'party.reserved': (to, { t, ...reservation }) => to.onPartyReserved?.({ ...reservation, at: Date.now() }),
  queue: (to, { queue }) => to.onQueue?.(queue),
  ready: (to, { ready, reason }) => to.onReady?.(ready, reason),
  draft: (to, { draft, modeId, seatsMeta }) => to.onDraft?.(draft, modeId, seatsMeta),
  'draft.end': (to, { reason, dodger, requeued }) => to.onDraftEnd?.(reason, dodger, requeued),
  // A null room is passed on unmapped. The callback gets the raw room as well.
  custom: (to, { room }) => to.onCustomRoom?.(room && mapCustomRoom(room), room),
  'match.start': (to, { match }) => to.onMatchStart?.(match),
  'match.end': (to, { matchId, summary }) => to.onMatchEnd?.(matchId, summary),
  chat: (to, { line }) => to.onChat?.(line),
  presence: (to, { roleId, status }) => to.onPresence?.(roleId, status),
  'friend.request': (to, { fromRoleId, fromName, message }) =>
    to.onFriendRequest?.(fromRoleId, fromName, message),
  'friend.changed': (to) => to.onFriendChanged?.(),
  'relation.request': (to, { t, ...request }) => to.onRelationRequest?.(request),
  'relation.changed': (to) => to.onRelationChanged?.(),
  'mail.new': (to, { mailId, titleKey, params, category }) => {
    // A key without a text in this client gets a general title instead.
    const title = i18n.has(titleKey)
      ? mailText(titleKey, params)
      : say('收到新的仙界传书', 'A new letter has arrived');
    to.onMailNew?.({ mailId, title, category });
  },
  'sect.changed': (to, { sectId }) => to.onSectChanged?.(sectId),
  notice: (to, { code, params }) => to.onNotice?.(code, params),
  'tribunal.verdict': (to, { t, ...verdict }) => to.onTribunalVerdict?.(verdict),
};

/** Calls the callback for a message from the server. Unknown types are ignored. */
export function deliverPush(callbacks: LobbyCallbacks, push: LobbyPush): void {
  // `hasOwn` keeps names inherited from Object.prototype, such as `toString`, from being taken for
  // an entry.
  if (Object.hasOwn(DELIVERIES, push.t)) (DELIVERIES[push.t] as Delivery<LobbyPush>)(callbacks, push);
}
