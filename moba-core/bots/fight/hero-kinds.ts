import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import type { Unit } from '#core/model/unit';

/** Who deals its team's damage, and cannot take much. */
export function isCarry({ heroId = '' }: Unit): boolean {
  const { archetype } = getBotHeroProfile(heroId);
  return archetype === 'marksman' || archetype === 'mage';
}

const PRIZED_KILLS = 3;

/** Carries, and whoever has become one. */
export function isPrizedTarget(hero: Unit): boolean {
  return isCarry(hero) || hero.kills >= PRIZED_KILLS;
}
