import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { Team } from '#core/model/basics';

/** Classifies missiles and areas by their keys, so that bots know which ones are dangerous. */

/** Missiles that always count as major, regardless of name and size. */
export const UltimateMissileKeys: ReadonlySet<string> = new Set();

const MAJOR_RADIUS = 95;

export function isMajorSkillshot(key: string, radius: number): boolean {
  return isUltimateMissile(key) || radius >= MAJOR_RADIUS;
}

/** A missile's key is its skill's id, possibly with a suffix. */
export function isUltimateMissile(key: string): boolean {
  return UltimateMissileKeys.has(key) || key.endsWith('_r') || key.includes('_r_');
}

/** Attacks of camps and epic monsters that should be avoided. */
export const BossSkillZoneKeys: ReadonlySet<string> = new Set([
  'baron_acid',
  'baron_acid_pool',
  'baron_void_line',
  'baron_spikes',
  'baron_rift_spikes',
  'baron_spike',
  'baron_tail_sweep',
  'dragon_cone',
  'dragon_fire_cone',
  'dragon_fire_meteors',
  'dragon_mountain_quake',
  'dragon_mountain_spire',
  'dragon_ocean_surge',
  'dragon_ocean_geyser',
  'dragon_cloud_gust',
  'dragon_cloud_cyclone',
  'dragon_thunder_chain',
  'dragon_thunder_ring',
  'dragon_flame',
  'elder_dragon_flame',
  'elder_astral_nova',
  'pioneer_charge',
  'pioneer_swipe_charge',
  'golem_boulder_slam',
  'wolf_alpha_bite',
  'yufu_r_deluge',
]);

/** Other areas of an ultimate only show where it has hit. */
const ULTIMATE_ZONE_KEY = /_r(_zone|_deluge)?$/;

export function isBossOrUltimateZone(key: string, team: Team): boolean {
  return team === 'neutral' || BossSkillZoneKeys.has(key) || ULTIMATE_ZONE_KEY.test(key);
}

/** Seconds between two dodges; shorter for skilled bots. */
export function kiteCancelFraction({ kitingSkill }: BotDifficultyProfile): number {
  return Math.max(0.2, 0.84 - 0.62 * kitingSkill);
}
