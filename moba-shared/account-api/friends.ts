import type { CurrencyBalances } from '../economy/currencies';
import type { LobbyChatLine, PresenceStatus } from '../lobby/lobby-records';
import type { RankRecord } from '../matchmaking/rank-record';
import type { IntimacyStanding } from '../social/intimacy-levels';
import type { RelationTypeId } from '../social/relation-types';
import type { MatchHistoryItem, MatchHistoryStats } from './matches';
import { get, post } from './operation';
import type { CallingCard, RoleLooks } from './roles';

/** What every list tells of another player. */
export interface PlayerBrief {
  roleId: string;
  name: string;
  avatarHeroId: string;
  status: PresenceStatus;
  level: number;
  rank: RankRecord | null;
}

export interface Friend extends PlayerBrief {
  /** The caller's own note; the friend never sees it. */
  remark: string;
  intimacy: number;
  relationStatus: 'active' | 'pending' | 'none';
  relationType?: RelationTypeId;
  dailyDewSent: boolean;
}

export interface Acquaintance extends PlayerBrief {
  isFriend: boolean;
  requestSent: boolean;
}

export interface FriendLists {
  friends: Friend[];
  requests: (PlayerBrief & { createdAt: string })[];
  blocks: PlayerBrief[];
  recent: (Acquaintance & { lastPlayedAt: string })[];
  /** The caller appears offline. */
  invisible: boolean;
}

/** A bond, or the proposal of one. Two players have at most one, so the other's id names it. */
export interface Bond {
  relationType: RelationTypeId;
  peerRoleId: string;
  name: string;
  avatarHeroId: string;
}

export type BondLists = Record<'active' | 'incoming' | 'outgoing', Bond[]>;

/** All that a player shows to others. */
export interface PublicProfile extends Acquaintance, RoleLooks {
  likesReceived: number;
  /** By the caller. */
  isBlocked: boolean;
  callingCard?: CallingCard;
  stats: MatchHistoryStats;
  matches: MatchHistoryItem[];
}

export const REMARK_MAX_LENGTH = 24;

const inRegion = (regionId: string) => ({ regionId });
const towards = (regionId: string, roleId: string) => ({ regionId, roleId });

export const FRIEND_OPERATIONS = {
  friends: get('/friends', inRegion).answers<FriendLists>(),
  /** By part of a name or by a whole id; without a query, those who were here last. */
  searchPlayers: get('/players', (regionId: string, query: string) => ({ regionId, query })).answers<{
    players: Acquaintance[];
  }>(),
  publicProfile: get('/players/:roleId', towards).answers<{ player: PublicProfile }>(),
  /** "accepted" when the other had asked first. */
  friendRequest: post(
    '/friends/requests',
    (regionId: string, target: { roleId?: string; name?: string }) => ({
      regionId,
      ...target,
    }),
  ).answers<{ status: 'pending' | 'accepted' }>(),
  friendAction: post(
    '/friends/action',
    (regionId: string, action: 'accept' | 'decline' | 'remove', roleId: string) => ({
      regionId,
      action,
      roleId,
    }),
  ).answers(),
  setFriendRemark: post('/friends/remark', (regionId: string, roleId: string, remark: string | null) => ({
    regionId,
    roleId,
    remark,
  })).answers(),
  /** A block ends the friendship, with its bond. */
  setBlock: post('/friends/block', (regionId: string, roleId: string, blocked: boolean) => ({
    regionId,
    roleId,
    blocked,
  })).answers(),
  sendGift: post('/friends/gifts', (regionId: string, roleId: string, giftId: string) => ({
    regionId,
    roleId,
    giftId,
  })).answers<{ balances: CurrencyBalances; gained: number; intimacyLevel: IntimacyStanding }>(),
  sendPrivateChat: post('/friends/chat', (regionId: string, toRoleId: string, text: string) => ({
    regionId,
    toRoleId,
    text,
  })).answers<{ line: LobbyChatLine; delivered: boolean }>(),

  socialRelations: get('/bonds', inRegion).answers<BondLists>(),
  proposeRelation: post('/bonds', (regionId: string, roleId: string, relationType: string) => ({
    regionId,
    roleId,
    relationType,
  })).answers(),
  respondRelation: post('/bonds/answer', (regionId: string, roleId: string, accept: boolean) => ({
    regionId,
    roleId,
    accept,
  })).answers(),
  /** Also takes a proposal back. */
  unbindRelation: post('/bonds/end', towards).answers(),
};
