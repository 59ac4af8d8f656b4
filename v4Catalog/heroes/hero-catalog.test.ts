/*
 * Checks the hero tables against each other and against the rules of the simulation. One group of
 * tests runs for each hero in the catalog, so a newly added hero is covered without a new test.
 * The tests at the end pin the output for a few heroes, to show how levels are planned and when
 * stock sentences are used.
 */
import { describe, expect, it } from 'vitest';
import { heroCardImageUrl, heroPortraitUrl, V1_HERO_IDS } from '#catalog/heroes/hero-art';
import {
  getLegacyHeroId,
  getUiHero,
  resolveUiHeroId,
  UI_HERO_BY_ID,
  UI_HEROES,
} from '#catalog/heroes/hero-catalog';
import { HERO_CASTER_PROFILES, HERO_COMMENTARY_KITS } from '#catalog/heroes/hero-commentary';
import { getHeroGuideProfile, HERO_GUIDE_PROFILES } from '#catalog/heroes/hero-guides';
import { HERO_PALETTES } from '#catalog/heroes/hero-palettes';
import { HERO_INSCRIPTION_PRESET_TEXTS } from '#catalog/heroes/inscription-build-texts';
import { buildInscriptionPage, sumInscriptionLevels } from '#core/catalogs/inscription-page';
import { getItemDef } from '#core/catalogs/item-catalog';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import { validateRunePage } from '#core/content/runes/rune-validation';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { SKILL_KEYS } from '#core/model/basics';

/**
 * Covers Chinese characters, their punctuation and full-width forms. The middle dot and the arrows
 * lie outside these ranges, so English texts may contain them.
 */
const CHINESE = /[\u3000-\u9fff\uff00-\uffef]/;

/** Returns all texts in an object with the names of their fields. */
function textsOf(value: unknown, field = ''): [field: string, text: string][] {
  // Sentence functions are called without a victim, so that their default wording is checked as
  // well.
  if (typeof value === 'function') return textsOf(value({ hero: '甲', zone: '中路' }), field);
  // Entries keep the name of the list, so each text in skillDescsEn still counts as an English
  // one.
  if (Array.isArray(value)) return value.flatMap((entry) => textsOf(entry, field));
  if (typeof value !== 'object' || !value) return [[field, String(value)]];
  return Object.entries(value).flatMap(([key, entry]) => textsOf(entry, key));
}

it('lists the roster in its order, with art for everyone', () => {
  expect(UI_HEROES.map(({ id }) => id)).toEqual(DEFAULT_HERO_ROSTER_IDS);
  expect([...V1_HERO_IDS]).toEqual(DEFAULT_HERO_ROSTER_IDS);
});

// The id 'constructor' would find an inherited member if a plain object were used for the lookup.
it.each([undefined, '', 'nobody', 'constructor'])('shows the first hero, and no art, for the id %s', (id) => {
  expect([getUiHero(id).id, resolveUiHeroId(id), getLegacyHeroId(id)]).toEqual(Array(3).fill('pk_jianxian'));
  expect(getHeroGuideProfile(id)).toBe(HERO_GUIDE_PROFILES.get('pk_jianxian'));
  // Art does not fall back as texts do: an unknown id gives null, not the picture of the first
  // hero.
  expect([heroCardImageUrl(id ?? ''), heroPortraitUrl(id ?? '')]).toEqual([null, null]);
});

describe.each(UI_HEROES)('$id', (hero) => {
  const guide = HERO_GUIDE_PROFILES.get(hero.id)!;
  const builds = HERO_INSCRIPTION_PRESET_TEXTS.get(hero.id)!;

  it('is written out in both languages', () => {
    const tables = [HERO_COMMENTARY_KITS, HERO_CASTER_PROFILES, HERO_PALETTES];
    // A hero missing from one of the tables yields the text 'undefined' here and fails the next
    // check.
    const texts = textsOf([hero, guide, builds, ...tables.map((table) => table.get(hero.id))]);
    expect(texts.filter(([, text]) => !text || /undefined|NaN|[{}]/.test(text))).toEqual([]);
    expect(texts.filter(([field, text]) => field.endsWith('En') && CHINESE.test(text))).toEqual([]);
  });

  it('recommends only what a match allows', () => {
    // Unknown ids and duplicates are dropped before counting, so six different existing items must
    // remain.
    expect(new Set(hero.recommendedItems.filter(getItemDef)).size).toBe(6);
    expect(validateRunePage(hero.recommendedRune)).toEqual({ valid: true });
    expect(hero.recommendedRune.keystone).toBe(HERO_DATA_TABLE.get(hero.id)!.recommendedBuild!.keystone);
    for (const matrix of [builds.coreMatrix, builds.balMatrix, builds.specMatrix]) {
      expect(sumInscriptionLevels(buildInscriptionPage(...matrix))).toBe(150);
    }
    const ranks = [0, 0, 0, 0];
    // Replays the plan from level 1. The rank before the increase is what canRankUpSkill expects,
    // hence the postfix increment.
    guide.skillMaxOrder.levels.forEach((key, index) => {
      const slot = SKILL_KEYS.indexOf(key);
      expect(canRankUpSkill(index + 1, slot, ranks[slot]!++), `level ${index + 1}`).toBe(true);
    });
    // These ranks add up to 18, one for each planned level.
    expect(ranks).toEqual([5, 5, 5, 3]);
  });

  it('is strong and weak against other heroes, who do not claim the opposite', () => {
    for (const side of ['strongAgainst', 'weakAgainst'] as const) {
      for (const { heroId } of guide[side]) {
        expect(UI_HERO_BY_ID.has(heroId), heroId).toBe(true);
        // If A lists B as a hero it is strong against, B must not list A in the same way.
        expect(getHeroGuideProfile(heroId)[side].map((other) => other.heroId)).not.toContain(hero.id);
      }
    }
  });
});

it('raises the ultimate, then the primary skill, then the secondary', () => {
  // The primary skill here is W and the secondary Q. Level 8 goes to Q because the fifth rank of W
  // has to wait until level 9.
  expect(getHeroGuideProfile('lyra').skillMaxOrder.levels.join('')).toBe('WQEWWRWQWQRQQEEREE');
});

it("prefers a hero's own commentary to the stock sentences", () => {
  const context = { hero: '甲', zone: '河道' };
  const [jianxian, libai] = ['pk_jianxian', 'libai'].map((id) => HERO_COMMENTARY_KITS.get(id)!.skills);
  expect(jianxian!.map((skill) => skill.highlightOnCast)).toEqual([true, false, true, true]);
  expect(jianxian![3]!.castLines[0]!({ ...context, victim: '乙' })).toContain('直落乙头顶');
  // No victim is passed, so the stock sentence ends with its default target.
  expect(libai![0]!.castLines[0]!(context)).toBe('踏月而来！！河道甲果断施法直指敌阵！');
});
