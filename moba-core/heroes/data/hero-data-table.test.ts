/*
 * Checks the real hero records against the catalogs they refer to, since items, spells and runes
 * are named by plain strings that the compiler cannot verify. Most cases run once per hero in the
 * table, so a newly added hero is covered without a change here.
 */
import { describe, expect, it } from 'vitest';
import { getItemDef } from '#core/catalogs/item-catalog';
import { getKeystoneRune } from '#core/catalogs/rune-catalog';
import { SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import { validateRunePage } from '#core/content/runes/rune-validation';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { fillText } from '#core/heroes/data/hero-texts';
import { DEFAULT_HERO_ROSTER_IDS, sharedHeroRegistry } from '#core/heroes/hero-roster';

const HEROES = [...HERO_DATA_TABLE.values()];

it('contains the roster in its order, so that pk_jianxian is the default hero', () => {
  // Comparing the keys as arrays makes the order count as well as the content.
  expect([...HERO_DATA_TABLE.keys()]).toEqual(DEFAULT_HERO_ROSTER_IDS);
  expect(DEFAULT_HERO_ROSTER_IDS[0]).toBe('pk_jianxian');
});

it.each(HEROES)('recommends to $id what the shop and the rune page offer', ({ recommendedBuild }) => {
  const { starter, boots, core, situational, spells, runeTree, keystone } = recommendedBuild!;
  const items = [starter, boots, core, situational].flatMap((list) => list ?? []);
  // Comparing the unknown ids with an empty list, instead of counting them, makes a failure name
  // the wrong entries.
  expect(items.filter((itemId) => !getItemDef(itemId))).toEqual([]);
  expect(spells?.filter((spellId) => !SUMMONER_SPELLS.has(spellId))).toEqual([]);
  expect(getKeystoneRune(keystone!)?.tree).toBe(runeTree);
});

it.each(HEROES)('gives $id a sound rune page round its recommended keystone', ({ id, recommendedBuild }) => {
  const page = sharedHeroRegistry.get(id)!.defaultRunePage!;
  expect(page.keystone).toBe(recommendedBuild!.keystone);
  expect(validateRunePage(page).valid).toBe(true);
});

describe('texts', () => {
  it('contain the numbers of the match', () => {
    const { Q, W } = HERO_DATA_TABLE.get('agis')!.skills;
    expect(Q.description).toContain('95/140/185/230/275（+80%法术强度）点魔法伤害并眩晕0.75秒');
    expect(W.description).toContain('获得140（+50%法术强度）点护盾，持续4秒，并加速30%');
    const texts = HEROES.flatMap(({ passive, skills }) => [passive!, ...Object.values(skills)]);
    // A brace left in a text means a placeholder that `fillText` did not recognise, for example
    // one with a space inside.
    expect(texts.filter(({ description }) => !description || /[{}]/.test(description))).toEqual([]);
  });

  it('fail for a number that does not exist', () => {
    // `{range}` is found, but one unknown name is enough to reject the whole text.
    expect(() => fillText('{range} {slwDuration}', { range: 5 })).toThrow('{slwDuration}');
  });
});
