import type { LaneId, Vec2 } from '#core/model/basics';

/*
 * Notes that the bots of a team leave for each other on their blackboard. Times are match seconds. A note with an
 * `expiresAt` is read through `liveNote` only: an expired one does not exist.
 */

export interface ExpiringNote {
  /** The first moment at which the note no longer counts. */
  expiresAt: number;
}

/** The note while it lives, else nothing. Every reader of a team's notes asks here. */
export function liveNote<Note extends ExpiringNote>(
  note: Note | null | undefined,
  timeSec: number,
): Note | undefined {
  return note && timeSec < note.expiresAt ? note : undefined;
}

/** Somebody attacks an enemy laner and asks for company. */
export interface GankCall extends ExpiringNote {
  callerId: number;
  /** A second roamer who is bound to the call. */
  coRoamerId?: number;
  lane: LaneId;
  targetHeroId: number;
  rallyPos: Vec2;
  /** The ganker has been there. */
  hasRallied?: boolean;
  /** 0 when the rally point is in no bush. */
  bushId: number;
  /** Tells one call from the next. */
  createdAt: number;
  lastKnownTargetPos: Vec2;
  targetLastSeenAt: number;
  /** The fight may go on under the target's turret. */
  isDive: boolean;
}

export interface AmbushPlan extends ExpiringNote {
  leaderId: number;
  bushId: number;
  pos: Vec2;
  lane: LaneId;
  participants: number[];
  createdAt: number;
}

export interface DivePlan extends ExpiringNote {
  turretId: number;
  targetHeroId: number;
  /** Who takes the turret's shots. */
  primaryTankId: number;
  /** The one who decided comes first. */
  participants: number[];
  createdAt: number;
}

/** A raid on a buff camp of the enemy, or on a river crab. */
export interface BuffRaidPlan extends ExpiringNote {
  campId: string;
  pos: Vec2;
  participants: number[];
}

/** The jungler leaves a buff to an ally. */
export interface BuffHandoffPlan extends ExpiringNote {
  campId: string;
  buffType: 'blue' | 'red';
  pos: Vec2;
  junglerId: number;
  recipientId: number;
  createdAt: number;
}

export interface TeamEngageWindow extends ExpiringNote, Vec2 {
  targetId: number;
  initiatorId: number;
}

/** What a person's ping means to the bots. */
export type HumanPingIntent =
  | 'retreat'
  | 'missing'
  | 'assist'
  | 'objective_dragon'
  | 'objective_baron'
  | 'objective_herald'
  | 'buff_raid'
  | 'focus_hero'
  | 'siege';

export interface HumanPingNote extends ExpiringNote, Vec2 {
  pingType: number;
  intent: HumanPingIntent;
  /** 0 for none. */
  targetId: number;
  issuerUnitId: number;
  createdAt: number;
}

/** What the people of a team are working on. */
export interface HumanObjectiveAssist extends Vec2 {
  kind: 'dragon' | 'baron' | 'pioneer' | 'turret';
  unitId: number;
}

export type WardRoleHint = 'top' | 'jungle' | 'mid' | 'bot' | 'support' | 'any';

export const WARD_PRIORITY = { important: 4, pressing: 5 } as const;

export interface WardRequest extends Vec2 {
  /** 0 for none. */
  bushId: number;
  /** See `WARD_PRIORITY`. */
  priority: number;
  /** "lv1_invade_ward", "pit_control_ward" ...: one request for each reason or bush. */
  reason: string;
  roleHint?: WardRoleHint;
  /** Breaks ties; 50 when absent. */
  score?: number;
}

/** A fight that members nearby should join. */
export interface ActiveSkirmish extends Vec2 {
  isJungleInvade: boolean;
  /** Tells one skirmish from the next. */
  startedAt: number;
}
