/*
 * Runs the guide over a real map layout with simulated match time in steps of 0.05 seconds, and
 * checks when it is shown, when it reports arrival and when it stays hidden.
 */
import { expect, test } from 'vitest';
import { type LaneGuidePlan, XianxiaOpeningLaneGuide } from '#client/scenery/opening/lane-guide';
import { buildMapLayout } from '#core/map/map-layouts';

function layGuide(plan: Partial<LaneGuidePlan> = {}) {
  const map = buildMapLayout('classic_5v5');
  const guide = new XianxiaOpeningLaneGuide(
    map,
    { team: 'blue', lane: 'mid', durationSec: 10, revealStartSec: 0, ...plan },
    'low',
  );
  // Kept outside `play`, so successive calls continue the same match.
  let time = 0;
  /** Returns the times at which the hero has arrived. */
  const play = (sec: number, hero: { x: number; y: number; z: number } | null = null, held = false) => {
    const arrivals: number[] = [];
    for (const end = time + sec; time < end; ) {
      // Time advances before the update, so the guide's first call comes at 0.05 and not at 0.
      time += 0.05;
      if (guide.update(time, 0.05, hero, held)) arrivals.push(time);
    }
    return arrivals;
  };
  return { guide, play };
}

test('leads for its full time after it is released, and not before', () => {
  const { guide, play } = layGuide({ revealStartSec: 5 });
  const shown = [];
  // Match time reaches 4, 6, 7, 15.5 and 18.5. The hold outlasts the start at 5, and the release
  // at 6 begins the 10 seconds, which end near 16; the dissolve of 1.65 seconds is over before
  // 18.5.
  for (const [sec, held] of [
    [4, true],
    [2, true],
    [1, false],
    [8.5, false],
    [3, false],
  ] as const) {
    play(sec, null, held);
    shown.push(guide.isActive());
  }
  expect(shown).toEqual([false, false, true, true, false]);
  guide.dispose();
  guide.refreshElevation();
  expect(guide.update(20, 0.05, null)).toBe(false);
});

test('reports once that the hero has arrived, and then fades', () => {
  const { guide, play } = layGuide();
  const end = { x: 66.8, y: 0, z: -66.2 };
  expect(play(1, { x: 20, y: 0, z: -20 })).toEqual([]);
  // The hero stands at the end for 20 updates, yet only one may report it.
  expect(play(1, end)).toHaveLength(1);
  // About one second of the dissolve has run; the next second takes it past its end.
  expect(guide.isActive()).toBe(true);
  play(1, end);
  expect(guide.isActive()).toBe(false);
  guide.dispose();
});

test('a player who arrives late is not led', () => {
  const { guide } = layGuide();
  guide.update(18.5, 0.05, null);
  // The first update is past 0 + 10 + 8 seconds and counts as late. This second one checks that
  // the guide stays hidden.
  guide.update(18.6, 0.05, null);
  expect(guide.isActive()).toBe(false);
  guide.dispose();
});
