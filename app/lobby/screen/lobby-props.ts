/*
 * Declares what the lobby's views receive from outside. Values flow down as read-only data, and
 * each action goes back up through a callback, so a view changes nothing in here by itself.
 */
import type { AccountProfile } from '#app/account/account-profile';
import type { ControlMode } from '#app/settings/client-settings';
import type { AppPanel } from '#app/shell/shell-model';
import type { Friend } from '#shared/account-api/friends';
import type { MatchmakingStats } from '#shared/account-api/lobby';
import type { LobbyChatLine } from '#shared/lobby/lobby-records';
import type { RankInfo } from '#shared/matchmaking/rank-record';

/** Data and actions for both layouts of the lobby. */
export interface LobbyProps {
  profile: AccountProfile;
  rank: RankInfo | null;
  serverStats: Partial<MatchmakingStats> | null;
  serverOnline: boolean;
  regionId: string;
  friends: readonly Friend[];
  selectedHeroId: string;
  selectedSkinId: string | undefined;
  effectiveControlMode: ControlMode;
  unreadMailCount: number;
  onlineFriendCount: number;
  socialBadgeCount: number;
  unreadChatCount: number;
  eventBadgeCount: number;
  /**
   * With null, the ping display says offline, even while `serverOnline` is true.
   */
  pingMs: number | null;
  /**
   * A percentage from 0 to 100. Null is drawn as an empty bar.
   */
  accountXpPct: number | null;
  latestChatTickers: readonly LobbyChatLine[];
  isModalOpen: boolean;

  onSelectHero: (heroId: string) => void;
  onSelectSkin: (skinId: string) => void;
  onEnterPartyMode: (modeId: string) => unknown;
  onOpenRankedHall: () => void;
  onQuickStartMode: (modeId: string, variant: string) => void;
  /**
   * `subject` narrows down what the panel shows: the mail button passes `'social'` with `'mail'`.
   */
  onOpenModal: (name: AppPanel, subject?: string) => void;
  onOpenCurrencyEarn: () => void;
  onOpenChatDrawer: () => void;
  onInspectPlayer: (roleId: string) => void;
  onOpenOpenWorld: () => void;
  onOpenStageMode: () => void;
  onToggleControlMode: () => void;
  onBackToGate: () => void;
  onInviteFriend: (roleId: string, name: string) => unknown;
}
