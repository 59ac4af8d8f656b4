import type { SkillKey } from '#core/model/basics';

/*
 * What the stage mode and the open world both show of a fight. Positions are metres on the ground (x, z); a facing
 * f points along (sin f, cos f).
 */

export type PveCc = 'none' | 'stun' | 'root' | 'knockup' | 'knockback' | 'pull' | 'slow';

export type PveCombatEventKind =
  | 'skill_cast'
  | 'damage'
  | 'crit'
  | 'heal'
  | 'kill'
  | 'dodge'
  | 'cc'
  | 'telegraph_detonate'
  | 'pillar_stun'
  | 'callout'
  | 'levelup'
  | 'gather'
  | 'pickup'
  | 'combat_command';

/** Something for the view to show once. */
export interface PveCombatEvent {
  id: number;
  kind: PveCombatEventKind;
  x: number;
  /** Heights are the open world's; an arena is flat. */
  y?: number;
  z: number;
  sourceId?: string;
  targetId?: string;
  targetX?: number;
  targetZ?: number;
  heroId?: string;
  /** A "skill_cast" without a slot is an auto attack. */
  slot?: SkillKey;
  /** A "combat_command" with neither these nor a slot is an auto attack. */
  spellIndex?: number;
  itemIndex?: number;
  /** This "dodge" is the player's roll. */
  dodgeInput?: boolean;
  label?: string;
  radius?: number;
  value?: number;
  color?: string;
}

/** The ground that a warning covers. */
export interface TelegraphArea {
  shape: 'circle' | 'line' | 'cone';
  /** The circle's centre, the line's start or the cone's apex. */
  x: number;
  z: number;
  dirX: number;
  dirZ: number;
  /** Reach of a circle or cone, half the width of a line. */
  radius: number;
  length: number;
  /** The cone's full opening. */
  angleRad: number;
}

/** A warning on the ground; it strikes once, when `elapsed` reaches `duration`. */
export interface PveTelegraph extends TelegraphArea {
  id: string;
  /** An enemy's id, or "player". */
  sourceId: string;
  fromPlayer: boolean;
  y?: number;
  elapsed: number;
  duration: number;
  damage: number;
  cc: PveCc;
  ccDuration: number;
  color: string;
  labelZh?: string;
  locked?: boolean;
  /** Its source runs along the line when it strikes. */
  isCharge?: boolean;
  examWave?: boolean;
  /** The lesson's record of it: the player's escape, or the aim of the player's own circle. */
  evasionOpportunityId?: string;
  trialCastIndex?: number;
}

export interface PveProjectile {
  id: string;
  fromPlayer: boolean;
  heroId?: string;
  slot?: SkillKey;
  /** The enemy that shot it. */
  sourceId?: string;
  x: number;
  y?: number;
  z: number;
  vx: number;
  vz: number;
  damage: number;
  radius: number;
  color: string;
  cc: PveCc;
  ccDuration: number;
  pierce: boolean;
  hitIds: string[];
  ttl: number;
  skillOpportunityId?: string;
  trialCastIndex?: number;
}
