/*
 * Checks how the watch centre describes matches: exhibitions built from a drawn roster or from a
 * casting the player fills, and the card of a live match. Titles are kept untranslated and go
 * through translate when shown. The locale is shared by the whole module, and the language test
 * leaves it at zh-CN.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, it } from 'vitest';
import { buildSpectatorMatchRoster } from '#core/bots/exhibitions/spectator-roster';
import { translate } from '#shared/text/translate';
import { setLocale } from '#ui/language/i18n';
import { changeMode, exhibitionOf, exhibitionOfCasting, pickHero, startCasting } from './exhibitions';
import { LiveMatchCard } from './live-matches.tsx';

it('names a drawn match by its tier and seed', () => {
  expect(exhibitionOf(buildSpectatorMatchRoster('dacheng', 999)).matchId).toBe('local_dacheng_rr');
});

it('titles a drawn match in the language that is chosen while it is watched', async () => {
  // Built once, before either switch of language, so a title frozen at creation would fail one of
  // the two checks.
  const { tierTitle, tierBadge } = exhibitionOf(buildSpectatorMatchRoster('dacheng', 999));
  await setLocale('en-US');
  expect([tierTitle!, tierBadge!].map(translate)).toEqual(['Grandmaster Ranked', 'GRANDMASTER']);
  await setLocale('zh-CN');
  expect(translate(tierTitle!)).toBe('大乘宗师排位局');
});

it('fills the seats of the mode in turn, and stops at the last', () => {
  // Seven picks meet six seats: a to f fill blue and then red, and g replaces f in the last seat.
  const casting = [...'abcdefg'].reduce(
    pickHero,
    changeMode(startCasting('royale', 'dacheng'), 'classic_3v3'),
  );
  expect(exhibitionOfCasting(casting)).toMatchObject({ blueHeroes: [...'abc'], redHeroes: [...'deg'] });
});

// Without spectateDelaySec the card shows 30 seconds, while an explicit 0 must drop the delay
// text, which the negative lookahead checks. 125 seconds read as 2:05.
it.each([
  [{ elapsedSec: 125 }, /LIVE · 2:05.*延迟 30秒.*实时（延迟30秒）/],
  [{ spectateDelaySec: 0, ruleset: 'ranked' }, /^(?!.*延迟).*5V5 巅峰排位.*实时观战/],
  [{ mapMode: '1v1', ruleset: 'ranked' }, /1V1 巅峰排位/],
])('shows a live match %j', (match, shown) => {
  expect(
    renderToStaticMarkup(<LiveMatchCard match={{ matchId: 'm', ...match }} onSpectate={() => {}} />),
  ).toMatch(shown);
});
