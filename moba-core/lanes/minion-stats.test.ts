/*
 * Checks minion stats at chosen growth steps against fixed numbers, and then the limits of growth,
 * the independence of results and the answer for an unknown type.
 */
import { expect, test } from 'vitest';
import { computeMinionStats } from '#core/lanes/minion-stats';

/**
 * Each row holds type, steps, expected stats and gold. For melee after 5 steps, health is 477 + 5
 * * 21 = 582.
 */
const growth = [
  ['melee', 0, { hp: 477, ad: 12, armor: 0, ms: 325 }, 21],
  ['melee', 5, { hp: 582, ad: 19.5, armor: 3, ms: 325 }, 21],
  ['melee', 25, { hp: 1300, ad: 79.5, armor: 16, ms: 425 }, 21],
  ['ranged', 10, { hp: 396, ad: 54, ms: 375 }, 14],
  ['ranged', 25, { hp: 600, ad: 120 }, 14],
  ['mage', 6, { hp: 329, ad: 16.8, mr: 4, ms: 350 }, 14],
  ['cannon', 5, { hp: 1162, ad: 48.5 }, 75],
  ['cannon', 25, { hp: 2300, ad: 78.5 }, 90],
  ['warlord', 10, { hp: 1480, ad: 58, armor: 20, mr: 15 }, 90],
  ['warlord', 25, { armor: 35, mr: 25 }, 90],
  ['super', 10, { hp: 2600, ad: 280, armor: 100, mr: -30 }, 90],
  ['vanguard', 13, { hp: 980, armor: 15, mr: 10, ms: 400 }, 21],
  ['healer', 25, { hp: 720, ad: 48 }, 14],
  ['super_ranged', 25, { hp: 3280, ad: 390 }, 90],
] as const;

test.each(growth)('%s after %i steps', (type, steps, stats, gold) => {
  const { baseStats, gold: bounty } = computeMinionStats(type, steps)!;
  // Compares only the stats named in the row.
  expect(baseStats).toMatchObject(stats);
  expect(bounty).toBe(gold);
});

test('growth begins at 0 and ends after 25 steps, and every answer is the caller’s own', () => {
  expect(computeMinionStats('cannon', -3)).toEqual(computeMinionStats('cannon', 0));
  expect(computeMinionStats('cannon', 99)).toEqual(computeMinionStats('cannon', 25));
  computeMinionStats('melee', 0)!.baseStats.hp = 1;
  expect(computeMinionStats('melee', 0)!.baseStats.hp).toBe(477);
  // An inherited property name such as this one must not pass for a minion type.
  expect(computeMinionStats('toString', 0)).toBeUndefined();
});
