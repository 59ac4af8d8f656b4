import { clamp } from '#core/kernel/geometry';

/** How long a cast may have been held up, and how long it may then still wait. */
export const LATEST_CAST_SEC = 1;
/** After a longer pause, a hero is free again. */
const LONGEST_PAUSE_SEC = 0.4;
/** Lines are never quite even. */
const UNEVEN_SEC = 0.15;

/**
 * A stall of the line delivers at once what a player has cast meanwhile. It comes out one after the other, with the
 * pauses with which it was given.
 */
export class CastRhythm {
  private givenSec = 0;
  private outSec = -Infinity;
  /** When a cast last came out at once. */
  private promptSec = -Infinity;

  /** When a cast comes out that has arrived now. Only differences between the times on the device's clock count. */
  next(givenSec: number, nowSec: number): number {
    const pauseSec = clamp(givenSec - this.givenSec, 0, LONGEST_PAUSE_SEC);
    const earliestSec = Math.min(this.outSec + pauseSec, this.promptSec + LATEST_CAST_SEC);
    this.givenSec = givenSec;
    if (earliestSec > nowSec + UNEVEN_SEC) this.outSec = earliestSec;
    else this.outSec = this.promptSec = Math.max(nowSec, this.outSec);
    return this.outSec;
  }
}
