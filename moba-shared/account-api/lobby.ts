import type { PartyMember, RecruitCard } from '#shared/lobby/lobby-records';
import { allow, get, inRegion } from './operation';

export interface MatchmakingStats {
  onlinePlayers: number;
  realOnlinePlayers: number;
  /** By queue mode: the number of waiting players, and the expected waiting time in seconds. */
  queuesByMode: Record<string, number>;
  estimatedWaitByMode: Record<string, number>;
  /** Another number than before if the account has changed on the player's other devices. Some servers don't tell it. */
  changes?: number;
}

/** A server may tell no more than the way in. */
export interface RecommendedParty extends Partial<RecruitCard> {
  partyId: string;
  code: string;
  leader?: Pick<PartyMember, 'name' | 'avatarHeroId' | 'rank'>;
}

/** Whether the player may join a queue. */
export interface ServerModeStatus {
  id: string;
  minLevel?: number;
  ineligibleReason?: string;
  open?: boolean;
  disabled?: boolean;
}

export const LOBBY_OPERATIONS = {
  modes: allow('optional', get('/modes').answers<{ modes: ServerModeStatus[]; playerLevel?: number }>()),
  matchmakingStats: allow('optional', get('/matchmaking/stats', inRegion).answers<MatchmakingStats>()),
  recommendedParties: get('/matchmaking/parties', (regionId: string, modeId: string) => ({
    regionId,
    modeId,
  })).answers<{
    parties: RecommendedParty[];
  }>(),
};
