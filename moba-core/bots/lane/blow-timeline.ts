/** More blows than a minion could outlive. */
const MOST_BLOWS = 64;

/** When a unit will be hit and how hard, in seconds from now. Filled anew for every unit: no allocation. */
export class BlowTimeline {
  private readonly seconds = new Float64Array(MOST_BLOWS);
  private readonly damages = new Float64Array(MOST_BLOWS);
  private count = 0;

  clear(): void {
    this.count = 0;
  }

  /** The blows stay in the order of their times. */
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

  /** When the blows have done so much; infinite if they never do. */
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
