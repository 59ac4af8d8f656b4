/** Basic types and constants used everywhere. */

export interface Vec2 {
  x: number;
  y: number;
}

export type PlayTeam = 'blue' | 'red';
export const PLAY_TEAMS: readonly PlayTeam[] = ['blue', 'red'];
export type Team = PlayTeam | 'neutral';

export type UnitKind =
  'hero' | 'minion' | 'monster' | 'turret' | 'inhibitor' | 'nexus' | 'ward' | 'summon' | 'flag';

export type LaneId = 'top' | 'mid' | 'bot';
export type SkillKey = 'Q' | 'W' | 'E' | 'R';
export const SKILL_KEYS: readonly SkillKey[] = ['Q', 'W', 'E', 'R'];

export type ResourceType = 'mana' | 'energy' | 'none';
export type DamageType = 'physical' | 'magical' | 'true';

/** The simulation's fixed step, in seconds. */
export const TICK_DT = 1 / 30;
export const TICKS_PER_SECOND = 30;
/** Times are sums of ticks, which don't add up to whole seconds exactly: a difference this small is rounding. */
export const TIME_SLACK = 1e-6;

/**
 * The id counters of one world. Every unit refers to its world's record, so that functions without a
 * context can number shields, crowd control, missiles and areas. This way the same seed always gives the
 * same ids.
 */
export interface WorldIds {
  nextRecordId: number;
}

export function enemyTeam(team: PlayTeam): PlayTeam {
  return team === 'blue' ? 'red' : 'blue';
}
