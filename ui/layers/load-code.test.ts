/*
 * Takes one path through `loadCode` twice, first with every request failing and then with an
 * answer. The second call can succeed only because a failed path is forgotten and so requested
 * anew.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { loadCode } from '#ui/layers/load-code';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('a part is only imported when its files have arrived, also after a long interruption', async () => {
  vi.useFakeTimers();
  const fetch = vi.fn().mockRejectedValue(new Error('offline'));
  vi.stubGlobal('fetch', fetch);
  vi.stubGlobal('document', { querySelector: () => null });
  const load = vi.fn(async () => 'part');
  // The expectation is attached before the timers run, so the rejection after the fourth request
  // already has a handler.
  const refusal = expect(loadCode(load, ['part.js'])).rejects.toThrow('offline');
  await vi.runAllTimersAsync();
  await refusal;
  expect(load).not.toHaveBeenCalled();

  fetch.mockResolvedValue(new Response(''));
  expect(await loadCode(load, ['part.js'])).toBe('part');
});
