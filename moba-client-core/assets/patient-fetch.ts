import { isMissingFileError } from '#client/assets/failed-downloads';
import type { PlatformAdapter, PlatformFetchOptions } from '#shared/platform/platform-adapter';

const ATTEMPTS = 3;
const RETRY_STEP_MS = 200;

/**
 * Reads a small file that others depend on. After a failure it is read again, past all caches, which may contain a
 * damaged copy. Rejects with the last error.
 */
export async function fetchPatiently<T>(
  platform: PlatformAdapter,
  url: string,
  read: (url: string, options: PlatformFetchOptions) => Promise<T>,
): Promise<T> {
  for (let attempt = 1; ; attempt += 1) {
    try {
      return await read(url, { bypassCache: attempt > 1 });
    } catch (error) {
      if (isMissingFileError(error)) throw error;
      platform.evictBufferCache?.(url);
      if (attempt === ATTEMPTS) throw error;
      await new Promise<void>((resume) => platform.setTimeout(resume, RETRY_STEP_MS * attempt));
    }
  }
}
