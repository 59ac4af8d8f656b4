/*
 * Checks several tables against the ids of `HERO_DATA_TABLE`, with one test for each table. The
 * native roster must also agree on the name, and phrases are looked up by the theme of a hero's
 * first skin. Rows for unknown heroes go unnoticed.
 */
import { expect, test } from 'vitest';
import { HERO_V1_METADATA } from '#catalog/heroes/hero-metadata';
import { HERO_VFX_PROFILES } from '#client/effects/heroes/hero-effect-profiles';
import { nativeRosterHeroNames } from '#core/catalogs/native-roster';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { PHRASES } from '#ui/language/phrases/all-phrases';

/** All users of these tables have a default for missing heroes, so nothing else reveals a forgotten row. */
test.each<[table: string, knows: (heroId: string) => boolean]>([
  ['native-roster', (id) => nativeRosterHeroNames.get(id) === HERO_DATA_TABLE.get(id)?.name],
  ['hero-metadata', (id) => HERO_V1_METADATA.some((meta) => meta.id === id)],
  ['hero-effect-profiles', (id) => HERO_VFX_PROFILES.has(id)],
  [
    'phrases/economy',
    (id) => PHRASES.some((phrases) => HERO_DATA_TABLE.get(id)!.skins![0]!.theme! in phrases),
  ],
])('%s has a row for every hero', (_, knows) => {
  // Comparing lists rather than a flag makes a failure name the missing ids.
  expect([...HERO_DATA_TABLE.keys()].filter((heroId) => !knows(heroId))).toEqual([]);
});
