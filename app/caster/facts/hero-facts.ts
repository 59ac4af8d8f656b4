import { SIDE_NAMES } from '#app/caster/facts/zones';
import type { Hero } from '#app/caster/moment';
import { getSkillCommentary } from '#catalog/heroes/hero-commentary';
import { SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import type { Team } from '#core/model/basics';
import { FIRST_SPELL_SLOT, ULTIMATE_SLOT } from '#core/model/unit-command';
import { bagOf } from '#shared/view/net-worth';
import type { RecentSkillCast } from '#shared/view/spectate-records';

export function hpPercent({ hp, maxHp }: { hp: number; maxHp: number }): number {
  return Math.round((hp / Math.max(1, maxHp)) * 100);
}

/** The hero's own name. The unit may have the name of a player instead. */
export function heroNameOf({ heroId, name }: Pick<Hero, 'heroId' | 'name'>): string {
  return (heroId && sharedHeroRegistry.get(heroId)?.name) || name;
}

/**
 * The name of the hero, with its side if several have the same hero. Among clones of one team, only the players'
 * names tell who is meant.
 */
export function spokenHeroName(hero: Hero, roster: readonly Hero[]): string {
  const { id, heroId, name, team } = hero;
  const twins = roster.filter((other) => other.heroId === heroId && other.id !== id);
  const heroName = heroNameOf(hero);
  if (twins.length === 0) return heroName;
  const isPlayer = name !== heroName;
  return isPlayer && twins.some((twin) => twin.team === team) ? name : `${SIDE_NAMES[team]}${heroName}`;
}

/**
 * Finds the hero that one side of a kill refers to. If there is an id, only the id counts, because a minion
 * may have the name of a hero.
 */
export function findRosterHero(
  roster: readonly Hero[],
  { entityId, heroId, name, team }: { entityId?: number; heroId?: string; name: string; team: Team },
): Hero | undefined {
  if (entityId !== undefined) return roster.find(({ id }) => id === entityId);
  return roster.find((hero) => hero.team === team && (heroId ? hero.heroId === heroId : hero.name === name));
}

export function heroSkillName(heroId: string | undefined, slot: number | undefined): string | undefined {
  return slot === undefined ? undefined : getSkillCommentary(heroId, slot)?.name;
}

export function castName({ spellId, heroId, slot }: RecentSkillCast): string | undefined {
  return spellId ? SUMMONER_SPELLS.get(spellId)?.name : heroSkillName(heroId, slot);
}

export function heroSummonerSpells(hero: Hero): readonly string[] {
  return hero.spells ?? hero.heroDetail?.spells ?? [];
}

export function isJungler(hero: Hero): boolean {
  return heroSummonerSpells(hero).includes('s_smite');
}

/** Null if it is unknown or the ultimate has not been learned. */
export function ultCooldownLeft({ heroDetail }: Hero): number | null {
  return heroDetail?.skillLevels[ULTIMATE_SLOT] ? (heroDetail.cooldownsSec[ULTIMATE_SLOT] ?? null) : null;
}

export function isUltimateReady(hero: Hero): boolean {
  return ultCooldownLeft(hero) === 0;
}

/** Null if it is unknown or the hero does not have the spell. */
export function spellCooldownLeft(hero: Hero, spellId: string): number | null {
  const index = heroSummonerSpells(hero).indexOf(spellId);
  return index < 0 ? null : (hero.heroDetail?.cooldownsSec[FIRST_SPELL_SLOT + index] ?? null);
}

export function isSpellReady(hero: Hero, spellId: string): boolean | null {
  const leftSec = spellCooldownLeft(hero, spellId);
  return leftSec === null ? null : leftSec <= 0;
}

export function summarizeCoreBuild(hero: Hero): { count: number; names: string[] } {
  const names = bagOf(hero.items).flatMap(({ category, name }) => (category === 'legendary' ? name : []));
  return { count: names.length, names };
}

/** Whether a cooldown is known to end before a sentence about it has been said. */
export function isAboutReady(leftSec: number | null): boolean {
  return leftSec !== null && leftSec <= 2;
}

export function isOnFire({ kills, deaths }: Hero): boolean {
  return kills >= 3 && deaths <= 1;
}

export function firstBigItemName({ items }: Hero): string | undefined {
  return bagOf(items).find(({ cost }) => cost >= 2200)?.name;
}
