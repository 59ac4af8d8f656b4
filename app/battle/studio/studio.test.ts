/*
 * Checks the pure helpers behind the studio with small tables of numbers and texts: where a film
 * starts, how its title fades, how files are named, how subtitles are written and how a story is
 * translated.
 */
import { expect, it } from 'vitest';
import { storyOf } from '#app/battle/studio/caster-lines';
import { filmStartOf } from '#app/battle/studio/highlight-capture';
import { buildCueSrt, fileStemOf } from '#app/battle/studio/subrip';
import { titleOpacityAt } from '#app/replays/export/frame-composer';
import { PhraseBook } from '#shared/text/phrase-book';
import { translateBy } from '#shared/text/translate';

// In order: the plain lead of 4 s, the start of the recording, its end, a moment at the very end,
// a streak that fits, and one too long, where keeping the end at 104 s gives 94.
it.each([
  [100, 100, 96],
  [22, 22, 20],
  [195, 195, 190],
  [200, 200, 195],
  [100, 97, 95],
  [100, 91, 94],
])(
  'a film of 10 s out of 20 to 200 s holds the moment at %d s, and the kills since %d s that fit',
  (timeSec, firstSec, filmSec) => {
    const highlight = { timeSec, startSec: firstSec - 6, endSec: timeSec + 4 };
    expect(filmStartOf(highlight, { leadSec: 4, spanSec: 10 }, [20, 200])).toBeCloseTo(filmSec);
  },
);

it.each([
  [5, 0],
  [6.2, 0.5],
  [12, 1],
  [17, 0],
])('after %d s, a film of 20 s shows its title with an opacity of %d', (timeSec, opacity) => {
  expect(titleOpacityAt(timeSec, 20)).toBeCloseTo(opacity);
});

// Signs are removed before the cut to 18 characters, and a title with nothing left gets a
// fallback.
it.each([
  ['史诗团战 5:3', '史诗团战53'],
  ['../!', 'highlight'],
  ['x'.repeat(30), 'x'.repeat(18)],
])('names the files of %s', (title, stem) => expect(fileStemOf(title)).toBe(`穹沙冲突_${stem}`));

// The end rounds up to 62 s and must carry into the minute. Numbers come from the position.
it('writes SubRip', () => {
  const cue = {
    id: '',
    text: '好',
    speakerId: 'lingxi',
    emotion: 'calm',
    gender: 'female',
    startSec: 0.22,
    endSec: 61.9996,
  } as const;
  const entry = '00:00:00,220 --> 00:01:02,000\n灵汐：好\n';
  expect(buildCueSrt([cue, cue])).toBe(`1\n${entry}\n2\n${entry}`);
});

it('tells a highlight in English with the English names of its heroes', () => {
  translateBy(new PhraseBook([{ 艾瑞雅: 'Aeria', '天庭神将 3': 'Celestial 3' }]));
  const moment = { summaryZh: '', summaryEn: '艾瑞雅 and 天庭神将 3 took down Rin99!' };
  expect(storyOf(moment)[1]).toBe('Aeria and Celestial 3 took down Rin99!');
  // The phrase book is shared by the module, so it is taken away again.
  translateBy(null);
});
