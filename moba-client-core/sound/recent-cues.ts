const REPEAT_MS = 60;

/** Remembers when each cue was last played. Many hits in the same instant are played as one. */
export class RecentCues {
  private readonly lastMs = new Map<string, number>();

  note(cue: string, nowMs: number): void {
    this.lastMs.set(cue, nowMs);
  }

  isRepeat(cue: string, nowMs: number): boolean {
    return this.hasPlayedWithin(cue, REPEAT_MS, nowMs);
  }

  /** Returns false if the clock has gone backwards. */
  hasPlayedWithin(cue: string, ms: number, nowMs: number): boolean {
    const since = nowMs - (this.lastMs.get(cue) ?? -Infinity);
    return since >= 0 && since < ms;
  }
}
