/*
 * Describes what the party's panel needs: the state to show and a callback for each action of the
 * player. Several parts of the panel take the whole object, which lets the panel swap one callback
 * for a part of the tree, as it does with `onJoinByCode` in the drawer.
 */
import type { SeatRole } from '#core/model/systems';
import type { Friend } from '#shared/account-api/friends';
import type { MatchmakingStats } from '#shared/account-api/lobby';
import type { ChatOptions, PartySettings } from '#shared/lobby/lobby-messages';
import type { LobbyChatLine, PartyState } from '#shared/lobby/lobby-records';

export interface PartyRoomProps {
  party: PartyState;
  myRoleId: string;
  friends: readonly Friend[];
  /**
   * While this is null, the panel counts nobody as waiting.
   */
  serverStats: MatchmakingStats | null;
  chatLines: readonly LobbyChatLine[];
  unreadWhispers: number | undefined;
  /**
   * Also true during a ready check.
   */
  isQueuing: boolean;
  regionId: string;

  /**
   * `aiTier` is left out when just the mode changes.
   */
  onChangeMode: (modeId: string, aiTier?: string) => unknown;
  onChangeLanes: (lanes: SeatRole[]) => unknown;
  onInviteFriend: (roleId: string, name: string) => unknown;
  onReserveFriend: (roleId: string, name: string) => unknown;
  onJoinByCode: (code: string) => unknown;
  onKickMember: (roleId: string) => unknown;
  onTransferLeader: (roleId: string) => unknown;
  onUpdateSettings: (settings: PartySettings) => unknown;
  /** Returns true if the party was announced. */
  onRecruitParty: (title?: string) => unknown;
  onRemindReady: () => unknown;
  /**
   * Takes the wanted state rather than flipping the present one, so a repeated call doesn't undo
   * the first.
   */
  onToggleReady: (ready: boolean) => unknown;
  onStartQueue: () => unknown;
  onLeaveParty: () => unknown;
  /** Back to the lobby's other screens. The party goes on. */
  onBack: () => unknown;
  onSendChat: (text: string, options?: ChatOptions) => unknown;
  onInspectPlayer: (roleId: string) => void;
  onOpenGlobalChat: () => void;
  onToast: (text: string) => void;
}
