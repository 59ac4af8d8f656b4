import type { CurrencyBalances } from '../economy/currencies';
import type { LobbyChatLine, PresenceStatus } from '../lobby/lobby-records';
import type { RankRecord } from '../matchmaking/rank-record';
import type { IntimacyStanding } from '../social/intimacy-levels';
import type { RelationTypeId } from '../social/relation-types';
import type { MatchHistoryItem, MatchHistoryStats } from './matches';
import { get, inRegion, post, repeatable, settledOnce } from './operation';
import type { CallingCard, RoleLooks } from './roles';

/** The data about another player that all lists contain. */
export interface PlayerBrief {
  roleId: string;
  name: string;
  avatarHeroId: string;
  status: PresenceStatus;
  level: number;
  rank: RankRecord | null;
}

export interface Friend extends PlayerBrief {
  /** The caller's private note about the friend. */
  remark: string;
  intimacy: number;
  relationStatus: 'active' | 'pending' | 'none';
  relationType?: RelationTypeId;
  /** Some servers count the levels themselves. */
  intimacyLevel?: IntimacyStanding;
  dailyDewSent: boolean;
}

export interface Acquaintance extends PlayerBrief {
  isFriend: boolean;
  requestSent: boolean;
}

export interface FriendLists {
  friends: Friend[];
  requests: (PlayerBrief & { createdAt: Moment; message?: string })[];
  blocks: PlayerBrief[];
  recent: (Acquaintance & { lastPlayedAt: Moment })[];
  /** Whether the caller appears offline. */
  invisible: boolean;
}

/** A date as text, or epoch milliseconds. */
type Moment = string | number;

/** The lists as servers send them: some leave out what goes without saying, or have another name for it. */
export interface FriendListsReply {
  friends?: (PlayerBrief & Partial<Friend>)[];
  requests?: (PlayerBrief & { fromRoleId?: string; createdAt?: Moment; at?: Moment; message?: string })[];
  blocks?: PlayerBrief[];
  recent?: (Acquaintance & { lastPlayedAt?: Moment; at?: Moment })[];
  invisible?: boolean;
}

/**
 * A special relationship or a proposal for one. Two players have at most one, so it is identified by the
 * other player's id.
 */
export interface Bond {
  relationType: RelationTypeId;
  peerRoleId: string;
  name: string;
  avatarHeroId: string;
}

export type BondLists = Record<'active' | 'incoming' | 'outgoing', Bond[]>;

/** Everything that a player shows to others. */
export interface PublicProfile extends Acquaintance, RoleLooks {
  likesReceived: number;
  /** Whether the caller has blocked this player. */
  isBlocked: boolean;
  callingCard?: CallingCard;
  stats: MatchHistoryStats;
  matches: MatchHistoryItem[];
}

export const REMARK_MAX_LENGTH = 24;

const towards = (regionId: string, roleId: string) => ({ regionId, roleId });

export const FRIEND_OPERATIONS = {
  friends: get('/friends', inRegion).answers<FriendListsReply>(),
  /** Searches by part of a name or a complete id; without a query, returns recently active players. */
  searchPlayers: get('/players', (regionId: string, query: string) => ({ regionId, query })).answers<{
    players: Acquaintance[];
  }>(),
  publicProfile: get('/players/:roleId', towards).answers<{ player: PublicProfile }>(),
  /** "accepted" if the other player had already sent a request. */
  friendRequest: repeatable(
    post('/friends/requests', (regionId: string, target: { roleId?: string; name?: string }) => ({
      regionId,
      ...target,
    })).answers<{ status: 'pending' | 'accepted' }>(),
  ),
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
  /** Friendship and bond rest until nobody blocks the other any more. */
  setBlock: post('/friends/block', (regionId: string, roleId: string, blocked: boolean) => ({
    regionId,
    roleId,
    blocked,
  })).answers(),
  sendGift: settledOnce(
    post('/friends/gifts', (regionId: string, roleId: string, giftId: string) => ({
      regionId,
      roleId,
      giftId,
    })).answers<{ balances: CurrencyBalances; gained: number; intimacyLevel: IntimacyStanding }>(),
  ),
  sendPrivateChat: post(
    '/friends/chat',
    (regionId: string, toRoleId: string, text: string, key?: string) => ({
      regionId,
      toRoleId,
      text,
      key,
    }),
  ).answers<{ line?: LobbyChatLine; delivered: boolean }>(),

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
  /** Can also withdraw a proposal. */
  unbindRelation: post('/bonds/end', towards).answers(),
};
