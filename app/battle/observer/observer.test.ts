/*
 * Checks the calculations behind the observer's HUD without rendering it: jumps between markers,
 * playback rates, offered highlights, the watched sides and the gold curve. The snapshots are
 * partial objects cast to the full type, so they hold only the fields that the tested functions
 * read.
 */
import { expect, test } from 'vitest';
import type { TimelineMarker } from '#app/battle/battle-model';
import { goldCurveOf } from '#app/battle/observer/analysis/gold-curve';
import { findBookmark, nextRate } from '#app/battle/observer/playback';
import { recentHighlightOf, watchedMatchOf } from '#app/battle/observer/watched-match';
import { stagedUnit } from '#client/testing/staged-units';
import { getItemNumericId } from '#core/catalogs/item-catalog';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import type { HighlightMoment } from '#shared/view/spectate-records';

// Going back needs a marker more than 2500 ms before the playhead, so from 13,000 the one at
// 10,600 is passed over. In the fourth row 7000 is within the lead of the jump to 10,000. The
// search then starts from 10,000 and skips 10,600 as too close.
test.each([
  [1, 11_000, undefined, 20_000],
  [-1, 11_000, undefined, undefined],
  [-1, 13_000, undefined, 10_000],
  [1, 7000, 10_000, 20_000],
  [1, 2000, 10_000, 10_000],
] as const)('a jump by %i from %i, after one to %s, finds %s', (direction, playheadMs, jumpedToMs, found) => {
  const marks = [{ timeMs: 20_000 }, { timeMs: 10_600 }, { timeMs: 10_000 }] as TimelineMarker[];
  expect(findBookmark(marks, direction, { playheadMs, jumpedToMs })?.timeMs).toBe(found);
});

test('playback rates are selected in a cycle', () => {
  // A rate that isn't offered counts as the next higher one, so 0.65 is taken as 1 and gives 2.
  // Above the highest rate the cycle starts again.
  expect([0.65, 4, 8, 16].map(nextRate)).toEqual([2, 8, 0.5, 0.5]);
});

test.each<[number, number, boolean, number?]>([
  [80, 7, false],
  [80, 30, true, 93.5],
  [80, 5, false, 110],
  [78, 6.5, true],
  [77, 1, false],
  [90, -1, false],
])('a highlight of score %i, %d s old, is offered: %s', (score, ageSec, isOffered, notedSec) => {
  // Age counts from `notedSec` where there is one: the second row happened 30 s ago but was noted
  // 6.5 s ago.
  const highlights = [{ score, timeSec: 100 - ageSec, notedSec }] as HighlightMoment[];
  expect(recentHighlightOf({ highlights, matchTimeSec: 100 }) !== undefined).toBe(isOffered);
});

test("five heroes of each side are shown, with their gold; the viewer's choice has priority over the director's", () => {
  const units = Array.from({ length: 10 }, () => stagedUnit({ gold: 100 }));
  const hud = { units, spectatorDirector: { focusHeroId: units[2]!.id } } as HudSnapshot;
  expect(watchedMatchOf(hud, undefined, {})).toMatchObject({
    blue: { gold: 500, heroes: units.slice(0, 5) },
    red: { heroes: [] },
    focused: units[2],
  });
  // This hero is the eighth and has no room on the screen, but can still be in focus.
  expect(watchedMatchOf(hud, units[7]!.id, {}).focused).toBe(units[7]);
});

test("a player's film, which lacks the enemies' purses, compares the sides by their items", () => {
  const boots = getItemNumericId('i_boots');
  const units = [
    stagedUnit({ gold: 900, items: [boots] }),
    stagedUnit({ team: 'red', gold: 0, items: [boots, boots] }),
  ];
  const { blue, red } = watchedMatchOf({ units } as HudSnapshot, undefined, {});
  expect(red.gold).toBe(2 * blue.gold);
});

test('without a history, the gold curve goes from zero to the current value', () => {
  expect(goldCurveOf([], { timeSec: 3, diff: -750 }, 96)).toMatchObject({
    scale: 1500,
    redBest: 750,
    line: 'M36.0 48.0L370.0 66.0',
  });
});
