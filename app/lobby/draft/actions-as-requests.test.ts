/*
 * Checks how withoutRepeats filters the requests that actionsAsRequests builds.
 */
import { expect, test, vi } from 'vitest';
import { actionsAsRequests, withoutRepeats } from './actions-as-requests';

test('on a slow line, a second press counts only if the player has chosen something else, or was answered', async () => {
  let answer = () => {};
  const ask = vi.fn(() => new Promise<void>((resolve) => (answer = resolve)));
  const { onIntent, onPick } = actionsAsRequests(withoutRepeats(ask));
  for (const heroId of ['lyra', 'orik', 'lyra']) onIntent(heroId);
  onPick('lyra');
  onPick('lyra');
  // Three differing intents and the first pick make four. The second pick equals the unanswered
  // request before it and is held back.
  expect(ask).toHaveBeenCalledTimes(4);
  answer();
  await vi.waitFor(() => {
    onPick('lyra');
    expect(ask).toHaveBeenCalledTimes(5);
  });
});
