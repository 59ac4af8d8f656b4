import type { DraftView } from '#shared/draft/draft-view';
import type {
  CustomRoomView,
  DraftSeatMeta,
  LobbyChatLine,
  LobbyRoom,
  LobbyWelcome,
  MatchSettlementSummary,
  MatchStartInfo,
  NewMailNotice,
  PartyInvite,
  PartyReservation,
  PartyState,
  PresenceStatus,
  QueueStatus,
  ReadyCheck,
  RelationRequest,
  TribunalVerdictNotice,
} from '#shared/lobby/lobby-records';

/** Called for events on the lobby socket. A null record means that something has ended. */
export interface LobbyCallbacks {
  onWelcome?(welcome: LobbyWelcome): void;
  onRtt?(ms: number): void;
  onParty?(party: PartyState | null): void;
  onPartyInvited?(invite: PartyInvite): void;
  onPartyReserved?(reservation: PartyReservation): void;
  onQueue?(queue: QueueStatus | null): void;
  /** The reason tells what happens after an unsuccessful ready check: "requeued" or "declined". */
  onReady?(ready: ReadyCheck | null, reason?: string): void;
  onDraft?(draft: DraftView, modeId: string, seatsMeta: DraftSeatMeta[]): void;
  /** "aborted": a player left; `dodger` may contain the name. `requeued` is false for members of their party. */
  onDraftEnd?(reason: string, dodger?: string, requeued?: boolean): void;
  onCustomRoom?(view: CustomRoomView | null, room: LobbyRoom | null): void;
  onMatchStart?(match: MatchStartInfo): void;
  onMatchEnd?(matchId: string, summary?: MatchSettlementSummary): void;
  onChat?(line: LobbyChatLine): void;
  onPresence?(roleId: string, status: PresenceStatus): void;
  onFriendRequest?(fromRoleId: string, fromName: string, message?: string): void;
  onFriendChanged?(): void;
  onRelationRequest?(request: RelationRequest): void;
  onRelationChanged?(): void;
  onMailNew?(mail: NewMailNotice): void;
  onSectChanged?(sectId: string): void;
  onNotice?(code: string, params?: Record<string, unknown>): void;
  onTribunalVerdict?(verdict: TribunalVerdictNotice): void;
  /** Attempts are numbered from 1. */
  onReconnecting?(attempt: number): void;
  /** Not called after the client has disconnected by itself. */
  onDisconnected?(): void;
  /** An error that does not belong to a request. */
  onError?(text: string): void;
  onKicked?(reason: string): void;
}
