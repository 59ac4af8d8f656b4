/*
 * Checks which bot profile is derived from a catalog hero, with one row for each trait that
 * changes the outcome.
 */
import { expect, it } from 'vitest';
import type { CatalogHero } from '#core/heroes/guest-heroes/catalog-hero';
import { deriveCatalogProfile } from '#core/heroes/guest-heroes/guest-bot-profiles';

it.each<[string, Partial<CatalogHero>, object]>([
  ['a melee support', { role: '辅助', rangeType: 'melee' }, { isEngage: true, winConRole: 'engage' }],
  ['a ranged support', { role: '辅助', rangeType: 'ranged' }, { isEngage: false, winConRole: 'peel' }],
  ['a fighter of the jungle', { role: '战士', lanes: ['jungle', 'top'] }, { jungleRoute: 'fast3' }],
  ['a fighter of the top lane', { role: '战士', lanes: ['top'] }, { jungleRoute: 'full_clear' }],
  ['a caster', { damageProfile: 'ap' }, { vsTankItem: 'i_void', defaultSpells: ['s_flash', 's_ignite'] }],
])('the profile of %s follows from its record', (_name, record, profile) => {
  // The row's fields are spread last and replace these defaults, which describe a ranged mage of
  // the middle lane with a single summoner spell.
  const hero = {
    id: 'guest',
    role: '法师',
    lanes: ['mid'],
    rangeType: 'ranged',
    stats: { attackRange: 500 },
    skills: { Q: { range: 700 } },
    build: {
      spells: ['s_flash'],
      starter: ['a', 'b'],
      boots: ['c'],
      core: ['d', 'e'],
      situational: ['f', 'g'],
    },
    ...record,
  } as unknown as CatalogHero;
  // Only the first starter and the first situational item enter the build order, so "b" and "g"
  // are missing. The preferred range is the attack range of 500, not the 700 of Q.
  expect(deriveCatalogProfile(hero)).toMatchObject({
    buildOrder: ['a', 'c', 'd', 'e', 'f'],
    preferredRange: 500,
    ...profile,
  });
});
