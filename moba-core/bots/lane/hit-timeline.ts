/** Maximum number of hits recorded; no minion survives more. */
const MOST_BLOWS = 64;

/**
 * The expected hits on a unit, with their times in seconds from now. Refilled for every unit without
 * allocating.
 */
export class HitTimeline {
  private readonly seconds = new Float64Array(MOST_BLOWS);
  private readonly damages = new Float64Array(MOST_BLOWS);
  private count = 0;

  clear(): void {
    this.count = 0;
  }

  /** Keeps the hits sorted by time. */
  add(inSec: number, damage: number): void {
    const { seconds, damages } = this;
    if (this.count === MOST_BLOWS) return;
    let at = this.count++;
    for (; at > 0 && seconds[at - 1]! > inSec; at--) {
      seconds[at] = seconds[at - 1]!;
      damages[at] = damages[at - 1]!;
    }
    seconds[at] = inSec;
    damages[at] = damage;
  }

  /** The time at which the total damage reaches this amount; infinite if it never does. */
  timeOf(damage: number): number {
    if (damage <= 0) return 0;
    let left = damage;
    for (let i = 0; i < this.count; i++) {
      left -= this.damages[i]!;
      if (left <= 0) return this.seconds[i]!;
    }
    return Number.POSITIVE_INFINITY;
  }
}
