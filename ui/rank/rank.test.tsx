/*
 * Renders the rank components to static HTML and checks the state of each star and the text that
 * remains without the tags, so no browser is needed.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { RankEmblem } from '#ui/rank/rank-emblem.tsx';
import { RankStars } from '#ui/rank/rank-stars.tsx';

test.each([
  [{ stars: 3, delta: 2, maxStars: 7 }, 'filled gained gained empty empty', ''],
  [{ stars: 3, delta: -1 }, 'filled filled filled lost empty', ''],
  [{ stars: -2, maxStars: 1 }, 'empty empty empty', ''],
  [{ stars: 6, delta: 1 }, 'filled', '×6(+1)'],
])('the stars of %j', (props, states, words) => {
  const markup = renderToStaticMarkup(<RankStars {...props} />);
  // Without any star the match is null and the result undefined, which differs from every expected
  // string.
  expect(markup.match(/(?<=data-state=")\w+/g)?.join(' ')).toBe(states);
  expect(wordsOf(markup)).toBe(words);
});

test('during placement the emblem is drawn, without stars or division', () => {
  // The rank carries a division and stars and both flags are on, so a lone 定 shows that placement
  // overrides them.
  const markup = renderToStaticMarkup(
    <RankEmblem rank={{ placement: true, division: 2, stars: 9 }} showStars showDivision />,
  );
  expect(markup).not.toContain('<img');
  expect(wordsOf(markup)).toBe('定');
});

function wordsOf(markup: string): string {
  return markup.replace(/<[^>]*>/g, '');
}
