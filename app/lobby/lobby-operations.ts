/*
 * Narrows the shared API client to the operations that the lobby's screens call, and describes the
 * answers they get. The client is assigned as a partial table, so the compiler still checks the
 * signatures it shares with it, while callers must allow for each operation being undefined.
 * Rankings come back in one common shape, whichever board was asked for.
 */
import { apiClient } from '#app/account/api-client';
import type { CurrencyBalances } from '#shared/economy/currencies';
import type { RankRecord } from '#shared/matchmaking/rank-record';

/** What the lobby's screens read of other subjects' operations. One that the table lacks counts as one that failed. */
export const lobbyOperations: Partial<LobbyOperations> = apiClient;

interface LobbyOperations {
  readonly loggedIn: boolean;
  modes(): Promise<{ modes: ServerModeStatus[]; playerLevel?: number | null }>;
  friendRequest(regionId: string, to: { roleId: string }): Promise<{ status: string }>;
  /**
   * The record's fields may stand on the answer itself or in the nested rank, which can be null or
   * absent, so a reader has to allow for both.
   */
  rankMe(regionId: string): Promise<RankDetail & { rank?: RankRecord | null }>;
  rankMilestones(regionId: string): Promise<{ milestones: RankMilestone[] }>;
  claimRankMilestone(regionId: string, id: string): Promise<{ balances?: CurrencyBalances }>;
  rankFriendsLeaderboard(regionId: string): Promise<Ranking>;
  rankHeroPowerLeaderboard(regionId: string, limit: number): Promise<Ranking>;
  rankLaneLeaderboard(regionId: string, lane: string, limit: number): Promise<Ranking>;
  leaderboard(regionId: string, offset: number, limit: number): Promise<Ranking>;
}

/** The player's season. */
export interface RankDetail extends RankRecord {
  seasonId?: string;
  games?: number;
  wins?: number;
}

export interface RankMilestone {
  id: string;
  gamesRequired: number;
  labelZh: string;
  rewardSpiritStones: number;
  reached: boolean;
  claimed: boolean;
}

export interface Ranking {
  entries: RankingEntry[];
  /** The friend to overtake next. */
  nextTarget?: { roleId: string; name: string; lpGap: number } | null;
}

/** It has a rank record, or else that record's fields. */
export interface RankingEntry extends Pick<RankRecord, 'tierId' | 'division' | 'stars' | 'points'> {
  pos: number;
  roleId: string;
  name: string;
  avatarHeroId: string;
  games: number;
  wins: number;
  rank?: RankRecord | null;
  isMe?: boolean;
  /**
   * Optional, like the powers below, because the four leaderboard operations share this entry
   * type.
   */
  lane?: string;
  lanePower?: number;
  heroPower?: number;
}

export interface ServerModeStatus {
  id: string;
  minLevel?: number;
  ineligibleReason?: string | null;
  open?: boolean;
  disabled?: boolean;
}
