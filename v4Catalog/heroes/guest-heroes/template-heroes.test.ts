/*
 * Checks that a sparsely filled template still yields a usable display record and preset texts.
 */
import { expect, it } from 'vitest';
import { displayTemplateHero, templatePresetTexts } from '#catalog/heroes/guest-heroes/template-heroes';
import { validateRunePage } from '#core/content/runes/rune-validation';
import type { HeroTemplate } from '#core/heroes/guest-heroes/hero-template';

it('shows a template that says no more than it must', () => {
  const template = {
    id: 'qingluan',
    nameZh: '青鸾',
    titleZh: '云中客',
    role: '射手',
    passiveNameZh: '羽',
    skillNamesZh: { Q: '啄', W: '翔', E: '掠', R: '鸣' },
    build: {
      boots: ['i_boot_zerk', 'i_boot_ion'],
      core: ['i_ie'],
      situational: ['i_ga'],
      keystone: 'r_k_tempo',
    },
  } as unknown as HeroTemplate;
  // One of the two boots is recommended, the first, and the combo runs W, E, Q, R whatever the
  // order of skillNamesZh.
  const hero = displayTemplateHero(template);
  expect(hero).toMatchObject({
    role: 'Marksman',
    comboZh: 'W 翔 → E 掠 → Q 啄 → R 鸣',
    recommendedItems: ['i_boot_zerk', 'i_ie', 'i_ga'],
  });
  // The build names a keystone but no minors, so this is the default page.
  expect(validateRunePage(hero.recommendedRune).valid).toBe(true);
  // A missing value shows up as this word, whether alone or inside a sentence.
  expect(
    Object.values({ ...hero, ...templatePresetTexts(template) })
      .map(String)
      .join(),
  ).not.toContain('undefined');
});
