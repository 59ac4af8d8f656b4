/*
 * Asks the server at once, at a fixed interval and when the page becomes visible, and passes on
 * the rows that are still running. Between two replies, a single timer drops rows as they end.
 */
import { apiClient } from '#app/account/api-client';
import type { Announcement } from '#shared/account-api/service';

export type LoadedAnnouncements = 'loading' | 'failed' | Announcement[];

const RELOAD_MS = 30_000;

/**
 * Keeps the announcements of a region up to date while the page is visible, and removes each one when it
 * expires. Returns a function that stops this.
 */
export function watchAnnouncements(
  regionId: string,
  show: (loaded: LoadedAnnouncements) => void,
): () => void {
  let stopped = false;
  let inFlight = false;
  let expiry: ReturnType<typeof setTimeout> | undefined;

  function showRunning(rows: Announcement[]): void {
    const timeLeft = (row: Announcement) => Date.parse(row.endsAt) - Date.now();
    const running = rows.filter((row) => timeLeft(row) > 0);
    show(running);
    const soonest = Math.min(...running.map(timeLeft));
    // Rows with more time left need no timer: one with 45 s left has 15 s at the next reload and
    // gets it then. Without rows, `soonest` is Infinity.
    if (soonest <= RELOAD_MS) expiry = setTimeout(() => showRunning(running), soonest);
  }

  async function load(): Promise<void> {
    if (document.hidden || inFlight) return;
    inFlight = true;
    const reply = await apiClient.announcements(regionId).catch(() => undefined);
    inFlight = false;
    if (stopped) return;
    // The old timer would bring back the replaced rows, or cover a failure.
    clearTimeout(expiry);
    if (reply) showRunning(reply.announcements);
    else show('failed');
  }

  void load();
  const reloading = setInterval(load, RELOAD_MS);
  document.addEventListener('visibilitychange', load);
  return () => {
    stopped = true;
    clearInterval(reloading);
    clearTimeout(expiry);
    document.removeEventListener('visibilitychange', load);
  };
}
