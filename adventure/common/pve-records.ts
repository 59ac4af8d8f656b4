import type { SkillKey } from '#core/model/basics';

/*
 * Records of fights shared by stages and open world. Positions are in metres on the ground (x, z); a facing f
 * points along (sin f, cos f).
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

/** An event that is displayed once. */
export interface PveCombatEvent {
  id: number;
  kind: PveCombatEventKind;
  x: number;
  /** Height; only used in the open world, because arenas are flat. */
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

/** The area marked by a warning. */
export interface TelegraphArea {
  shape: 'circle' | 'line' | 'cone';
  /** The centre of a circle, the start of a line or the apex of a cone. */
  x: number;
  z: number;
  dirX: number;
  dirZ: number;
  /** The radius of a circle or cone, half the width of a line. */
  radius: number;
  length: number;
  /** The full angle of a cone. */
  angleRad: number;
}

/** A warning on the ground. The attack hits once, when `elapsed` reaches `duration`. */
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
  /** The attacker charges along the line when the attack hits. */
  isCharge?: boolean;
  examWave?: boolean;
  /** The id under which a lesson records whether the player dodges it, or hits with it. */
  evasionOpportunityId?: string;
  trialCastIndex?: number;
}

export interface PveProjectile {
  id: string;
  fromPlayer: boolean;
  heroId?: string;
  slot?: SkillKey;
  /** The id of the enemy that fired it. */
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
