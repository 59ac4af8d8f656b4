export const DAY_MS = 86_400_000;
/** The economy's day turns at 05:00 in UTC+8: three hours before the date does in UTC. */
const AHEAD_MS = 3 * 3_600_000;
/** The epoch fell on a Thursday. */
const EPOCH_WEEKDAY = 3;

/** "d:2026-03-01". Every daily counter carries the key of its day, and is void under another. */
export function economyDayKey(now = Date.now()): string {
  return `d:${new Date(now + AHEAD_MS).toISOString().slice(0, 10)}`;
}

export function economyDayStart(now: number): number {
  return now - ((now + AHEAD_MS) % DAY_MS);
}

/** Weeks count up, and turn with the day that begins on Monday. */
export function economyWeek(now: number): number {
  return Math.floor(((now + AHEAD_MS) / DAY_MS + EPOCH_WEEKDAY) / 7);
}

export function economyWeekStart(now: number): number {
  return (economyWeek(now) * 7 - EPOCH_WEEKDAY) * DAY_MS - AHEAD_MS;
}
