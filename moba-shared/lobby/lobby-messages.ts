import type { PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { MailParams } from '#shared/account-api/mail';
import type { DraftRequest } from '#shared/draft/draft-requests';
import type { DraftView } from '#shared/draft/draft-view';
import type {
  CustomRoomMember,
  DraftSeatMeta,
  LobbyChatChannel,
  LobbyChatLine,
  LobbyRoom,
  LobbyWelcome,
  MatchSettlementSummary,
  MatchStartInfo,
  PartyInvite,
  PartyReservation,
  PartyState,
  PresenceStatus,
  QueueStatus,
  ReadyCheck,
  RelationRequest,
  SoloGame,
  TribunalVerdictNotice,
} from '#shared/lobby/lobby-records';
import type { MessageParams } from '#shared/text/message-format';

/* The lobby socket uses JSON, one object per frame, with its type in `t`. */

export const LOBBY_WS_PATH = '/ws/lobby';
/** How long the lobby keeps a disconnected player's place: enough to reload the page. */
export const PLACE_KEPT_MS = 30_000;

/** Messages from the client. Each contains a number, `rid`, which is repeated in the reply. */
export type LobbyRequest =
  /**
   * A page that reconnects by itself says in `returnsTo` when it was last welcomed. If the player has come from
   * another page since, this one must give way.
   */
  | { t: 'hello'; token: string; regionId: string; returnsTo?: number }
  | { t: 'ping'; at: number }
  | { t: 'presence.invisible'; invisible: boolean }
  /** Holds until the player says otherwise or connects again. */
  | { t: 'presence.playing'; playing?: SoloGame }
  | { t: 'party.create'; modeId: string }
  | { t: 'party.invite' | 'party.kick' | 'party.transferLeader'; roleId: string }
  | { t: 'party.accept' | 'party.decline'; partyId: string }
  | { t: 'party.join' | 'custom.join'; code: string }
  | { t: 'party.mode'; modeId: string; aiTier?: string }
  | { t: 'party.lanes'; lanes: readonly SeatRole[] }
  | { t: 'party.ready'; ready: boolean }
  | ({ t: 'party.settings' | 'party.recruit' } & PartySettings)
  | { t: 'party.reserve'; roleId: string; modeId?: string }
  /** With an id, only that party is left. */
  | { t: 'party.leave'; partyId?: string }
  | { t: 'party.remindReady' }
  | { t: 'queue.start' | 'queue.cancel' | 'ready.accept' | 'ready.decline' | 'draft.leave' }
  | DraftRequest
  | { t: 'custom.create'; mapMode: string; ruleset: string; aiTier?: string }
  | { t: 'custom.move'; side: PlayTeam; slot: number }
  | ({ t: 'custom.update' } & CustomMemberFields)
  | { t: 'custom.start'; withoutLate?: boolean }
  | { t: 'custom.leave' }
  | ({ t: 'chat.send' } & ChatMessage)
  | { t: 'voice.join'; scope: string; muted: boolean }
  | { t: 'voice.leave' }
  | { t: 'voice.state'; muted: boolean; speaking: boolean }
  | { t: 'voice.signal'; toRoleId: string; payload: VoiceSignalPayload };

export const CHAT_MAX_LENGTH = 200;
export const PARTY_TITLE_MAX_LENGTH = 60;

export interface PartySettings {
  title?: string;
}

export type CustomMemberFields = Partial<Pick<CustomRoomMember, 'heroId' | 'skinId' | 'ready'>>;

export interface ChatOptions {
  /** "horn" highlights a message in the realm or recruiting channel and uses up a horn from the bag. */
  kind?: string;
  /** The same for a message that is sent again because its answer was lost, so that others don't read it twice. */
  key?: string;
}

export interface ChatMessage extends ChatOptions {
  channel: Exclude<LobbyChatChannel, 'system'>;
  text: string;
  toRoleId?: string;
}

/** Messages from the server. */
export type LobbyPush =
  | ({ t: 'welcome' } & LobbyWelcome)
  | LobbyReply
  | { t: 'pong'; at: number }
  /** A regular sign of life, so that a client soon notices a lost connection. */
  | { t: 'pulse' }
  | { t: 'kicked'; reason: string }
  | { t: 'notice'; code: string; params?: Record<string, unknown> }
  | { t: 'party'; party: PartyState | null }
  | ({ t: 'party.invited' } & PartyInvite)
  | ({ t: 'party.reserved' } & Omit<PartyReservation, 'at'>)
  | { t: 'queue'; queue: QueueStatus | null }
  | { t: 'ready'; ready: ReadyCheck | null; reason?: string }
  | { t: 'draft'; draft: DraftView; modeId: string; seatsMeta: DraftSeatMeta[] }
  | { t: 'draft.end'; reason: string; dodger?: string; requeued?: boolean }
  | { t: 'custom'; room: LobbyRoom | null }
  | { t: 'match.start'; match: MatchStartInfo }
  | { t: 'match.end'; matchId: string; summary?: MatchSettlementSummary }
  | { t: 'chat'; line: LobbyChatLine }
  | VoicePush
  | { t: 'presence'; roleId: string; status: PresenceStatus }
  | { t: 'friend.request'; fromRoleId: string; fromName: string; message?: string }
  | ({ t: 'relation.request' } & RelationRequest)
  | { t: 'friend.changed' | 'relation.changed' }
  | { t: 'mail.new'; mailId: string; titleKey: string; params?: MailParams; category: string }
  | { t: 'sect.changed'; sectId: string }
  | ({ t: 'tribunal.verdict' } & TribunalVerdictNotice);

export interface LobbyReply {
  t: 'reply';
  rid: number;
  ok: boolean;
  code?: number;
  params?: MessageParams;
}

export type VoicePush =
  | { t: 'voice.roster'; roomId: string; scope: string; peers: VoicePeer[] }
  | { t: 'voice.peer'; roomId: string; action: 'join' | 'leave' | 'update'; peer: VoicePeer }
  | { t: 'voice.signal'; roomId: string; fromRoleId: string; payload: VoiceSignalPayload };

export interface VoicePeer {
  roleId: string;
  name: string;
  muted: boolean;
  speaking: boolean;
}

export type VoiceSignalPayload =
  | { kind: 'offer' | 'answer'; sdp: string }
  | { kind: 'ice'; candidate: string; sdpMid?: string | null; sdpMLineIndex?: number | null };
