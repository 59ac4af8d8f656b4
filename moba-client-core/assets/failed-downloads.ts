/** Whether an error means that the file does not exist, so that there is no point in trying again. */
export function isMissingFileError(error: unknown): boolean {
  const message = error instanceof Error ? error.message : String(error);
  return MISSING_FILE.test(message);
}

/**
 * Some servers send "404" for a missing file, others their start page; without a browser, nothing can be
 * loaded at all.
 */
const MISSING_FILE =
  /HeadlessPlatformAdapter cannot fetch|HTTP 404\b|Unexpected HTML response while fetching/i;

const FIRST_PAUSE_MS = 8_000;
const LONGEST_PAUSE_MS = 120_000;

/**
 * Remembers which downloads failed. A file that does not exist is not requested again. After any other
 * failure its URL is paused, longer each time.
 */
export class FailedDownloads {
  private readonly pauses = new Map<string, { until: number; lengthMs: number }>();

  constructor(private readonly now: () => number) {}

  note(url: string, error: unknown): void {
    const former = this.pauses.get(url)?.lengthMs ?? FIRST_PAUSE_MS / 2;
    const lengthMs = Math.min(LONGEST_PAUSE_MS, former * 2);
    if (isMissingFileError(error)) this.noteMissing(url);
    else this.pauses.set(url, { until: this.now() + lengthMs, lengthMs });
  }

  noteMissing(url: string): void {
    this.pauses.set(url, { until: Number.POSITIVE_INFINITY, lengthMs: LONGEST_PAUSE_MS });
  }

  clear(url: string): void {
    this.pauses.delete(url);
  }

  isPaused(url: string): boolean {
    return this.now() < (this.pauses.get(url)?.until ?? Number.NEGATIVE_INFINITY);
  }

  isMissing(url: string): boolean {
    return this.pauses.get(url)?.until === Number.POSITIVE_INFINITY;
  }
}
