/*
 * Drives the region polling with fake timers and a mocked health ping, to check that the offline
 * state clears itself once the ping succeeds again.
 */
import { expect, test, vi } from 'vitest';
import { apiClient } from '#app/account/api-client';
import { probeRegions, useRegions, watchRegions } from './regions-model';

test('soon after the server is back, the start screen leads to it again', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('document', { hidden: false });
  vi.spyOn(apiClient, 'regions').mockResolvedValue({ regions: [] });
  const ping = vi.spyOn(apiClient, 'pingHealth').mockResolvedValue(20);
  const stop = watchRegions();
  await vi.advanceTimersByTimeAsync(0);
  ping.mockResolvedValue(undefined);
  // He has pressed "Enter".
  await probeRegions();
  expect(useRegions.getState().offline).toBe(true);
  ping.mockResolvedValue(20);
  // 3000 ms covers the 2000 ms wait used while offline but not the usual 10,000 ms, so this fails
  // if the shorter wait isn't applied.
  await vi.advanceTimersByTimeAsync(3000);
  expect(useRegions.getState().offline).toBe(false);
  stop();
});
