/*
 * Renders `Picture` to static markup, where effects do not run, and checks that exactly one of
 * image and fallback appears.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { Picture } from '#ui/pictures/picture.tsx';

// The first case relies on the build having no such card.
test.each([
  ['/assets/cards/nobody.webp', false],
  [null, false],
  ['blob:thumbnail', true],
])('the picture %s is asked for: %s', (src, asked) => {
  const markup = renderToStaticMarkup(<Picture src={src} fallback="crest" />);
  expect([markup.includes('<img'), markup === 'crest']).toEqual([asked, !asked]);
});
