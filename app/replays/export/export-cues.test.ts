/*
 * Pins the timings of `fitExportCues` for four kinds of voices and the line breaks of
 * `wrapTextLines`. The first table goes from no voices, through slight and stronger hurrying, to
 * leaving a voice out.
 */
import { expect, it } from 'vitest';
import { fitExportCues, type HighlightExportCue } from '#app/replays/export/export-cues';
import { wrapTextLines } from '#app/replays/export/subtitle-card';

/**
 * Each slot lasts two seconds. The last one runs from 19 to 21, past the requested 20 seconds, so
 * without voices it is cut to 20.
 */
const cues: HighlightExportCue[] = [1, 5, 19].map((startSec, index) => ({
  id: 'abc'[index]!,
  text: '',
  speakerId: 'xuanxiao',
  emotion: 'calm',
  gender: 'male',
  startSec,
  endSec: startSec + 2,
}));

// After the title come the voice lengths, the film's length, the rates, the omitted lines and the
// ends. In the second row, 3 seconds at 1.06 from 0.22 end at 3.05.
it.each([
  ['no voices keep their slots, cut at the end', {}, 20, {}, [], [3, 7, 20]],
  [
    'a long voice hurries a little',
    { a: 3, b: 2.2, c: 1 },
    20,
    { a: 1.06, b: 1, c: 1 },
    [],
    [3.05, 5.43, 6.61],
  ],
  [
    'voices lengthen the film, then hurry more',
    { a: 10, b: 10, c: 9 },
    26.9,
    { a: 1.12, b: 1.12, c: 1.12 },
    [],
    [9.15, 18.16, 26.27],
  ],
  ['the longest voice becomes a subtitle', { a: 2, b: 40, c: 2 }, 20, { a: 1, c: 1 }, ['b'], [2.22, 7, 9.08]],
])('%s', (_, lengths, lengthSec, rates, omitted, ends) => {
  const fit = fitExportCues(
    cues,
    20,
    new Map(Object.entries<number>(lengths).map(([id, duration]) => [id, { duration }])),
  );
  expect([fit.effectiveDurationSec, Object.fromEntries(fit.rates), [...fit.omitted]]).toEqual([
    lengthSec,
    rates,
    omitted,
  ]);
  expect(fit.effectiveCues.map(({ endSec }) => Number(endSec.toFixed(2)))).toEqual(ends);
});

it('breaks neither a word nor before a comma, unless the word is wider than the card', () => {
  expect(wrapTextLines('一二三四五，好 ACE abcdefg', 5, ({ length }) => length).slice(0, 3)).toEqual([
    '一二三四',
    '五，好 ',
    'ACE a',
  ]);
});
