export const DAY_MS = 86_400_000;
/** The economy's day starts at 05:00 UTC+8, three hours before midnight UTC. */
const AHEAD_MS = 3 * 3_600_000;
/** 1 January 1970 was a Thursday. */
const EPOCH_WEEKDAY = 3;

/** For example "d:2026-03-01". Daily counters store this key and are reset when it changes. */
export function economyDayKey(now = Date.now()): string {
  return `d:${new Date(now + AHEAD_MS).toISOString().slice(0, 10)}`;
}

export function economyDayStart(now: number): number {
  return now - ((now + AHEAD_MS) % DAY_MS);
}

/** A running number that increases with the day starting on Monday. */
export function economyWeek(now: number): number {
  return Math.floor(((now + AHEAD_MS) / DAY_MS + EPOCH_WEEKDAY) / 7);
}

export function economyWeekStart(now: number): number {
  return (economyWeek(now) * 7 - EPOCH_WEEKDAY) * DAY_MS - AHEAD_MS;
}
