import { expect, test, vi } from 'vitest';
import { loadCode } from '#ui/layers/load-code';

test('code that fails to load is requested again, but not forever', async () => {
  vi.useFakeTimers();
  const load = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce('part');
  const part = loadCode(load);
  await vi.runAllTimersAsync();
  expect(await part).toBe('part');

  load.mockRejectedValue(new Error('offline'));
  const never = expect(loadCode(load)).rejects.toThrow('offline');
  await vi.runAllTimersAsync();
  await never;
  vi.useRealTimers();
});
