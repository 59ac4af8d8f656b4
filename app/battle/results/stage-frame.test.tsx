/*
 * Checks that buttons which appear over a battle are inert in the first markup: the frame's footer
 * for watchers, and the button of the splash.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test, vi } from 'vitest';
import type { ResultView } from './result-view';
import { Splash } from './splash.tsx';
import { StageFrame } from './stage-frame.tsx';

vi.mock('#app/online/voice/voice-control-button.tsx', () => ({ VoiceControlButton: () => null }));

test.each([true, false])(
  'the buttons below the results take no press at first if the match was watched (%s)',
  (isWatched) => {
    // `String` can stand in for `say` because it returns its first argument as text and ignores
    // the second.
    const view = { stage: 'scorecard', isDesktop: true, isWatched, say: String } as unknown as ResultView;
    // Static rendering runs no effects or timers, so this is the state before anything wakes up.
    const shown = renderToStaticMarkup(
      <StageFrame view={view} footer="Play again">
        {null}
      </StageFrame>,
    );
    expect(shown.includes('inert=""')).toBe(isWatched);
  },
);

test('the result takes no press at first, since it may have been meant for the battle that it covers', () => {
  const word = () => '';
  const view = { stage: 'splash', isDesktop: true, say: String, word } as unknown as ResultView;
  expect(renderToStaticMarkup(<Splash {...view} />)).toMatch(/goOn[^>]* inert=""/);
});
