const BEAT_MS = 1000;
const MOST_SILENT_BEATS = 8;

/**
 * Notices a worker that has died without an error. It counts the beats of the page's timer and not the clock's
 * seconds, so that a page that was busy or asleep blames nobody.
 */
export class SilenceWatch {
  private silentBeats = 0;
  private readonly timer: ReturnType<typeof setInterval>;

  /** `ask` makes a worker speak that has nothing to tell, because its match is paused or still loading. */
  constructor({ ask, giveUp }: { ask(): void; giveUp(): void }) {
    this.timer = setInterval(() => {
      this.silentBeats++;
      if (this.silentBeats > MOST_SILENT_BEATS) giveUp();
      else if (this.silentBeats > 1) ask();
    }, BEAT_MS);
  }

  hear(): void {
    this.silentBeats = 0;
  }

  stop(): void {
    clearInterval(this.timer);
  }
}
