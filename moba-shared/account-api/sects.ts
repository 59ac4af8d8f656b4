/*
 * Defines two sets of operations on sects. The first works within a region that the caller names;
 * the second, under `/world-sects`, takes no region and replies with shorter records. Lists can be
 * read without a session, while a player's own status and the changes need one. Payments, reviews
 * and changes of membership are settled once, so that a repeated request gets the first reply.
 * Check-ins are settled per day, because their request looks the same each day.
 */
import type { CurrencyBalances } from '../economy/currencies';
import type { RewardGrant } from '../economy/reward-grants';
import type { SectRoleId } from '../social/sect-roles';
import type { SECT_CHECK_IN, SectGrowth, SectMemberAction } from '../social/sect-rules';
import { allow, get, inRegion, post, repeatable, settledDaily, settledOnce } from './operation';

/**
 * `updateSectSettings` sends these as a whole, so unchanged fields must be filled in with their
 * current values.
 */
export interface SectSettings {
  mottoZh: string;
  announcement: string;
  autoApprove: boolean;
  minLevel: number;
  crestId: number;
}

/**
 * Has no announcement, so a sect is founded without one; it can be set later through the settings.
 */
export interface SectCharter extends Omit<SectSettings, 'announcement'> {
  nameZh: string;
  regionTag: string;
}

export interface SectSummary extends SectCharter, SectGrowth {
  sectId: string;
  leaderName: string;
  weeklyActivity: number;
  memberCount: number;
  maxMembers: number;
}

export interface SectMember {
  roleId: string;
  name: string;
  role: SectRoleId;
  roleLabelZh: string;
  avatarHeroId: string;
  status: string;
  level: number;
  contribution: number;
  weeklyContribution: number;
}

/**
 * Brings back the announcement, which `SectSummary` lacks because it is built on the charter.
 * Public lists therefore don't carry it.
 */
export interface OwnSect extends SectSummary, SectSettings {
  members: SectMember[];
}

export interface SectApplication extends Pick<SectMember, 'name' | 'avatarHeroId' | 'level'> {
  /**
   * Identifies the application, not the applicant; `reviewSectApp` expects it as `applicationId`.
   */
  id: string;
  message: string;
}

export interface SectQuest {
  /**
   * Passed to `claimSectQuest` as `questId`.
   */
  id: string;
  titleZh: string;
  titleEn: string;
  rewards: readonly RewardGrant[];
  progress: number;
  target: number;
  done: boolean;
  claimed: boolean;
}

export interface MySectStatus {
  /**
   * This, `mySect` and `myRole` can each be null, and checking one does not narrow the types of
   * the others.
   */
  sectId: string | null;
  mySect: OwnSect | null;
  myRole: SectRoleId | null;
  checkedInToday: boolean;
  /** Empty for members who may not review applications. */
  applications: SectApplication[];
  weeklyQuests: SectQuest[];
}

export interface FormingSect extends SectCharter {
  /**
   * Names the sect in `supportSectForming`. That reply returns the forming sects again and, if
   * there is one, the promoted sect.
   */
  formingId: string;
  founderName: string;
  hoursLeft: number;
  supporters: { roleId: string }[];
  targetCount: number;
}

/**
 * A short description of a sect, for callers that do not name a region; the region of the last played role
 * is used.
 */
export interface WorldSectRecord extends SectGrowth {
  sectId: string;
  nameZh: string;
  nameEn: string;
  mottoZh: string;
  mottoEn: string;
  color: string;
  crestId: number;
  memberCount: number;
  /** A member's role is given as its Chinese title. */
  members: { playerId: string; name: string; role: string; level: number; contribution: number }[];
}

/**
 * Also part of the reply to `sectCheckIn`, so the caller can replace its status at once. The reply
 * to `socialSectCheckIn` has just the reward and balances.
 */
export interface WorldSectStatus {
  todayKey: string;
  checkedInToday: boolean;
  totalCheckIns: number;
  sectId: string | null;
  mySect: WorldSectRecord | null;
}

export interface Paid {
  balances: CurrencyBalances;
}

/**
 * The reward's type is taken from the constant in the sect rules, so changing that constant
 * changes this reply too. The import is for types alone and loads nothing at run time.
 */
type CheckedIn = Paid & { reward: typeof SECT_CHECK_IN };
/**
 * Generic because a regional donation returns a `SectSummary` and the other one a
 * `WorldSectRecord`.
 */
type Donated<Sect> = Paid & { sect: Sect; leveledUp: boolean };

/**
 * Puts the region and the charter's fields side by side in one flat body. The charter is spread
 * last, so a field called `regionId` in it would replace the argument; it has `regionTag` instead.
 */
const withCharter = (regionId: string, charter: SectCharter) => ({ regionId, ...charter });

/**
 * `settledOnce` and `settledDaily` accept only operations that need a session, so the type checker
 * rejects them around `allow`. Without the daily mark, tomorrow's `{ regionId }` would be answered
 * with today's check-in.
 */
export const SECT_OPERATIONS = {
  socialSects: allow('open', get('/sects', inRegion).answers<{ sects: SectSummary[] }>()),
  socialSectForming: allow('open', get('/sects/forming', inRegion).answers<{ forming: FormingSect[] }>()),
  mySectStatus: get('/sects/mine', inRegion).answers<MySectStatus>(),
  createSocialSect: settledOnce(post('/sects', withCharter).answers<Paid & { sect: SectSummary }>()),
  startSectForming: settledOnce(post('/sects/forming', withCharter).answers()),
  /** Supports the new sect, or withdraws the support. */
  supportSectForming: settledOnce(
    post('/sects/forming/support', (regionId: string, formingId: string) => ({
      regionId,
      formingId,
    })).answers<{ forming: FormingSect[]; supported: boolean; promotedSect?: SectSummary }>(),
  ),
  joinSocialSect: repeatable(
    settledOnce(
      post('/sects/join', (regionId: string, sectId: string, message?: string) => ({
        regionId,
        sectId,
        message,
      })).answers<{ status: 'joined' | 'applied' }>(),
    ),
  ),
  leaveSocialSect: repeatable(settledOnce(post('/sects/leave', inRegion).answers())),
  socialSectCheckIn: settledDaily(post('/sects/check-in', inRegion).answers<CheckedIn>()),
  socialSectDonate: settledOnce(
    post('/sects/donate', (regionId: string, amount: number) => ({
      regionId,
      amount,
    })).answers<Donated<SectSummary>>(),
  ),
  claimSectQuest: settledOnce(
    post('/sects/quests', (regionId: string, questId: string) => ({ regionId, questId })).answers<Paid>(),
  ),
  reviewSectApp: settledOnce(
    post('/sects/applications', (regionId: string, applicationId: string, approve: boolean) => ({
      regionId,
      applicationId,
      approve,
    })).answers(),
  ),
  /** Refused if the member no longer has the rank that the caller has seen. */
  manageSectMember: repeatable(
    settledOnce(
      post(
        '/sects/members',
        (regionId: string, roleId: string, action: SectMemberAction, seenRole?: string) => ({
          regionId,
          roleId,
          action,
          seenRole,
        }),
      ).answers(),
    ),
  ),
  updateSectSettings: repeatable(
    settledOnce(
      post('/sects/settings', (regionId: string, settings: SectSettings) => ({
        regionId,
        ...settings,
      })).answers(),
    ),
  ),

  /** Sects that accept new members without an application. */
  worldSects: allow('optional', get('/world-sects').answers<{ sects: WorldSectRecord[] }>()),
  sectStatus: get('/world-sects/mine').answers<WorldSectStatus>(),
  joinSect: repeatable(
    settledOnce(
      post('/world-sects/join', (sectId: string) => ({ sectId })).answers<{ sect: WorldSectRecord }>(),
    ),
  ),
  sectCheckIn: settledDaily(post('/world-sects/check-in').answers<CheckedIn & WorldSectStatus>()),
  donateSect: settledOnce(
    post('/world-sects/donate', (amount: number) => ({ amount })).answers<Donated<WorldSectRecord>>(),
  ),
};
