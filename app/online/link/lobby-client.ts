/*
 * Turns each action of the player into a typed lobby message and hands it to the connection it
 * extends. Three ways of sending are used: call, which returns a promise for the request;
 * callIfReady, which does the same but quietly does nothing without a connection; and sendIfReady,
 * which returns no promise at all. Joining a voice channel first connects and then writes. One
 * shared client is created at the end for the whole page.
 */
import { apiClient } from '#app/account/api-client';
import { isApiError } from '#app/account/api-error';
import { getSelectedRegionId } from '#app/account/region-choice';
import { LobbyConnection } from '#app/online/link/lobby-connection';
import type { PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { DraftLoadout } from '#shared/draft/draft-state';
import type {
  ChatMessage,
  ChatOptions,
  CustomMemberFields,
  LobbyRequest,
  PartySettings,
  VoiceSignalPayload,
} from '#shared/lobby/lobby-messages';
import type { SoloGame } from '#shared/lobby/lobby-records';

/**
 * All requests that a player can make to the lobby. Promises reject with a message that can be shown. All
 * methods are bound. Those of the draft serve other clients; this page sends them through `actions-as-requests`.
 */
export class LobbyClient extends LobbyConnection {
  createParty = (modeId: string) => this.call({ t: 'party.create', modeId });
  inviteToParty = (roleId: string) => this.call({ t: 'party.invite', roleId });
  acceptPartyInvite = (partyId: string) => this.call({ t: 'party.accept', partyId });
  /**
   * Without a ready connection this resolves and sends nothing, so callers can't take success as
   * proof that the server was told.
   */
  declinePartyInvite = (partyId: string) => this.callIfReady({ t: 'party.decline', partyId });
  /**
   * Takes a party's code or a room's, and tries the party first.
   */
  joinPartyByCode = (code: string) =>
    this.joinEither({ t: 'party.join', code: code.trim() }, { t: 'custom.join', code: code.trim() });
  leaveParty = () => this.callIfReady({ t: 'party.leave' });
  kickPartyMember = (roleId: string) => this.call({ t: 'party.kick', roleId });
  setPartyMode = (modeId: string, aiTier?: string) => this.call({ t: 'party.mode', modeId, aiTier });
  setPartyLanes = (lanes: readonly SeatRole[]) => this.call({ t: 'party.lanes', lanes });
  setPartyReady = (ready: boolean) => this.call({ t: 'party.ready', ready });
  transferPartyLeader = (roleId: string) => this.call({ t: 'party.transferLeader', roleId });
  /**
   * The type is set after the spread, so a field of that name among the settings couldn't replace
   * it.
   */
  setPartySettings = (settings: PartySettings) => this.call({ ...settings, t: 'party.settings' });
  /**
   * An empty title is turned into undefined, so it counts as no title.
   */
  recruitParty = (title?: string) => this.call({ t: 'party.recruit', title: title || undefined });
  remindPartyReady = () => this.call({ t: 'party.remindReady' });
  reserveFriend = (roleId: string, modeId?: string) => this.call({ t: 'party.reserve', roleId, modeId });
  setInvisible = (invisible: boolean) => this.call({ t: 'presence.invisible', invisible });
  setPlaying = (playing?: SoloGame) => this.callIfReady({ t: 'presence.playing', playing });

  startQueue = () => this.call({ t: 'queue.start' });
  /**
   * Resolves without sending when there is no ready connection, whereas startQueue always makes
   * the request.
   */
  cancelQueue = () => this.callIfReady({ t: 'queue.cancel' });
  acceptReady = () => this.call({ t: 'ready.accept' });
  declineReady = () => this.call({ t: 'ready.decline' });

  draftIntent = (heroId: string | null) => this.call({ t: 'draft.intent', heroId });
  draftBanSuggest = (heroId: string | null) => this.call({ t: 'draft.banSuggest', heroId });
  draftBan = (heroId: string | null) => this.call({ t: 'draft.ban', heroId });
  /**
   * A pick needs a hero, while the intent and the bans also accept null for none.
   */
  draftPick = (heroId: string) => this.call({ t: 'draft.pick', heroId });
  draftHelpPick = (heroId: string | null) => this.call({ t: 'draft.helpPick', heroId });
  draftFulfillHelpPick = (forPlayerId: string) => this.call({ t: 'draft.fulfillHelpPick', forPlayerId });
  draftOrderSwap = (toPlayerId: string) => this.call({ t: 'draft.orderSwap', toPlayerId });
  draftOrderSwapAccept = (fromPlayerId: string) => this.call({ t: 'draft.orderSwapAccept', fromPlayerId });
  draftOrderSwapDecline = (fromPlayerId: string) => this.call({ t: 'draft.orderSwapDecline', fromPlayerId });
  draftOrderSwapCancel = () => this.call({ t: 'draft.orderSwapCancel' });
  draftSwap = (toPlayerId: string) => this.call({ t: 'draft.swap', toPlayerId });
  draftSwapAccept = (fromPlayerId: string) => this.call({ t: 'draft.swapAccept', fromPlayerId });
  draftSwapDecline = (fromPlayerId: string) => this.call({ t: 'draft.swapDecline', fromPlayerId });
  draftSwapCancel = () => this.call({ t: 'draft.swapCancel' });
  draftLoadout = (loadout: DraftLoadout) => this.call({ t: 'draft.loadout', loadout });
  draftReady = () => this.call({ t: 'draft.ready' });
  draftLeave = () => this.callIfReady({ t: 'draft.leave' });

  createCustomRoom = (mapMode: string, ruleset: string, aiTier?: string) =>
    this.call({ t: 'custom.create', mapMode, ruleset, aiTier });
  /**
   * Tries the room first, the reverse of joinPartyByCode. The code is put into capitals for the
   * room but not for the party.
   */
  joinCustomRoom = (code: string) =>
    this.joinEither(
      { t: 'custom.join', code: code.trim().toUpperCase() },
      { t: 'party.join', code: code.trim() },
    );
  /**
   * The slot is worked out when the player asks, from the latest room known to this page.
   */
  moveTeam = (side: PlayTeam) => this.call({ t: 'custom.move', side, slot: this.firstEmptySlot(side) });
  updateCustomMember = (fields: CustomMemberFields) => this.call({ ...fields, t: 'custom.update' });
  /** Older servers refuse a start as long as anybody isn't ready. */
  startCustomRoom = (withoutLate?: boolean) => this.call({ t: 'custom.start', withoutLate });
  leaveCustomRoom = () => this.sendIfReady({ t: 'custom.leave' });

  // Sent lines are not added to the chat here; they appear when the server sends them back. A line that was not
  // accepted fails, so that its text isn't lost.
  sendWorldChat = this.chatOn('world');
  sendRecruitChat = this.chatOn('recruit');
  sendSectChat = this.chatOn('sect');
  sendPartyChat = this.chatOn('party');
  sendDraftChat = this.chatOn('draft');
  sendCustomChat = this.chatOn('custom');
  sendPrivateChat = (toRoleId: string, text: string, extra?: ChatOptions) =>
    this.call({ t: 'chat.send', channel: 'private', toRoleId, text, ...extra });

  /**
   * Joins muted unless told otherwise. This may open a connection, unlike the other voice
   * messages, which are dropped when none is ready.
   */
  voiceJoin = (scope: string, muted = true) => this.connectAndSend({ t: 'voice.join', scope, muted });
  voiceLeave = () => this.sendIfReady({ t: 'voice.leave' });
  voiceSetState = (muted: boolean, speaking: boolean) =>
    this.sendIfReady({ t: 'voice.state', muted, speaking });
  voiceSignal = (toRoleId: string, payload: VoiceSignalPayload) =>
    this.sendIfReady({ t: 'voice.signal', toRoleId, payload });

  /**
   * The chat fields above call this while the object is being constructed. That works because it
   * is a method of the prototype and not a field, which wouldn't exist yet.
   */
  private chatOn(channel: ChatMessage['channel']) {
    return (text: string, extra?: ChatOptions) => this.call({ t: 'chat.send', channel, text, ...extra });
  }

  /**
   * Players call the codes of parties and of rooms the same, and no two are equal. The server isn't asked to take
   * either, since older pages would then wait for a party that never comes.
   */
  private joinEither(expected: LobbyRequest, other: LobbyRequest): Promise<void> {
    // The second request is made only after the first was refused for an unknown code; any other
    // refusal, such as one for a known party, ends the attempt at once.
    return this.call(expected).catch((refusal) => {
      if (!isUnknownCode(refusal)) throw refusal;
      return this.call(other).catch((error) => {
        // If neither kind knows the code, the player gets the first refusal, which speaks of what
        // was asked for. If the second request found its target but failed for another reason,
        // that reason is told.
        throw isUnknownCode(error) ? refusal : error;
      });
    });
  }

  private firstEmptySlot(side: PlayTeam): number {
    // For the slots player, bot, empty this gives 2. A full team makes findIndex return -1, which
    // is raised to 0, and 0 is also used while no room is known. The result therefore doesn't
    // prove that the slot is empty.
    return Math.max(0, this.latestRoom?.[side].findIndex(({ kind }) => kind === 'empty') ?? 0);
  }

  /**
   * The message is written after the connection stands; if connecting fails, the promise rejects
   * and nothing is written.
   */
  private async connectAndSend(message: LobbyRequest): Promise<void> {
    await this.connect();
    this.write(message);
  }

  /** Requests to leave or decline something do not open a new connection, which would end that of another device. */
  private async callIfReady(message: LobbyRequest): Promise<void> {
    if (this.isReady) await this.call(message);
  }

  private sendIfReady(message: LobbyRequest): void {
    if (this.isReady) this.rawSend(message);
  }
}

/**
 * The region is passed as a function, so that the connection can ask for the current choice and
 * isn't tied to the one made when the page loaded.
 */
export const lobbyClient = new LobbyClient(apiClient, getSelectedRegionId);

/**
 * Both codes are checked for either request, since joinEither may begin with a party or with a
 * room.
 */
function isUnknownCode(error: unknown): boolean {
  return isApiError(error, 'PARTY_NOT_FOUND') || isApiError(error, 'ROOM_NOT_FOUND');
}
