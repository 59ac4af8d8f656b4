import { expect, test } from 'vitest';
import { heroTalk } from '#app/caster/script/en/hero-talk';
import { HERO_V1_METADATA } from '#catalog/heroes/hero-metadata';
import { nativeRosterHeroNames } from '#core/catalogs/native-roster';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { BotHeroProfiles } from '#core/heroes/profiles/bot-hero-profiles';

/** All users of these tables have a default for missing heroes, so nothing else reveals a forgotten row. */
test.each<[table: string, knows: (heroId: string) => boolean]>([
  ['native-roster', (id) => nativeRosterHeroNames.get(id) === HERO_DATA_TABLE.get(id)?.name],
  ['hero-metadata', (id) => HERO_V1_METADATA.some((meta) => meta.id === id)],
  ['tuned-profiles', (id) => BotHeroProfiles.get(id) !== undefined],
  ['hero-talk', (id) => heroTalk(id) !== undefined],
])('%s has a row for every hero', (_, knows) => {
  expect([...HERO_DATA_TABLE.keys()].filter((heroId) => !knows(heroId))).toEqual([]);
});
