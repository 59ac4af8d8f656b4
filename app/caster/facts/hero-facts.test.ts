/*
 * Checks which name is spoken when two units share a hero, within one team and across both.
 */
import { expect, test } from 'vitest';
import { spokenHeroName } from '#app/caster/facts/hero-facts';
import { stagedUnit } from '#client/testing/staged-units';

test.each([
  ['a player among clones', '云中鹤', 'blue', '云中鹤'],
  ['a hero whom the enemies have, too', '云中鹤', 'red', '蓝方莱拉'],
] as const)('the casters call %s by a name that the screen shows', (_, name, twinTeam, spoken) => {
  const hero = stagedUnit({ heroId: 'lyra', team: 'blue', name });
  const twin = stagedUnit({ heroId: 'lyra', team: twinTeam });
  // The roster includes the hero itself, which must not count as its own twin.
  expect(spokenHeroName(hero, [hero, twin])).toBe(spoken);
});
