import { create } from 'zustand';
import type { ModeNames } from '#catalog/mode-cards';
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
  QueueStatus,
  ReadyCheck,
} from '#shared/lobby/lobby-records';

export interface LocalMatch {
  modeId: string;
  isRankedBp: boolean;
  /** What its card was called, where that isn't the name of the mode. */
  names?: ModeNames;
}

/** Where the player stands on the way into a match, and what is said there. */
export interface LobbyState {
  roleId: string;
  /** The socket's own round trip. */
  rttMs: number | null;
  /** How far the server's clock is ahead of this device's. */
  clockOffsetMs: number;
  party: PartyState | null;
  pendingInvite: PartyInvite | null;
  reservation: PartyReservation | null;
  queue: QueueStatus | null;
  /** The server's ready check, and the one that a match against bots makes for itself. */
  readyCheck: ReadyCheck | null;
  localReadyCheck: ReadyCheck | null;
  /** What the draft against bots is for. */
  localMatch: LocalMatch | null;
  customRoom: CustomRoomView | null;
  onlineDraft: { draft: DraftView; modeId: string; seatsMeta: DraftSeatMeta[] } | null;
  /** Shown until the battle has its first units. */
  matchStart: MatchStartInfo | null;
  lastMatch: { matchId: string; summary: MatchSettlementSummary } | null;

  partyChat: LobbyChatLine[];
  draftChat: LobbyChatLine[];
  /** World, recruiting, sect, private and system lines together. */
  worldChat: LobbyChatLine[];
  unreadChat: Partial<Record<LobbyChatChannel, number>>;
  chatDrawer: { open: boolean; channel: LobbyChatChannel };
}

export const useLobby = create<LobbyState>(() => ({
  roleId: 'local_host',
  rttMs: null,
  clockOffsetMs: 0,
  party: null,
  pendingInvite: null,
  reservation: null,
  queue: null,
  readyCheck: null,
  localReadyCheck: null,
  localMatch: null,
  customRoom: null,
  onlineDraft: null,
  matchStart: null,
  lastMatch: null,
  partyChat: [],
  draftChat: [],
  worldChat: [],
  unreadChat: {},
  chatDrawer: { open: false, channel: 'world' },
}));

/** Also turns an open drawer to another channel. What is shown counts as read. */
export function openChatDrawer(channel = useLobby.getState().chatDrawer.channel): void {
  useLobby.setState(({ unreadChat }) => ({
    chatDrawer: { open: true, channel },
    unreadChat: { ...unreadChat, [channel]: 0 },
  }));
}

/** For lines that were read outside the drawer. */
export function noteLinesSeen(channel: LobbyChatChannel, count = 1): void {
  useLobby.setState(({ unreadChat }) => ({
    unreadChat: { ...unreadChat, [channel]: Math.max(0, (unreadChat[channel] ?? 0) - count) },
  }));
}

export function closeChatDrawer(): void {
  useLobby.setState(({ chatDrawer }) => ({ chatDrawer: { ...chatDrawer, open: false } }));
}

/** Lines kept besides the newest. */
const KEPT_TEAM_LINES = 40;
const KEPT_WORLD_LINES = 150;

export function addChatLine(line: LobbyChatLine): void {
  const { partyChat, draftChat, worldChat, unreadChat, chatDrawer } = useLobby.getState();
  const { channel } = line;
  switch (channel) {
    case 'party':
      useLobby.setState({ partyChat: [...partyChat.slice(-KEPT_TEAM_LINES), line] });
      return;
    case 'draft':
      useLobby.setState({ draftChat: [...draftChat.slice(-KEPT_TEAM_LINES), line] });
      return;
    case 'world':
    case 'recruit':
    case 'sect':
    case 'private':
    case 'system': {
      const isSeen = chatDrawer.open && chatDrawer.channel === channel;
      useLobby.setState({
        worldChat: [...worldChat.slice(-KEPT_WORLD_LINES), line],
        unreadChat: isSeen ? unreadChat : { ...unreadChat, [channel]: (unreadChat[channel] ?? 0) + 1 },
      });
    }
  }
}
