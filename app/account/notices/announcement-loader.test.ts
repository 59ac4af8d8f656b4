import { expect, it, vi } from 'vitest';
import { apiClient } from '#app/account/api-client';
import { watchAnnouncements } from '#app/account/notices/announcement-loader';

it('removes an announcement when it ends, reports a failure, pauses while the page is hidden, and shows nothing of a region that was left', async () => {
  vi.useFakeTimers();
  const page = Object.assign(new EventTarget(), { hidden: false });
  vi.stubGlobal('document', page);
  const ending = (id: string, endsAt: string) => ({
    id,
    kind: 'notice' as const,
    title: '',
    body: '',
    endsAt,
  });
  const inSeconds = (seconds: number) => new Date(Date.now() + seconds * 1000).toISOString();
  // 'soon' is no date, so its time left is NaN and row c must never appear.
  const announcements = [ending('a', inSeconds(20)), ending('b', inSeconds(999)), ending('c', 'soon')];
  // The first request succeeds, the second fails and later ones succeed again.
  vi.spyOn(apiClient, 'announcements')
    .mockResolvedValue({ announcements })
    .mockResolvedValueOnce({ announcements })
    .mockRejectedValueOnce(new Error());
  const shown: string[] = [];
  const stop = watchAnnouncements('kunlun_1', (loaded) =>
    shown.push(Array.isArray(loaded) ? loaded.map((row) => row.id).join('') : loaded),
  );

  await vi.advanceTimersByTimeAsync(30_000);
  page.hidden = true;
  await vi.advanceTimersByTimeAsync(70_000);
  // Row a ends at 20 s and the reload at 30 s fails. Those due at 60 s and 90 s are skipped while
  // hidden.
  expect(shown).toEqual(['ab', 'b', 'failed']);
  page.hidden = false;
  page.dispatchEvent(new Event('visibilitychange'));
  await vi.advanceTimersByTimeAsync(0);
  // The player leaves the region before this request is answered.
  page.dispatchEvent(new Event('visibilitychange'));
  stop();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(shown.slice(3)).toEqual(['b']);
});
