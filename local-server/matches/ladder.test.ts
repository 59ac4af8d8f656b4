/*
 * Plays strings of results through the ladder rules and checks the rank that comes out and the
 * events that players are told. Each game starts from the standing that the previous one returned,
 * so a row can cover placement, promotion series and protection in a few letters. The expected
 * numbers depend on RANKED_CONFIG and change with it.
 */
import { expect, test } from 'vitest';
import { openSeason, playRankedGame, rankEventOf, rankRecordOf, type Standing } from './ladder';

/**
 * Starts at the lowest rung with placement done, so that results move points at once. Rows
 * override only the fields they are about.
 */
const PLACED = { ...openSeason(), placementLeft: 0 };

/** The standings before and after each game: won (W), lost (L), or won without points (w). */
function playAll(start: Partial<Standing>, results: string): Standing[] {
  const standings: Standing[] = [{ ...PLACED, ...start }];
  for (const result of results) {
    const standing = standings.at(-1)!;
    // The opponent always has the player's own rating. The gap is therefore 0 and picks the same
    // row of point changes in every game, however the rating drifts.
    const game = {
      won: result !== 'L',
      givesNoPoints: result === 'w',
      opponentMmr: standing.mmr,
      rating: 6,
      isBest: false,
      deserted: false,
    };
    standings.push(playRankedGame(standing, game));
  }
  return standings;
}

// Each row has a name, the changes to PLACED, the results, and the part of the rank record to
// expect. An empty string checks the start itself. A win is worth 20 points here: 90 becomes 110,
// which fills a division of 100 and leaves 10. In the last division of a realm, the win that fills
// it only opens the series, so WWLW is one win to open it and then two wins to one loss.
test.each<[string, Partial<Standing>, string, object]>([
  ['five wins place by rating', openSeason(), 'WWWWW', { placement: false, tierId: 'zhuji', division: 2 }],
  [
    'a new season leads no lower than newcomers of the same rating',
    openSeason({ ...PLACED, rung: 9 }),
    '',
    { tierId: 'zhuji', division: 4 },
  ],
  [
    "a new season's first losses don't demote",
    openSeason({ ...PLACED, rung: 9 }),
    'LLL',
    { tierId: 'zhuji', division: 4, promoProtect: 0 },
  ],
  [
    'whoever is still in placement has nothing to protect',
    openSeason({ ...PLACED, placementLeft: 2 }),
    '',
    { placement: true, promoProtect: 0 },
  ],
  ['a new season lifts nobody', openSeason({ ...PLACED, rung: 5 }), '', { tierId: 'lianqi', division: 3 }],
  ['a full division overflows into the next', { rung: 8, lp: 90 }, 'W', { division: 3, points: 10 }],
  ['a realm is won by a series', { rung: 11, lp: 90 }, 'WWLW', { tierId: 'jindan', division: 4, points: 0 }],
  ['a lost series falls back', { rung: 11, lp: 90 }, 'WLL', { tierId: 'zhuji', division: 1, points: 75 }],
  [
    'above the lowest realm, only a loss at no points demotes',
    { rung: 5, lp: 5 },
    'LL',
    { division: 4, points: 75 },
  ],
  ['a fresh division is protected', { rung: 9, protectedGames: 3 }, 'LLL', { division: 3, points: 0 }],
  ['full courage pays for a loss', { rung: 9, lp: 50, courage: 100 }, 'L', { points: 50, courage: 0 }],
  [
    'full courage is kept where nothing can be lost',
    { rung: 9, courage: 100, protectedGames: 1 },
    'L',
    { division: 3, points: 0, courage: 100 },
  ],
  ['the lowest realm loses nothing', { lp: 10 }, 'LL', { tierId: 'fanchen', points: 10 }],
  [
    'a win without points changes nothing',
    { lp: 90, protectedGames: 2 },
    'w',
    { points: 90, promoProtect: 2 },
  ],
  ['at the apex points decide', { rung: 28, lp: 190 }, 'W', { tierId: 'dacheng', division: 0, points: 210 }],
])('%s', (_, start, results, rank) => {
  const standing = playAll(start, results).at(-1)!;
  expect(rankRecordOf(standing)).toMatchObject(rank);
});

// One event is expected per game, with undefined where nothing is told. At rung 28 the rung stays
// the same, and only points crossing the limit of a realm cause the events.
test.each<[string, Partial<Standing>, string, unknown[]]>([
  ['the end of placement', { placementLeft: 2 }, 'LW', [undefined, 'placed']],
  ['a new division', { rung: 10, lp: 60 }, 'WW', [undefined, 'promoted']],
  ['a new realm, though no points were added', { rung: 11, lp: 90 }, 'WWLW', [...Array(3), 'promoted']],
  ['a lost series', { rung: 11, lp: 90 }, 'WLL', [...Array(2), 'series_lost']],
  ['protection, and what comes after it', { rung: 9, protectedGames: 1 }, 'LL', ['protected', 'demoted']],
  ['what brave points have paid', { rung: 9, lp: 50, courage: 100 }, 'LL', ['brave_points', undefined]],
  [
    'a realm that costs nothing, protected or not',
    { lp: 50, protectedGames: 1 },
    'LL',
    ['lowest_rank', 'lowest_rank'],
  ],
  ['realms without divisions', { rung: 28, lp: 190 }, 'WL', ['promoted', 'demoted']],
])('players are told of %s', (_, start, results, events) => {
  const standings = playAll(start, results);
  // There is one more standing than there are results, so game n lies between standings n and n +
  // 1.
  const told = [...results].map((result, game) =>
    rankEventOf(standings[game]!, standings[game + 1]!, result === 'W'),
  );
  expect(told).toEqual(events);
});

test('a newcomer has no rank that could be too far from that of friends', () => {
  // The record omits the rank fields as long as placement games are left.
  expect(rankRecordOf(openSeason())).not.toHaveProperty('tierIndex');
});
