/*
 * Checks that the matchmaking tables fit together and that ratings reward the right player. The
 * mode tests loop over the real tables, so a new mode or spell is covered without a new case.
 */
import { expect, it } from 'vitest';
import { SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import { MODE_IDS } from '#core/map/mode-rules';
import { modeIdFromMatchInfo, queueModeForMode } from '#shared/lobby/match-modes';
import { GAME_MODES, getGameMode } from '#shared/matchmaking/game-modes';
import { estimateMatchRating } from '#shared/matchmaking/match-rating';
import { RANKED_CONFIG, seasonEndAt, seasonIdAt } from '#shared/matchmaking/ranked-config';

it.each([
  [2600, 'lianxu', 4],
  [1999, 'huashen', 1],
  [1800, 'huashen', 4],
  [1000, 'lianqi', 4],
  [850, 'fanchen', 3],
  [849, 'fanchen', 4],
  [0, 'fanchen', 4],
])('places a rating of %i in %s %i', (rating, tier, division) => {
  // The first row that fits wins, so the rows must run from the highest rating down and end with
  // one that accepts 0.
  expect(RANKED_CONFIG.placementMap.find((row) => rating >= row.rating)).toMatchObject({ tier, division });
});

it.each([
  ['2026-10-01', 's1', 's2'],
  ['2027-02-01', 's2', 's3'],
  ['2027-08-01', 's4', 's5'],
])('on %s, season %s runs until %s begins', (date, running, next) => {
  const end = seasonEndAt(Date.parse(date));
  // A season's end already belongs to the next season; the millisecond before is its last.
  expect([Date.parse(date), end - 1, end].map(seasonIdAt)).toEqual([running, running, next]);
});

it('agrees with the spells on which mode bans or adds which', () => {
  for (const { id, bannedSpells = [], extraSpells = [] } of GAME_MODES.values()) {
    for (const spell of SUMMONER_SPELLS.values()) {
      const bySpell = [spell.bannedModes?.includes(id) ?? false, spell.onlyModes?.includes(id) ?? false];
      expect([bannedSpells.includes(spell.id), extraSpells.includes(spell.id)], `${id} ${spell.id}`).toEqual(
        bySpell,
      );
    }
  }
});

it('leads from each queue to a battle with rules of its own, and back', () => {
  for (const { id, queue, mapMode, ruleset } of GAME_MODES.values()) {
    // Ranked queues would fail below, since without a match type `queueModeForMode` returns the
    // unranked queue.
    if (queue !== 'normal') continue;
    const battleId = modeIdFromMatchInfo(mapMode, ruleset);
    expect(MODE_IDS, 'modes with rules of their own').toContain(battleId);
    // Compares map and rules instead of ids, because royale_trio leads back to royale_solo.
    expect(getGameMode(queueModeForMode(battleId)), id).toMatchObject({ mapMode, ruleset });
  }
});

// The first score must win. For the support it is 13.8 against 12.2, despite six fewer kills.
it.each([
  ['a support', { kills: 3, deaths: 3, assists: 21, cs: 29 }, { kills: 9, deaths: 2, assists: 6, cs: 116 }],
  ['a carry', { kills: 18, assists: 10, cs: 108 }, { kills: 4, deaths: 1, assists: 26, cs: 7 }],
  [
    'on the bridge',
    { kills: 20, deaths: 7, assists: 21, cs: 82 },
    { kills: 10, deaths: 4, assists: 26, cs: 42 },
  ],
])('rates whoever did most for the team above the others: %s', (_, best, other) => {
  expect(estimateMatchRating(best, true)).toBeGreaterThan(estimateMatchRating(other, true));
});
