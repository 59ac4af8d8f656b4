/*
 * Checks the English texts against the game's own data, so a hero, bot or exhibition player added
 * without a translation fails here. Ability texts must also give the same numbers in both
 * languages.
 */
import { expect, it } from 'vitest';
import { ALLY_BOT_NAMES, ENEMY_BOT_NAMES, ONLINE_BOT_NAMES } from '#battle/host/bot-names';
import { describeHeroAbility } from '#catalog/ability-texts';
import { englishUnitName } from '#catalog/english/unit-names';
import { SpectatorTierCatalog } from '#core/bots/exhibitions/spectator-tiers';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { SKILL_KEYS } from '#core/model/basics';

/**
 * Covers Chinese characters, their punctuation and full-width forms. It has no g flag, so repeated
 * calls of test keep no position between names.
 */
const CHINESE = /[\u3000-\u9fff\uff00-\uffef]/;
/**
 * Sorted because the two languages may name the numbers in a different order. Repeats count, and
 * 30% differs from 30; a text without digits gives undefined on both sides.
 */
const numbersIn = (text: string) => text.match(/\d+(\.\d+)?%?/g)?.sort();

it.each([...HERO_DATA_TABLE.values()])(
  'tells of $id in English, with the same numbers as in Chinese',
  ({ id, name }) => {
    expect(englishUnitName(name)).not.toMatch(CHINESE);
    for (const key of ['passive', ...SKILL_KEYS] as const) {
      // A missing English text falls back to the Chinese one, which the next check then catches.
      const english = describeHeroAbility(id, key, 'en')!;
      expect(english.name + english.description).not.toMatch(CHINESE);
      expect(numbersIn(english.description), key).toEqual(
        numbersIn(describeHeroAbility(id, key, 'zh')!.description),
      );
    }
  },
);

it('has an English name for every bot', () => {
  const names = [...ALLY_BOT_NAMES, ...ENEMY_BOT_NAMES, ...Object.values(ONLINE_BOT_NAMES).flat()];
  // Comparing the filtered list with an empty one makes a failure print the untranslated names.
  expect(names.map(englishUnitName).filter((name) => CHINESE.test(name))).toEqual([]);
});

it('has English names for everybody who plays an exhibition', () => {
  // All seats of a tier are in one string, separated by spaces, so a name can't contain a space.
  const players = SpectatorTierCatalog.flatMap(({ seatNames, blueTeamName, redTeamName }) => [
    ...seatNames.split(' '),
    blueTeamName,
    redTeamName,
  ]);
  expect(players.map(englishUnitName).filter((name) => CHINESE.test(name))).toEqual([]);
});

it("leaves players' own names alone", () => {
  expect(['防御塔', '九渊大龙', '小明'].map(englishUnitName)).toEqual(['Turret', 'Abyssal Dragon', '小明']);
});
