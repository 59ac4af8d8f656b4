import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import type { Unit } from '#core/model/unit';

/** Heroes who deal most of their team's damage and are easy to kill. */
export function isCarry({ heroId = '' }: Unit): boolean {
  const { archetype } = getBotHeroProfile(heroId);
  return archetype === 'marksman' || archetype === 'mage';
}

const PRIZED_KILLS = 3;

/** These heroes, and those who have become as valuable. */
export function isPrizedTarget(hero: Unit): boolean {
  return isCarry(hero) || hero.kills >= PRIZED_KILLS;
}
