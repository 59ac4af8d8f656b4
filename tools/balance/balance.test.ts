/*
 * Checks the two calculations that a balance report rests on: drawing line-ups and fitting worths.
 * The first test uses the real roster and hero profiles, so a change to those can make it fail
 * too; the second has invented contests with a known answer.
 */
import { expect, it } from 'vitest';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { fitWorths } from './estimates';
import { mixLineUps, SEATS } from './line-ups';

it('creates line-ups in which all heroes play often, equally on both sides, and only in their roles', () => {
  const lineUps = mixLineUps(60, 1);
  expect(new Set(lineUps.map(({ blue, red }) => `${blue} ${red}`)).size).toBe(60);
  expect(lineUps.filter(({ blue, red }) => new Set([...blue, ...red]).size < 10)).toEqual([]);
  const fairShare = (lineUps.length * SEATS.length) / DEFAULT_HERO_ROSTER_IDS.length;
  for (const heroId of DEFAULT_HERO_ROSTER_IDS) {
    const { primaryRole, secondaryRole } = getBotHeroProfile(heroId);
    const [asBlue, asRed] = (['blue', 'red'] as const).map((team) =>
      lineUps.flatMap((lineUp) => SEATS[lineUp[team].indexOf(heroId)] ?? []),
    );
    expect(asBlue!.length, heroId).toBeGreaterThan(0.8 * fairShare);
    // Holds because the count is even: each line-up is then followed by its mirror image.
    expect(asRed!.sort()).toEqual(asBlue!.sort());
    expect(asBlue!.filter((role) => role !== primaryRole && role !== secondaryRole)).toEqual([]);
  }
});

it('calculates the value of a hero independently of its teammates', () => {
  const contests = [
    { ones: ['strong', 'plain'], others: ['weak', 'other'], margin: 200 },
    { ones: ['strong', 'other'], others: ['weak', 'plain'], margin: 200 },
    { ones: ['strong', 'weak'], others: ['plain', 'other'], margin: 0 },
  ];
  // Worths of 100, 0, 0 and -100 fit all three margins exactly. The 90 repetitions put plain
  // beside strong so often that its average margin is (90 × 200 - 30 × 200) / 150 = 80, yet its
  // worth must be 0.
  const worths = fitWorths(contests.flatMap((contest, i) => Array(i === 0 ? 90 : 30).fill(contest)));
  const rounded = ['strong', 'plain', 'other', 'weak'].map((name) => Math.round(worths.get(name)! / 10) + 0);
  expect(rounded).toEqual([10, 0, 0, -10]);
});
