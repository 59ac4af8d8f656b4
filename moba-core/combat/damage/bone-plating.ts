/*
 * Takes a flat amount off hits between heroes when the target holds the rune, using charges, an
 * expiry time and one attacker id kept in the target's rune state. The block is tested before the
 * trigger, so the triggering hit returns unchanged and only later ones find charges.
 */
import { describeBonePlating } from '#core/combat/damage/modifier-texts';
import { levelScaledValue } from '#core/combat/stat-growth';
import { hasMinorRune } from '#core/combat/unit-loadout';
import type { DamageRequest } from '#core/model/damage';
import type { DamageModifierStep } from '#core/model/damage-trace';

const RUNE = 'r_m_bone';
const COOLDOWN_SEC = 45;
const ACTIVE_SEC = 1.5;
const CHARGES = 3;
const BLOCK_AT_LEVEL_1 = 30;
const BLOCK_AT_LEVEL_18 = 60;

/**
 * Bone plating: the first hit of an enemy hero triggers it and lands in full, that hero's
 * next three hits are reduced. Returns the remaining damage.
 */
export function applyBonePlating(
  request: DamageRequest,
  damage: number,
  now: number,
  steps: DamageModifierStep[] | null,
): number {
  const { source, target } = request;
  const runes = target.runeState;
  // Written as a negated comparison so that NaN leaves here too, along with 0 and negative damage.
  if (!(damage > 0) || request.isProc || runes === null || source === null) return damage;
  if (source.kind !== 'hero' || target.kind !== 'hero' || !hasMinorRune(target, RUNE)) return damage;

  const isPlated =
    runes.bonePlatingCharges > 0 &&
    now <= runes.bonePlatingActiveUntil &&
    runes.bonePlatingSourceId === source.id;
  if (isPlated) {
    const block = levelScaledValue(BLOCK_AT_LEVEL_1, BLOCK_AT_LEVEL_18, target.level);
    // With a block of 30, a hit of 20 becomes 0 and still uses up a whole charge.
    const after = Math.max(0, damage - block);
    runes.bonePlatingCharges--;
    steps?.push(describeBonePlating(damage, after, block, runes.bonePlatingCharges));
    return after;
  }
  // A missing entry counts as ready. The cooldown starts with the trigger, so another hero's hit
  // cannot take over the plating while it runs.
  if ((runes.cooldowns.get(RUNE) ?? 0) <= 0) {
    runes.cooldowns.set(RUNE, COOLDOWN_SEC);
    runes.bonePlatingActiveUntil = now + ACTIVE_SEC;
    runes.bonePlatingSourceId = source.id;
    runes.bonePlatingCharges = CHARGES;
  }
  return damage;
}
