/*
 * Checks the spectator rosters built from the tier catalogue: fixed average ratings, distinct
 * heroes and names, and repeatable results for a seed.
 */
import { expect, test } from 'vitest';
import { buildSpectatorMatchRoster } from '#core/bots/exhibitions/spectator-roster';
import { SpectatorTierCatalog } from '#core/bots/exhibitions/spectator-tiers';

test('every tier has ten heroes with ten names, and ratings that do not depend on the seed', () => {
  const rosters = SpectatorTierCatalog.map(({ tierKey, order }) => buildSpectatorMatchRoster(tierKey, order));
  expect(rosters.map(({ avgMmr }) => avgMmr)).toEqual([
    2780, 2560, 2400, 2230, 2062, 1871, 1672, 1472, 1272, 988,
  ]);
  // The set mixes hero ids and names, so 20 also means that no name equals a hero id.
  for (const { players } of rosters)
    expect(new Set(players.flatMap(({ heroId, name }) => [heroId, name])).size).toBe(20);
  // Sorted because the seed decides which seat gets which rating, and so which realm.
  expect(rosters[1]!.blueSeats.map(({ rankRealm }) => rankRealm).sort()).toEqual([
    'dacheng',
    'dacheng',
    'xianzun',
    'xianzun',
    'xianzun',
  ]);
});

test('a seed repeats its roster, and a pool of one fills every seat', () => {
  expect(buildSpectatorMatchRoster('pro', 7)).toEqual(buildSpectatorMatchRoster('pro', 7));
  expect(buildSpectatorMatchRoster('pro', 7).players).not.toEqual(
    buildSpectatorMatchRoster('pro', 8).players,
  );
  // Seed 0 is reported as 1, because the roster replaces a zero seed.
  const { seed, players } = buildSpectatorMatchRoster('lianqi', 0, ['lyra']);
  expect([seed, ...new Set(players.map(({ heroId }) => heroId))]).toEqual([1, 'lyra']);
});
