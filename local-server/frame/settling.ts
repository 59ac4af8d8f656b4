import { noteFault } from './fault-log';

/** The operator has a few minutes to make room on a full disk. */
const AGAIN_MS = 2000;
const MOST_TRIES = 100;

/** Stores the result of a fight, again and again if that fails, so that nobody has fought for nothing. */
export class Settling {
  /** When to try again, on the clock of the `now` that was given. */
  waitUntil = 0;
  private tries = 0;

  /** Returns nothing if the result could not be stored. Only the first failure is noted; the last one is thrown. */
  attempt<Result>(place: string, now: number, store: () => Result): Result | undefined {
    try {
      return store();
    } catch (error) {
      if (this.tries === 0) noteFault(place, error);
      if (++this.tries > MOST_TRIES) throw error;
      this.waitUntil = now + AGAIN_MS;
      return undefined;
    }
  }
}
