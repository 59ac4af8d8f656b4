import type { LaneId, Vec2 } from '#core/model/basics';

/*
 * Notes that a team's bots share. Times are match seconds. Notes with an `expiresAt` must be read through
 * `liveNote`, which hides expired ones.
 */

export interface ExpiringNote {
  /** Time from which the note is no longer valid. */
  expiresAt: number;
}

/** Returns the note if it has not expired, otherwise null. All notes must be read through this. */
export function liveNote<Note extends ExpiringNote>(
  note: Note | null | undefined,
  timeSec: number,
): Note | undefined {
  return note && timeSec < note.expiresAt ? note : undefined;
}

/** A bot is attacking an enemy laner and asks allies to join. */
export interface GankCall extends ExpiringNote {
  callerId: number;
  /** A second hero who has agreed to join. */
  coRoamerId?: number;
  lane: LaneId;
  targetHeroId: number;
  rallyPos: Vec2;
  /** Whether the ganker has reached the meeting point. */
  hasRallied?: boolean;
  /** 0 if the meeting point is not in a bush. */
  bushId: number;
  /** Identifies the call. */
  createdAt: number;
  lastKnownTargetPos: Vec2;
  targetLastSeenAt: number;
  /** Whether the attack may continue under the target's turret. */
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
  /** The hero who takes the turret's shots. */
  primaryTankId: number;
  /** The initiator comes first. */
  participants: number[];
  createdAt: number;
}

/** An attack on one of the enemy's buff camps or on a river crab. */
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

/** How bots interpret a human player's ping. */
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
  /** 0 if there is none. */
  targetId: number;
  issuerUnitId: number;
  createdAt: number;
}

/** The objective on which the team's human players are working. */
export interface HumanObjectiveAssist extends Vec2 {
  kind: 'dragon' | 'baron' | 'pioneer' | 'turret';
  unitId: number;
}

export type WardRoleHint = 'top' | 'jungle' | 'mid' | 'bot' | 'support' | 'any';

export const WARD_PRIORITY = { important: 4, pressing: 5 } as const;

export interface WardRequest extends Vec2 {
  /** 0 if there is none. */
  bushId: number;
  /** See `WARD_PRIORITY`. */
  priority: number;
  /** "lv1_invade_ward", "pit_control_ward" ...: at most one request exists for each reason or bush. */
  reason: string;
  roleHint?: WardRoleHint;
  /** Decides between equal priorities; 50 by default. */
  score?: number;
}

/** A fight that nearby allies should join. */
export interface ActiveSkirmish extends Vec2 {
  isJungleInvade: boolean;
  /** Identifies the skirmish. */
  startedAt: number;
}
