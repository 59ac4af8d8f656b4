import { expect, test } from 'vitest';
import { loadRoutes } from '../../tools/tour/route.ts';
import { walkTour } from '../../tools/tour/walk.ts';

/** Routes of the tour that each cover a whole mode of the game, walked as one kind of player. */
test.each([
  ['duel', 'desktop-en'],
  ['duel', 'phone-zh'],
  ['room', 'desktop-zh'],
  ['stages', 'phone-zh'],
  ['world', 'desktop-zh'],
])('a player finishes the journey "%s" as %s', async (name, visitor) => {
  const route = (await loadRoutes([name])).filter((found) => found.name === name);
  expect(await walkTour(route, [visitor])).toEqual([]);
});
