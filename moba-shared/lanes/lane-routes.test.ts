/*
 * Checks one red route whose silk lines must keep its end points.
 */
import { expect, test } from 'vitest';
import { getLanePath } from '#shared/lanes/lane-routes';

test('a route and its silk lines join the base of a team to the beacon of a lane', () => {
  const { origin, anchor, pathD, silkUpperD, silkLowerD } = getLanePath('bot', 'red');
  // The anchor's percentages are 1142 / 1376 and 582 / 768, rounded to two decimals.
  expect([origin.x, origin.y, anchor.xPct, anchor.yPct]).toEqual([1025, 137, 82.99, 75.78]);
  expect(new Set([pathD, silkUpperD, silkLowerD]).size).toBe(3);
  for (const silk of [silkUpperD, silkLowerD]) expect(silk).toMatch(/^M 1025 137 C .* 1142 582$/);
});
