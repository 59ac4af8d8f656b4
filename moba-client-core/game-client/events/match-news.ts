/*
 * Keeps two short rolling lists, stamps each entry with an id and the match time from the injected
 * clock, and drops the oldest entry once a list is full.
 */
import type { KillFeedEntry } from '#shared/view/hud-snapshot';
import type { RecentSkillCast } from '#shared/view/spectate-records';

const KILL_FEED_LENGTH = 5;
const RECENT_CASTS = 32;

type Unstamped<Entry> = Omit<Entry, 'id' | 'timeSec'>;

/**
 * The latest kills and casts, newest last. Ids always increase, so readers can tell which entries are new.
 */
export class MatchNews {
  readonly killFeed: KillFeedEntry[] = [];
  readonly recentSkillCasts: RecentSkillCast[] = [];
  private nextKillFeedId = 1;
  private nextCastId = 1;

  constructor(private readonly matchTimeSec: () => number) {}

  addKill(kill: Unstamped<KillFeedEntry>): KillFeedEntry {
    const entry = { id: this.nextKillFeedId++, timeSec: this.matchTimeSec(), ...kill };
    // `push` returns the new length, so the sixth kill pushes out the first.
    if (this.killFeed.push(entry) > KILL_FEED_LENGTH) this.killFeed.shift();
    return entry;
  }

  addCast(cast: Unstamped<RecentSkillCast>): void {
    const entry = { id: this.nextCastId++, timeSec: this.matchTimeSec(), ...cast };
    if (this.recentSkillCasts.push(entry) > RECENT_CASTS) this.recentSkillCasts.shift();
  }

  /**
   * The counters run on, so a kill after clearing never reuses an old id.
   */
  clear(): void {
    this.killFeed.length = 0;
    this.recentSkillCasts.length = 0;
  }
}
