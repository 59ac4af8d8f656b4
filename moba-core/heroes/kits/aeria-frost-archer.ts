/*
 * Makes hits slow the target, and adds physical damage if the target was slowed already. The
 * numbers come from the hero's data record, and the world reaches the function through the
 * passive's hit hook.
 */
import { AERIA_FROST_ARCHER } from '#core/heroes/data/heroes/aeria-frost-archer';
import type { HeroKit } from '#core/heroes/kits/hero-kit';
import { applyKitCc, dealBonusDamage } from '#core/heroes/kits/kit-effects';
import { isValidSkillTarget } from '#core/heroes/kits/kit-targets';
import { hasCc } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const { passive } = AERIA_FROST_ARCHER;

/** A marksman whose arrows slow, and deal more damage to slowed targets. */
export const AERIA_FROST_ARCHER_KIT: HeroKit = {
  roles: ['射手', '辅助'],
  passive: { onHit: chill },
};

function chill(world: World, aeria: Unit, target: Unit): void {
  if (!isValidSkillTarget(aeria, target)) return;
  const { slowAmount, slowSec, adRatio } = passive.numbers;
  // Must be read before the new slow is applied, or the first hit would count as one on a slowed
  // target. The source of the slow does not matter.
  const wasSlowed = hasCc(target, 'slow');
  const slow = { duration: slowSec, magnitude: slowAmount, key: 'aeria_frost_slow' };
  applyKitCc(world, aeria, target, { type: 'slow', ...slow });
  if (!wasSlowed) return;
  const amount = adRatio * aeria.stats.ad;
  dealBonusDamage(world, aeria, target, { key: passive.id, amount, damageType: 'physical' });
}
