import { apiClient } from '#app/account/api-client';
import type { MatchmakingStats } from '#shared/account-api/lobby';
import type { ActiveBattleMatch, LiveMatch } from '#shared/lobby/running-matches';
import type { RankRecord } from '#shared/matchmaking/rank-record';

/**
 * What the hub reads of other subjects' operations, and no more of their replies than that. It does without any of
 * them: one that the table of operations lacks counts as one that failed.
 */
export const hubOperations: Partial<HubOperations> = apiClient;

interface HubOperations {
  pingHealth(): Promise<number | undefined>;
  rankMe(regionId: string): Promise<{ rank?: RankRecord | null }>;
  friends(regionId: string): Promise<{ friends: FriendRecord[]; requests: unknown[] }>;
  mails(regionId: string): Promise<{ unread: number }>;
  getLoadout(): Promise<{ loadout: object & { selectedSkins?: Record<string, string> } }>;
  activeBattle(): Promise<{ match?: ActiveBattleMatch | null }>;
  liveSpectate(regionId: string): Promise<{ matches: LiveMatch[] }>;
}

export type ServerStats = Partial<MatchmakingStats>;

export interface FriendRecord {
  roleId: string;
  name: string;
  remark?: string;
  avatarHeroId: string;
  status: string;
  relationType?: string | null;
  relationStatus?: string | null;
  intimacy?: number;
}
