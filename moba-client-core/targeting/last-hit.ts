import { minionTypeFromSubtype } from '#core/catalogs/minion-skins';
import { resistanceMultiplier } from '#core/combat/damage/resistance';
import { armorOfMinion } from '#core/lanes/minion-stats';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/**
 * Whether a basic attack with this much attack damage kills the unit. Only the armor of minions is known. Wards lose one
 * point with each blow.
 */
export function diesToHit({ kind, subType, hp, maxHp }: InterpolatedUnit, attackDamage: number): boolean {
  if (kind === 'ward') return hp <= 1;
  if (kind !== 'minion' || hp > attackDamage) return hp <= attackDamage;
  const armor = armorOfMinion(minionTypeFromSubtype(subType), maxHp);
  return hp <= attackDamage * resistanceMultiplier(armor);
}
