import { create } from 'zustand';
import type { SeatRole } from '#core/model/systems';
import type { DraftView } from '#shared/draft/draft-view';
import type {
  CustomRoomView,
  DraftSeatMeta,
  LobbyChatChannel,
  LobbyChatLine,
  MatchSettlementSummary,
  MatchStartInfo,
  PartyInvite,
  PartyReservation,
  PartyState,
  PresenceStatus,
  QueueStatus,
  ReadyCheck,
} from '#shared/lobby/lobby-records';

export interface LocalMatch {
  modeId: string;
  isRankedBp: boolean;
}

/** The player's state between the lobby and a match, including the chats. */
export interface LobbyState {
  roleId: string;
  /** "closed": the connection was lost, and nothing is being done about it. */
  line: 'connected' | 'reconnecting' | 'closed';
  /** Round trip to the lobby server. */
  rttMs: number | null;
  /** Difference between the server's clock and that of this device. */
  clockOffsetMs: number;
  /** The same for days and dates. The other clock stands still while the server's computer sleeps. */
  dateOffsetMs: number;
  /** The server's date at the latest welcome. What was said since was heard, or missed. */
  welcomedAt: number;
  /** What friends and members of the sect have begun since the connection was made, by role. */
  presences: ReadonlyMap<string, PresenceStatus>;
  party: PartyState | null;
  /** The party that the player left while there was no connection, until the server knows it. */
  leftParty: PartyState | null;
  /** The room that the player has left, until the server tells him of another or of none. */
  leftRoomId: string | null;
  /** The room in which the player was when the line was lost, until the server tells him of one or of none. */
  lostRoom: CustomRoomView | null;
  /** The code of another party, while the player is asked about leaving the own one for it. */
  wantedPartyCode: string | null;
  /** Friends may ask at the same time. The last one of each kind is shown until it is answered. */
  invites: readonly PartyInvite[];
  reservations: readonly PartyReservation[];
  queue: QueueStatus | null;
  /** The ready check of the server. A match against bots has a local one. */
  readyCheck: ReadyCheck | null;
  localReadyCheck: ReadyCheck | null;
  /** The match against bots that is being prepared. */
  localMatch: LocalMatch | null;
  customRoom: CustomRoomView | null;
  /** Set until the server has answered the latest choice. Until then, it may tell of older ones. */
  chosenLanes: SeatRole[] | null;
  onlineDraft: { draft: DraftView; modeId: string; seatsMeta: DraftSeatMeta[] } | null;
  /** Shown as the versus screen until the first units of the battle have arrived. */
  matchStart: MatchStartInfo | null;
  lastMatch: { matchId: string; summary: MatchSettlementSummary } | null;

  partyChat: LobbyChatLine[];
  draftChat: LobbyChatLine[];
  /** Lines of all channels except party and draft. */
  worldChat: LobbyChatLine[];
  unreadChat: Partial<Record<LobbyChatChannel, number>>;
  /** The senders of the unread private lines, because reading one player leaves those of others unread. */
  unreadWhisperers: readonly string[];
  /** Of the private channel, the drawer shows only the lines with this partner, if one is chosen. */
  chatDrawer: { open: boolean; channel: LobbyChatChannel; partnerId: string };
}

export const useLobby = create<LobbyState>(() => ({
  roleId: 'local_host',
  line: 'connected',
  rttMs: null,
  clockOffsetMs: 0,
  dateOffsetMs: 0,
  welcomedAt: 0,
  presences: new Map(),
  party: null,
  leftParty: null,
  leftRoomId: null,
  lostRoom: null,
  wantedPartyCode: null,
  invites: [],
  reservations: [],
  queue: null,
  readyCheck: null,
  localReadyCheck: null,
  localMatch: null,
  customRoom: null,
  chosenLanes: null,
  onlineDraft: null,
  matchStart: null,
  lastMatch: null,
  partyChat: [],
  draftChat: [],
  worldChat: [],
  unreadChat: {},
  unreadWhisperers: [],
  chatDrawer: { open: false, channel: 'world', partnerId: '' },
}));

/** Whether the player would leave others behind by going to another party or room. */
export function hasMates({ party, customRoom }: LobbyState): boolean {
  return ((party ?? customRoom)?.members.length ?? 0) > 1;
}

/** Whether the player who has sent the invitation is in the same party or room by now. */
export function isWith(
  { party, customRoom }: Pick<LobbyState, 'party' | 'customRoom'>,
  { fromRoleId }: Pick<PartyInvite, 'fromRoleId'>,
): boolean {
  return [
    ...(party?.members.map(({ roleId }) => roleId) ?? []),
    ...(customRoom?.members.map(({ playerId }) => playerId) ?? []),
  ].includes(fromRoleId);
}

export function dropInvites(partyId: string): void {
  useLobby.setState(({ invites }) => ({ invites: invites.filter((invite) => invite.partyId !== partyId) }));
}

export function dropReservation({ fromRoleId }: Pick<PartyReservation, 'fromRoleId'>): void {
  useLobby.setState(({ reservations }) => ({
    reservations: reservations.filter((other) => other.fromRoleId !== fromRoleId),
  }));
}

/** Also switches the channel or the partner of an open drawer. The lines that it shows then count as read. */
export function openChatDrawer(
  channel = useLobby.getState().chatDrawer.channel,
  partnerId = useLobby.getState().chatDrawer.partnerId,
): void {
  useLobby.setState({ chatDrawer: { open: true, channel, partnerId } });
  if (channel === 'private' && partnerId) noteWhispersSeen(partnerId);
  else noteChannelSeen(channel);
}

/** The lobby shows the newest of these lines: the party's until the player has read them. */
export function chatInLobby({ unreadChat, partyChat, worldChat }: LobbyState): LobbyChatLine[] {
  return unreadChat.party ? partyChat : worldChat;
}

/**
 * Opens the chat at its newest line, which the lobby shows. While others than its partner have written, it opens
 * with everybody's lines.
 */
export function openNewestChat(): void {
  const lobby = useLobby.getState();
  const { roleId, unreadWhisperers } = lobby;
  const line = chatInLobby(lobby).at(-1);
  const partnerId = line?.fromRoleId === roleId ? line.toRoleId : line?.fromRoleId;
  const isAlone = unreadWhisperers.every((writer) => writer === partnerId);
  openChatDrawer(line?.channel, line?.channel === 'private' && isAlone ? partnerId : undefined);
}

export function noteChannelSeen(channel: LobbyChatChannel): void {
  useLobby.setState(({ unreadChat, unreadWhisperers }) => ({
    unreadChat: { ...unreadChat, [channel]: 0 },
    unreadWhisperers: channel === 'private' ? [] : unreadWhisperers,
  }));
}

/** For places that show the private lines of one player. */
export function noteWhispersSeen(fromRoleId: string): void {
  const { unreadChat, unreadWhisperers } = useLobby.getState();
  const others = unreadWhisperers.filter((roleId) => roleId !== fromRoleId);
  useLobby.setState({ unreadChat: { ...unreadChat, private: others.length }, unreadWhisperers: others });
}

export function closeChatDrawer(): void {
  useLobby.setState(({ chatDrawer }) => ({ chatDrawer: { ...chatDrawer, open: false, partnerId: '' } }));
}

/** Numbers of older lines kept in addition to the newest one. */
const KEPT_TEAM_LINES = 40;
const KEPT_WORLD_LINES = 150;

/** Returns whether the line is new. */
export function addChatLine(line: LobbyChatLine): boolean {
  const { roleId, partyChat, draftChat, worldChat } = useLobby.getState();
  const { channel, id, fromRoleId } = line;
  // Those to the player and his team may be sent again after a reconnect: private ones that he has not read.
  if (id && [...worldChat, ...partyChat, ...draftChat].some((known) => known.id === id)) {
    if (channel === 'private' && fromRoleId !== roleId) countUnread(line);
    return false;
  }
  switch (channel) {
    case 'party':
      useLobby.setState({ partyChat: [...partyChat.slice(-KEPT_TEAM_LINES), line] });
      if (fromRoleId !== roleId) countUnread(line);
      // A page that is loaded again is also told what its player has already answered.
      else noteChannelSeen(channel);
      break;
    case 'draft':
      useLobby.setState({ draftChat: [...draftChat.slice(-KEPT_TEAM_LINES), line] });
      break;
    case 'world':
    case 'recruit':
    case 'sect':
    case 'private':
    case 'system':
      useLobby.setState({ worldChat: [...worldChat.slice(-KEPT_WORLD_LINES), line] });
      if (fromRoleId !== roleId) countUnread(line);
  }
  return true;
}

function countUnread({ channel, fromRoleId }: LobbyChatLine): void {
  const { chatDrawer, unreadChat, unreadWhisperers } = useLobby.getState();
  const isInView = channel !== 'private' || ['', fromRoleId].includes(chatDrawer.partnerId);
  const isSeen = chatDrawer.open && chatDrawer.channel === channel && isInView;
  if (isSeen && channel !== 'private') return;
  useLobby.setState({
    unreadChat: { ...unreadChat, [channel]: (unreadChat[channel] ?? 0) + 1 },
    unreadWhisperers: channel === 'private' ? [...unreadWhisperers, fromRoleId] : unreadWhisperers,
  });
  // The server learns that it was read, too.
  if (isSeen) noteWhispersSeen(fromRoleId);
}
