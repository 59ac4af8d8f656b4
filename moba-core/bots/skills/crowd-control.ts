import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { CC_FLAGS, type CcType, isTargetable } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';

/** Crowd control that prevents a unit from moving away. */
export const HardCcTypes: ReadonlySet<CcType> = new Set<CcType>([
  'stun',
  'airborne',
  'root',
  'charm',
  'fear',
  'taunt',
  'suppression',
  'freeze',
  'sleep',
  'polymorph',
]);

export function isHurtable(unit: Unit): boolean {
  return isTargetable(unit) && (unit.ccMask & CC_FLAGS.invulnerable) === 0;
}

const LEAST_TEAMFIGHT_SKILL = 0.45;
const LEAST_HEALTH = 0.28;
const OVERLAP_SEC = 0.28;

/** Whether the hero is already immobilised for long enough, so that more crowd control would be wasted. */
export function isTargetLockedByCc(
  unit: Unit,
  now: number,
  profile: BotDifficultyProfile,
  minimumHoldSec = 0.25,
): boolean {
  if (profile.teamfightSkill < LEAST_TEAMFIGHT_SKILL || unit.kind !== 'hero') return false;
  if (unit.hp <= LEAST_HEALTH * unit.stats.maxHp) return false;
  let longest = 0;
  for (const { type, expiresAt } of unit.ccs) {
    if (HardCcTypes.has(type)) longest = Math.max(longest, expiresAt - now);
  }
  return longest > minimumHoldSec + OVERLAP_SEC;
}

/** Remaining seconds of stasis; undefined without it. */
export function stasisRemaining({ ccs }: Unit, now: number): number | undefined {
  let longest = 0;
  for (const { type, expiresAt } of ccs) {
    if (type === 'stasis') longest = Math.max(longest, expiresAt - now);
  }
  return longest > 0 ? longest : undefined;
}
