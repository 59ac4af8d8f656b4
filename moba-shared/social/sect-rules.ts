/*
 * Holds the fixed numbers of the sect system and the pure rules computed from them. Roles are
 * compared through their rank, which decides who may review applications and whom a member may
 * manage. Growth turns a donation into a new state without changing the old one, and capacity
 * follows from the level.
 */
import { gold, jade } from '#shared/economy/reward-grants';
import { SECT_ROLES, type SectRoleId } from './sect-roles';

export const SECT_CRESTS = [1, 2, 3, 4, 5, 6] as const;
export const SECT_TEXT_LIMITS = {
  minName: 2,
  name: 12,
  regionTag: 12,
  motto: 60,
  announcement: 200,
  message: 60,
};
export const SECT_FOUNDING_GOLD = 2000;
/** Requirements for founding a sect without paying. */
export const SECT_FORMING = { supporters: 5, hours: 72 };
export const SECT_CHECK_IN = { spiritStone: 200, jade: 15, sectActivity: 50 };
export const SECT_DONATIONS = [100, 500, 2000] as const;
export const MAX_SECT_MEMBERS = 50;

/** Progress belongs to the account, so changing sects does not reset it. */
export const SECT_QUESTS = [
  {
    id: 'sq_check_in',
    titleZh: '本周宗门签到 3 次',
    titleEn: 'Check in 3 times',
    action: 'sect_check_in',
    target: 3,
    rewards: [gold(300)],
  },
  {
    id: 'sq_donate',
    titleZh: '本周捐献 500 金币',
    titleEn: 'Donate 500 gold',
    action: 'sect_donation',
    target: 500,
    rewards: [jade(30)],
  },
  {
    id: 'sq_matches',
    titleZh: '本周完成 5 场对局',
    titleEn: 'Play 5 matches',
    action: 'match_played',
    target: 5,
    rewards: [gold(500)],
  },
] as const;

export const SECT_MEMBER_ACTIONS = ['promote', 'demote', 'transfer_leader', 'kick'] as const;
export type SectMemberAction = (typeof SECT_MEMBER_ACTIONS)[number];

export function sectRank(role: SectRoleId | null | undefined): number {
  // No role, or one missing from the table at run time, ranks 0 and so lies below a disciple.
  return (role && SECT_ROLES[role]?.rank) || 0;
}

export const mayReviewApplications = (role: SectRoleId | null) => sectRank(role) >= SECT_ROLES.elder.rank;
export const isSectOfficer = (role: SectRoleId | null) => sectRank(role) >= SECT_ROLES.vice_leader.rank;

/** What a member may do to another one. Only those with a lower rank can be managed, so never oneself. */
export function allowedMemberActions(own: SectRoleId | null, other: SectRoleId): SectMemberAction[] {
  // The fallback to 1 treats an unknown role of the other member as a disciple.
  if (sectRank(own) <= (sectRank(other) || 1)) return [];
  // An elder passes the rank check against a disciple but is no officer, so only kick remains for
  // that pair.
  const isAllowed: Record<SectMemberAction, boolean> = {
    promote: isSectOfficer(own) && other !== 'vice_leader',
    demote: isSectOfficer(own) && other !== 'disciple',
    transfer_leader: own === 'leader',
    kick: true,
  };
  return SECT_MEMBER_ACTIONS.filter((action) => isAllowed[action]);
}

export interface SectGrowth {
  level: number;
  contribution: number;
  nextLevelReq: number;
}

export const NEW_SECT: SectGrowth = { level: 1, contribution: 0, nextLevelReq: 1000 };

/** A single donation raises the level by one at most. */
export function growSect({ level, contribution, nextLevelReq }: SectGrowth, gift: number): SectGrowth {
  // Contribution is a running total that a new level does not reset. From NEW_SECT, a gift of 1000
  // leads to level 2 with 1450 as the next requirement.
  const grown = { level, contribution: contribution + gift, nextLevelReq };
  return grown.contribution < nextLevelReq
    ? grown
    : { ...grown, level: level + 1, nextLevelReq: Math.round(nextLevelReq * 1.45) };
}

export function sectCapacity(level: number): number {
  // Level 1 holds 30 members, and level 5 reaches the cap of 50.
  return Math.min(MAX_SECT_MEMBERS, 25 + 5 * level);
}
