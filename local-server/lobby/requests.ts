/*
 * Turns messages from a player's client into calls on the lobby. `answerRequest` finds the handler
 * in `ANSWERS` by the message's `t`. `on` wraps a handler so that it gets only fields that fit a
 * valibot shape, and `inDraft` does the same for what goes to `actInDraft`. The shapes check the
 * form of a request, while the functions behind them decide whether it is possible at that moment.
 * The shapes must be defined above the table, because `on` uses them while the table is being
 * built.
 */
import * as v from 'valibot';
import { BotRealmIds } from '#core/bots/difficulty/realm-profiles';
import { resolveTierSpec } from '#core/bots/difficulty/realms';
import type { DraftRequest } from '#shared/draft/draft-requests';
import { CHAT_MAX_LENGTH, type LobbyRequest, PARTY_TITLE_MAX_LENGTH } from '#shared/lobby/lobby-messages';
import { GAME_MODE_OPTIONS } from '#shared/matchmaking/game-modes';
import { MATCHMAKING_CONFIG } from '#shared/matchmaking/matchmaking-config';
import { refuse } from '../frame/refusal';
import { areDistinct, HERO_ID, ID, list, readShape, SPELL_PAIR, text, wholeNumber } from '../frame/shapes';
import { shownText } from '../frame/shown-text';
import { setInvisible } from '../roles/presence';
import { withdraw } from './attendance';
import { postChat } from './chat';
import { leaveParty, leaveRoom, showRoom } from './company';
import { createRoom, joinRoom, moveInRoom, setLanesInRoom, startRoom, updateRoomSeat } from './custom-rooms';
import { actInDraft, leaveDraft } from './hosted-draft';
import { type Player, tell } from './lobby';
import * as parties from './parties';
import { startQueue } from './queue';
import { acceptProposal, declineProposal } from './ready-check';
import { SIDES } from './seating';
import { joinVoice, leaveVoice, relaySignal, setVoiceState } from './voice-relay';

const FLAG = v.boolean();
const SOLO_GAME = v.optional(v.picklist(['bots', 'adventure']));
/**
 * A missing hero and `null` both arrive as `null`, so handlers see one value for no choice.
 */
const HERO_OR_NONE = v.nullish(HERO_ID, null);
/** Players may have chosen a realm, while the lobby only knows the five tiers. */
const AI_TIER = v.optional(
  v.pipe(
    v.picklist([...GAME_MODE_OPTIONS.aiTiers, ...BotRealmIds]),
    v.transform((label) => resolveTierSpec(label).tier),
  ),
);
/**
 * Without a title, `setPartyTitle` keeps the present one and `recruit` posts it.
 */
const TITLE = v.optional(shownText(PARTY_TITLE_MAX_LENGTH));
/**
 * The order matters, since seating considers first choices before second ones. With the same lane
 * twice, the second wish would add nothing.
 */
const LANES = v.pipe(list(v.picklist(MATCHMAKING_CONFIG.lanes), 2), v.check(areDistinct));
/**
 * Each field may be missing, so a player can change his spells without sending the skin or the
 * rune page again.
 */
const LOADOUT = v.partial(
  v.object({ skinId: ID, spells: SPELL_PAIR, runePageId: text(64), buildPresetId: text(64) }),
);
/**
 * `kind` decides which fields are required: an offer or answer needs `sdp`, an ICE candidate needs
 * `candidate`, while its other two fields may be missing or `null`.
 */
const SIGNAL = v.variant('kind', [
  v.object({ kind: v.picklist(['offer', 'answer']), sdp: text(16_000) }),
  v.object({
    kind: v.literal('ice'),
    candidate: text(1000),
    sdpMid: v.nullish(text(64)),
    sdpMLineIndex: v.nullish(wholeNumber()),
  }),
]);

/** Also used for messages sent through the account server. */
export const CHAT_FIELDS = {
  channel: v.picklist(['world', 'recruit', 'sect', 'party', 'draft', 'custom', 'private']),
  text: shownText(CHAT_MAX_LENGTH, 1),
  kind: v.optional(text(24)),
  toRoleId: v.optional(ID),
  key: v.optional(text(64)),
};

/**
 * Only `t` is known about the message at this point. A handler that needs more fields must read
 * them through `on`.
 */
type Answer = (player: Player, message: { t: string }) => void;

/**
 * The `Record` type makes the compiler demand an entry for each request type except `hello`.
 * Functions entered without `on`, such as `acceptProposal`, also receive the raw message as a
 * second argument. They ignore it now, but a second parameter added to one of them would be filled
 * with unchecked data.
 */
const ANSWERS: Record<Exclude<LobbyRequest['t'], 'hello'>, Answer> = {
  ping: on({ at: v.number() }, (player, { at }) => tell(player, { t: 'pong', at })),
  'presence.invisible': on({ invisible: FLAG }, (player, { invisible }) => {
    setInvisible(player.lobby.server, player.roleId, invisible);
    // `reach` looks at this field when somebody invites or reserves the player, so it must change
    // together with the role's setting.
    player.invisible = invisible;
  }),
  'presence.playing': on({ playing: SOLO_GAME }, (player, { playing }) => {
    // A message without `playing` clears it. `inviteToParty` refuses players with `bots`, but not
    // those with `adventure`.
    player.playing = playing;
    if (player.room) showRoom(player.room);
  }),
  'chat.send': on(CHAT_FIELDS, ({ lobby, roleId }, message) => postChat(lobby.server, roleId, message)),

  'party.create': on({ modeId: ID }, (player, { modeId }) => parties.createParty(player, modeId)),
  'party.invite': on({ roleId: ID }, (player, { roleId }) => parties.inviteToParty(player, roleId)),
  'party.accept': on({ partyId: ID }, (player, { partyId }) =>
    parties.answerInvitation(player, partyId, true),
  ),
  // Whoever waits for a player's next match may have no party, and thus no id for it.
  'party.decline': on({ partyId: text(64) }, (player, { partyId }) =>
    parties.answerInvitation(player, partyId, false),
  ),
  'party.join': on({ code: ID }, (player, { code }) => parties.joinPartyByCode(player, code)),
  'party.kick': on({ roleId: ID }, (player, { roleId }) => parties.kickMember(player, roleId)),
  'party.transferLeader': on({ roleId: ID }, (player, { roleId }) => parties.transferLeader(player, roleId)),
  'party.mode': on({ modeId: ID, aiTier: AI_TIER }, (player, { modeId, aiTier }) =>
    parties.setPartyMode(player, modeId, aiTier),
  ),
  'party.lanes': on({ lanes: LANES }, (player, wishes) =>
    (player.room ? setLanesInRoom : parties.setMemberWishes)(player, wishes),
  ),
  'party.ready': on({ ready: FLAG }, parties.setMemberWishes),
  'party.settings': on({ title: TITLE }, (player, { title }) => parties.setPartyTitle(player, title)),
  'party.recruit': on({ title: TITLE }, (player, { title }) => parties.recruit(player, title)),
  'party.reserve': on({ roleId: ID, modeId: v.optional(ID) }, (player, { roleId, modeId }) =>
    parties.reservePlayer(player, roleId, modeId),
  ),
  'party.remindReady': parties.remindReady,
  'party.leave': on({ partyId: v.optional(ID) }, (player, { partyId }) => {
    // A request that names a party the player is no longer in does nothing. Otherwise, a late one
    // could take him out of the party he has joined since.
    if (partyId && player.party?.partyId !== partyId) return;
    // Whoever left without a connection didn't know that his match had been found, and nobody else loses it.
    if (!partyId || player.stage?.kind !== 'draft') withdraw(player);
    leaveParty(player);
  }),

  'queue.start': (player) => startQueue(parties.ledParty(player)),
  // The match may have been found while the request was on its way.
  'queue.cancel': (player) => (player.stage?.kind === 'queue' ? withdraw : declineProposal)(player),
  'ready.accept': acceptProposal,
  'ready.decline': declineProposal,

  'draft.intent': inDraft({ heroId: HERO_OR_NONE }),
  'draft.banSuggest': inDraft({ heroId: HERO_OR_NONE }),
  'draft.ban': inDraft({ heroId: HERO_OR_NONE }),
  'draft.pick': inDraft({ heroId: HERO_ID }),
  'draft.helpPick': inDraft({ heroId: HERO_OR_NONE }),
  'draft.fulfillHelpPick': inDraft({ forPlayerId: ID }),
  'draft.orderSwap': inDraft({ toPlayerId: ID }),
  'draft.orderSwapAccept': inDraft({ fromPlayerId: ID }),
  'draft.orderSwapDecline': inDraft({ fromPlayerId: ID }),
  'draft.orderSwapCancel': inDraft({}),
  'draft.swap': inDraft({ toPlayerId: ID }),
  'draft.swapAccept': inDraft({ fromPlayerId: ID }),
  'draft.swapDecline': inDraft({ fromPlayerId: ID }),
  'draft.swapCancel': inDraft({}),
  'draft.loadout': inDraft({ loadout: LOADOUT }),
  'draft.ready': inDraft({}),
  'draft.leave': leaveDraft,

  'custom.create': on(
    {
      mapMode: v.picklist(GAME_MODE_OPTIONS.custom.mapModes),
      ruleset: v.picklist(GAME_MODE_OPTIONS.custom.rulesets),
      aiTier: AI_TIER,
    },
    createRoom,
  ),
  'custom.join': on({ code: ID }, (player, { code }) => joinRoom(player, code)),
  'custom.move': on({ side: v.picklist(SIDES) }, (player, { side }) => moveInRoom(player, side)),
  'custom.update': on(
    { heroId: v.optional(HERO_ID), skinId: v.optional(ID), ready: v.optional(FLAG) },
    updateRoomSeat,
  ),
  'custom.start': on({ withoutLate: v.optional(FLAG) }, startRoom),
  'custom.leave': leaveRoom,

  'voice.join': on({ scope: ID, muted: FLAG }, (player, { scope, muted }) => joinVoice(player, scope, muted)),
  'voice.leave': leaveVoice,
  'voice.state': on({ muted: FLAG, speaking: FLAG }, (player, { muted, speaking }) =>
    setVoiceState(player, muted, speaking),
  ),
  'voice.signal': on({ toRoleId: ID, payload: SIGNAL }, (player, { toRoleId, payload }) =>
    relaySignal(player, toRoleId, payload),
  ),
};

/** Executes a player's request, or throws a `Refusal`. */
export function answerRequest(player: Player, message: { t: string }): void {
  // A plain lookup would also find inherited names such as `toString`. This check also makes the
  // cast below valid, and it refuses a `hello` that arrives here.
  if (!Object.hasOwn(ANSWERS, message.t)) refuse('BAD_REQUEST');
  ANSWERS[message.t as keyof typeof ANSWERS](player, message);
}

/** Fields that are not listed are removed. */
function on<Fields extends v.ObjectEntries>(
  fields: Fields,
  act: (player: Player, request: v.InferOutput<v.ObjectSchema<Fields, undefined>>) => void,
): Answer {
  // Built once for each entry of the table, not for each message.
  const shape = v.object(fields);
  // The handler gets the parsed result, not the message itself, so transformed values arrive in
  // their final form: a realm sent as `aiTier` is already a tier here.
  return (player, message) => act(player, readShape(shape, message));
}

/**
 * `t` is listed as a field because `on` would otherwise remove it, and the draft could not tell
 * the requests apart. Thus `draft.swapCancel`, which has no fields of its own, still arrives with
 * its `t`.
 */
function inDraft(fields: v.ObjectEntries): Answer {
  // The cast hides mismatches from the compiler, so the fields listed in the table must be kept in
  // step with `DraftRequest` by hand.
  return on({ ...fields, t: ID }, (player, request) => actInDraft(player, request as DraftRequest));
}
