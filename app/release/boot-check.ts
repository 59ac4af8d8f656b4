import { reloadGame } from '#app/release/resource-service';
import {
  type AssetCacheStats,
  checkForReleaseUpdate,
  getAssetCacheStats,
  hasVerifiedVersion,
} from '#app/release/updater';
import type { SyncProgress } from '#app/release/verified-download';

export interface BootCheck {
  phase: 'checking' | 'downloading' | 'done' | 'offline';
  percent: number;
  progress?: SyncProgress;
  /** Versions of the verified release on this device, if there is one. */
  versions?: AssetCacheStats;
  offersSkip: boolean;
}

export const CHECKING: BootCheck = { phase: 'checking', percent: 14, offersSkip: false };

const OFFER_SKIP_MS = 2500;
const GIVE_UP_MS = 18_000;
const LINGER_MS = { done: 220, offline: 1800 };

/**
 * Makes one attempt to check for updates and always calls `finish` in the end. Returns a function that
 * cancels the attempt.
 */
export function attemptBootCheck(show: (check: BootCheck) => void, finish: () => void): () => void {
  const attempt = new AbortController();
  const { signal } = attempt;
  let check = CHECKING;
  const change = (part: Partial<BootCheck>) => {
    check = { ...check, ...part };
    if (!signal.aborted) show(check);
  };
  const timers = [
    setTimeout(() => change({ offersSkip: true }), OFFER_SKIP_MS),
    setTimeout(finish, GIVE_UP_MS),
  ];

  const run = async () => {
    const { checked, reload, remoteVersion } = await checkForReleaseUpdate({
      onProgress: (progress) =>
        change({ phase: 'downloading', progress, percent: 20 + Math.round(progress.percent * 0.74) }),
      signal,
    });
    if (signal.aborted) return;
    if (reload && isFirstReloadFor(remoteVersion)) return reloadGame();
    const stats = await getAssetCacheStats().catch(() => undefined);
    if (signal.aborted) return;
    // If the page has already been reloaded for this release, it is not reloaded again.
    const phase = checked && !reload ? 'done' : 'offline';
    change({
      phase,
      percent: phase === 'done' ? 100 : check.percent,
      versions: stats && hasVerifiedVersion(stats) ? stats : undefined,
    });
    timers.push(setTimeout(finish, LINGER_MS[phase]));
  };
  show(check);
  void run();
  return () => {
    attempt.abort();
    for (const timer of timers) clearTimeout(timer);
  };
}

const RELOADED_KEY = 'vantor_rift_reloaded_for';

/** Returns false if the reload cannot be remembered, because the page might then reload forever. */
function isFirstReloadFor(version = ''): boolean {
  try {
    if (sessionStorage.getItem(RELOADED_KEY) === version) return false;
    sessionStorage.setItem(RELOADED_KEY, version);
    return true;
  } catch {
    return false;
  }
}
