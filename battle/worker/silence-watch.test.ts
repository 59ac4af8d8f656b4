/*
 * Uses fake timers to step through the beats: 20 stay within the starting limit of 25, but 10
 * after hear() exceed the limit of 8.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { SilenceWatch } from '#battle/worker/silence-watch';

afterEach(() => {
  vi.useRealTimers();
});

test('a worker may take long to load its script, but not to answer later', () => {
  vi.useFakeTimers();
  const giveUp = vi.fn();
  const watch = new SilenceWatch({ ask: () => {}, giveUp });
  vi.advanceTimersByTime(20_000);
  expect(giveUp).not.toHaveBeenCalled();
  watch.hear();
  vi.advanceTimersByTime(10_000);
  expect(giveUp).toHaveBeenCalled();
  watch.stop();
});
