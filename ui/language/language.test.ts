/*
 * Checks message formatting, the fallback between languages, switching and reloading of phrases,
 * and the completeness of the translation tables. Many tests look for Han characters in an English
 * result, which reveals any text left untranslated. The translator is shared module state, so
 * tests either return it to Chinese afterwards or import fresh modules.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { HERO_COMMENTARY_KITS } from '#catalog/heroes/hero-commentary';
import { shownPageName } from '#catalog/heroes/shown-page-name';
import { LANE_NAMES_ZH } from '#core/lanes/commander/commander-texts';
import { API_ERROR_CODES } from '#shared/account/error-codes';
import { shownSignature } from '#shared/account-api/roles';
import { readyLineText } from '#shared/chat/ready-lines';
import { I18nCatalog } from '#shared/text/i18n-catalog';
import { formatMessage } from '#shared/text/message-format';
import { PhraseBook } from '#shared/text/phrase-book';
import { translate } from '#shared/text/translate';
import { DICTIONARIES } from '#ui/language/dictionaries';
import { errorMessage } from '#ui/language/error-message';
import { isChinese, setLocale } from '#ui/language/i18n';
import { PHRASES } from '#ui/language/phrases/all-phrases';
import { SHELL_PHRASES } from '#ui/language/phrases/shell-phrases';

// Switching to Chinese loads nothing and so finishes before `setLocale` returns; it needs no await
// here.
afterEach(() => {
  vi.unstubAllGlobals();
  setLocale('zh-CN');
});

/**
 * A nested placeholder inside a plural branch, where `#` stands for the formatted count.
 */
const WARDS = '{n, plural, =0 {no ward} one {a ward} other {# wards, {who}}}';

// A parameter that is absent leaves its placeholder as written, but null gives empty text. An
// absent count is taken as 0. Chinese has no singular form, so 1 uses `other` there. Inserted
// values are not expanded again: `{n}` as a name stays `{n}`. A plain 1000 is not grouped, while
// `#` turns 1234 into 1,234.
test.each([
  ['{ name } and {other}', { other: null }, 'en-US', '{name} and '],
  ['{constructor}', {}, 'en-US', '{constructor}'],
  [WARDS, {}, 'en-US', 'no ward'],
  [WARDS, { n: 1 }, 'en-US', 'a ward'],
  [WARDS, { n: 1, who: 'Lyra' }, 'zh-CN', '1 wards, Lyra'],
  [WARDS, { n: '1234', who: '{n}' }, 'en-US', '1,234 wards, {n}'],
  ['{side, select, blue {B} other {?}}{side, select, blue {B}}{side, date}', { side: 'red' }, 'en-US', '?'],
  ['} {a} {open {a}', { a: 1000 }, 'en-US', '} 1000 {open {a}'],
])('%s with %j in %s', (template, params, locale, text) => {
  expect(formatMessage(template, params, locale)).toBe(text);
});

// `has` looks only at the selected language, whereas `t` falls back to Chinese. `toString` guards
// against finding inherited object properties.
test('a missing text comes from Chinese, then from its key; listeners hear only real changes', () => {
  const heard = vi.fn();
  const words = new I18nCatalog({ locale: 'zh-CN', catalog: { 'zh-CN': { 'a.b': '甲{n}' } } });
  words.onChange(heard);
  words.setLocale('zh-CN');
  words.setLocale('en-US');
  expect(heard.mock.calls).toEqual([['en-US']]);
  expect([words.has('a.b'), words.t('a.b', { n: 2 }), words.t('toString')]).toEqual([
    false,
    '甲2',
    'toString',
  ]);
});

test.each([
  ['en-US', 'en-US'],
  ['en', 'zh-CN'],
])('with %s stored the page starts in %s', async (stored, locale) => {
  // The stored language is read while the module loads, so the stub must come first and the module
  // must be loaded anew. Only exact locale names count: `en` gives the default.
  vi.stubGlobal('localStorage', { getItem: () => stored });
  vi.resetModules();
  expect((await import('#ui/language/i18n')).i18n.getLocale()).toBe(locale);
});

test('both dictionaries hold the same keys with the same placeholders, and every error code', () => {
  // Placeholders are sorted, so a translation may reorder them. The entries are compared as
  // arrays, however, so the keys must come in the same order in both languages.
  const placeholders = (messages: Record<string, string>) =>
    Object.entries(messages).map(([key, text]) => [key, text.match(/\{\w+\}/g)?.sort()]);
  expect(placeholders(DICTIONARIES['en-US'])).toEqual(placeholders(DICTIONARIES['zh-CN']));
  expect(Object.values(API_ERROR_CODES).filter((code) => !DICTIONARIES['zh-CN'][`error.${code}`])).toEqual(
    [],
  );
});

test('an error code speaks the chosen language, also when it is unknown', async () => {
  expect(errorMessage(12001, { currency: '金币', need: 5, have: 2 })).toBe('金币不足（需要 5，当前 2）');
  await setLocale('en-US');
  expect(errorMessage(99999)).toBe('Unknown error (99999).');
});

test('ready Chinese texts follow the language, and the last choice counts', async () => {
  expect(translate('今日已领取')).toBe('今日已领取');
  await setLocale('en-US');
  expect(translate('今日已领取')).toBe('Claimed today');
  expect(translate('玄霄、九渊大龙')).not.toMatch(/\p{Script=Han}/u);
  expect(translate('【密语】阿青：还有 5 秒')).toBe('[Whisper] 阿青: 还有 5 秒');
  const ranks = ['定级(5)', '化神 III', '仙尊'].map(translate);
  expect(ranks).toEqual(['Placement (5)', 'Soul Formation III', 'Immortal Sovereign']);
  // The second call waits for its phrases; by then the third has asked for Chinese, so the second
  // gives up without switching.
  await Promise.all([setLocale('zh-CN'), setLocale('en-US'), setLocale('zh-CN')]);
  expect([isChinese(), translate('今日已领取')]).toEqual([true, '今日已领取']);
});

test('English phrases whose file was lost are brought later, and the views are told', async () => {
  vi.resetModules();
  vi.useFakeTimers();
  vi.doMock('#ui/language/phrases/all-phrases', () => Promise.reject(new Error('offline')));
  // Both modules are imported after the reset so that they share one translator; the copies
  // imported at the top are different instances.
  const { i18n, setLocale } = await import('#ui/language/i18n');
  const { translate } = await import('#shared/text/translate');
  await setLocale('en-US');
  expect(translate('今日已领取')).toBe('今日已领取');
  // The listener is added before the clock moves. Advancing 3000 ms fires the retry, which now
  // finds the real phrases, and real timers return before the result is awaited.
  const shown = new Promise((resolve) => i18n.onChange(() => resolve(translate('今日已领取'))));
  vi.doUnmock('#ui/language/phrases/all-phrases');
  vi.advanceTimersByTime(3000);
  vi.useRealTimers();
  expect(await shown).toBe('Claimed today');
});

// The third column consists of known game words, yet it must come back unchanged because it does
// not match a whole text of the game.
test.each([
  [readyLineText, '集合中路开团！', '青龙 · 玄霄'],
  [shownPageName, '铭文页 2', '红 · 玄霄'],
  [shownPageName, '自定义铭文页 7 副本', '红'],
  [shownPageName, '玄霄·赤霄破甲旋风流 副本', '玄霄·红'],
  [shownPageName, 'My jungle page 副', 'My 副本 page'],
  [shownSignature, '剑指穹沙，问道巅峰', '玄霄、青龙'],
])('%o translates what the game wrote, and nothing that a player typed', async (shown, ours, theirs) => {
  await setLocale('en-US');
  expect(shown(ours)).not.toMatch(/\p{Script=Han}/u);
  expect(shown(theirs)).toBe(theirs);
});

test.each([
  ['pages', PHRASES],
  ['native shells', SHELL_PHRASES],
])('sides and lanes that rules put into a notice have an English name in %s', (_, phrases) => {
  // Each table has to cover the names by itself, so the book is built from that table alone.
  const book = new PhraseBook(phrases);
  const names = ['天庭', '妖盟', ...Object.values(LANE_NAMES_ZH)];
  expect(names.map((name) => book.translate(name)).join()).not.toMatch(/\p{Script=Han}/u);
});

// The map keeps the last English text for each source, so an earlier row that differs from it is
// reported; identical repeats pass. English may leave out a placeholder but may not use one that
// its source lacks.
test('every phrase is English, fills the places of its source, and is the only twin of it', () => {
  const places = (text: string) => [...text.matchAll(/\{(\w+)[,}]/g)].map(([, name]) => name);
  const rows = PHRASES.flatMap((phrases) => Object.entries(phrases));
  const twins = new Map(rows);
  const faulty = rows.filter(
    ([source, english]) =>
      /\p{Script=Han}/u.test(english) ||
      places(english).some((name) => !places(source).includes(name)) ||
      english !== twins.get(source),
  );
  expect(faulty).toEqual([]);
});

// Comparing the leftover texts with an empty list makes a failure print the guides that still
// contain Chinese.
test('the guides of all heroes are English throughout, with all that they quote', () => {
  const book = new PhraseBook(PHRASES);
  const guides = [...HERO_COMMENTARY_KITS.values()].flatMap((kit) => [kit.level6SpikeZh, kit.counterplayZh]);
  expect(guides.map((guide) => book.translate(guide)).filter((text) => /\p{Script=Han}/u.test(text))).toEqual(
    [],
  );
});
