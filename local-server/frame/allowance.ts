/** Limits how often something may be done: a number of times at once, refilled at a rate per second. */
export class Allowance {
  private spent = 0;
  private lastAt = 0;

  constructor(
    private readonly burst: number,
    private readonly perSecond: number,
  ) {}

  /** Returns whether one more action is allowed. */
  spend(now: number): boolean {
    this.spent = Math.max(0, this.spent - (Math.max(0, now - this.lastAt) * this.perSecond) / 1000);
    this.lastAt = now;
    if (this.spent + 1 > this.burst) return false;
    this.spent++;
    return true;
  }
}
