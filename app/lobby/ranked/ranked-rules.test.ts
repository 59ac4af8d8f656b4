/*
 * Checks the figures of the rank card at the limits of their ranges, and which reason is given
 * when several speak against entering a queue.
 */
import { expect, test } from 'vitest';
import { entryRefusal, standingOf } from './ranked-rules';

// In the third row 45 points make 2 stars and a maximum of 2 is raised to 3. In the fourth a
// maximum of 9 is lowered to 5, which also caps the 7 stars.
test.each([
  [{ points: 100, tierIndex: 3 }, {}, { progressPct: 100 }],
  [{ points: 250, tierIndex: 7 }, {}, { progressPct: 50 }],
  [{ points: 45 }, { starsMax: 2 }, { stars: 2, starsMax: 3 }],
  [null, { stars: 7, starsMax: 9, courage: 30 }, { stars: 5, starsMax: 5, couragePct: 30 }],
])('the standing of %j and %j', (rank, detail, figures) => {
  expect(standingOf(rank, detail)).toMatchObject(figures);
});

// The first two queues are closed as well, but the more specific reason must win.
test.each([
  [{ open: false }, 14, '当前 14 级'],
  [{ ineligibleReason: 'ANTI_ADDICTION_BLOCKED', open: false }, 15, '防沉迷'],
  [{ disabled: true }, 15, '暂未开放'],
  [{ open: true }, 15, undefined],
  [{ open: true }, undefined, undefined],
  [undefined, undefined, undefined],
  [undefined, undefined, '正在同步', true],
])('entering a queue that is %j at level %s', (status, level, words, isReading = false) => {
  const id = 'ranked_5v5';
  expect(entryRefusal(id, status && { id, ...status }, { level, isReading })).toEqual(
    words && expect.stringContaining(words),
  );
});
