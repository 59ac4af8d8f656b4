/**
 * Whether an error means that the file does not exist, so that there is no point in trying again. Its words tell,
 * because each platform, other apps' included, makes errors of its own.
 */
export function isMissingFileError(error: unknown): boolean {
  const message = error instanceof Error ? error.message : String(error);
  return MISSING_FILE.test(message);
}

/** Without a browser, nothing can be loaded at all. */
const MISSING_FILE = /HeadlessPlatformAdapter cannot fetch|HTTP 404\b/i;

const FIRST_PAUSE_MS = 8_000;
const LONGEST_PAUSE_MS = 120_000;

/** Remembers which downloads failed. Their URLs are paused, longer each time. */
export class FailedDownloads {
  private readonly pauses = new Map<string, { until: number; lengthMs: number; isMissing: boolean }>();

  constructor(private readonly now: () => number) {}

  note(url: string, error: unknown, isMissing = isMissingFileError(error)): void {
    const former = this.pauses.get(url)?.lengthMs ?? FIRST_PAUSE_MS / 2;
    const lengthMs = Math.min(LONGEST_PAUSE_MS, former * 2);
    this.pauses.set(url, { until: this.now() + lengthMs, lengthMs, isMissing });
  }

  clear(url: string): void {
    this.pauses.delete(url);
  }

  isPaused(url: string): boolean {
    return this.now() < (this.pauses.get(url)?.until ?? Number.NEGATIVE_INFINITY);
  }

  /** Whether the last attempt showed that there is no such file. */
  isMissing(url: string): boolean {
    return this.pauses.get(url)?.isMissing === true;
  }
}
