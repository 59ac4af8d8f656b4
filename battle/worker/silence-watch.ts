const BEAT_MS = 1000;
const MOST_SILENT_BEATS = 8;
/**
 * A new worker first loads the script of the match. On a slow device, running the match on the page instead
 * would take even longer.
 */
const MOST_BEATS_TO_START = 25;

/**
 * Detects a worker that stopped without an error. Counts timer events of the page instead of seconds, so
 * that a busy or sleeping page does not cause a false alarm.
 */
export class SilenceWatch {
  private silentBeats = 0;
  private mostSilentBeats = MOST_BEATS_TO_START;
  private readonly timer: ReturnType<typeof setInterval>;

  /**
   * `ask` requests a reply from a worker that has nothing to report because its match is paused or loading.
   */
  constructor({ ask, giveUp }: { ask(): void; giveUp(): void }) {
    this.timer = setInterval(() => {
      this.silentBeats++;
      if (this.silentBeats > this.mostSilentBeats) giveUp();
      else if (this.silentBeats > 1) ask();
    }, BEAT_MS);
  }

  hear(): void {
    this.silentBeats = 0;
    this.mostSilentBeats = MOST_SILENT_BEATS;
  }

  stop(): void {
    clearInterval(this.timer);
  }
}
