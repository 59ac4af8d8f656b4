/*
 * Checks and manages releases for the screens. In pack mode the service worker does the work, otherwise the
 * page.
 */
import {
  clearInstalls,
  countKeptFiles,
  effectiveManifest,
  type InstallOptions,
  install,
  keepsAll,
  keepsFiles,
  readInstalls,
  rollBack,
  wasRolledBack,
} from '#app/release/installs';
import { isResourcePackMode, requestResourceService } from '#app/release/resource-service';
import { fetchReleaseManifest, type SyncOptions, syncAssetFiles } from '#app/release/verified-download';
import { changedPaths, diffResourceManifest, type ReleaseDiff } from '#shared/release/release-diff';
import {
  BASELINE_MANIFEST,
  ENTRY_PAGE,
  entryAt,
  isCode,
  NO_VERSION,
  type ReleaseManifest,
} from '#shared/release/release-manifest';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

export interface UpdateCheckResult {
  checked: boolean;
  hasUpdate: boolean;
  forceUpgradeRequired: boolean;
  remoteVersion?: string;
  changedCount?: number;
  /** Whether the running page is older than the installed release. */
  reload?: boolean;
}

/** For pages whose files always come from the network. */
const ALWAYS_NEW: UpdateCheckResult = { checked: true, hasUpdate: false, forceUpgradeRequired: false };

/** Updates the core files. Never fails: without a network, the installed files are used. */
export async function checkForReleaseUpdate(options: SyncOptions = {}): Promise<UpdateCheckResult> {
  try {
    const [installs, remote] = await Promise.all([readInstalls(), fetchReleaseManifest(options.signal)]);
    const { current, store } = installs;
    if (!current && !isResourcePackMode() && !(await keepsFiles(store))) return ALWAYS_NEW;
    if (!entryAt(remote, ENTRY_PAGE)) throw new Error('Missing entry page');
    const diff = diffResourceManifest(current?.manifest, remote);
    const { forceUpgradeRequired } = diff;
    const changed = changedPaths(diff);
    const isRolledBack = wasRolledBack(installs, remote);
    if (!isRolledBack && !isResourcePackMode()) await installAndServe(remote, { ...options, coreOnly: true });
    const hasUpdate = current !== undefined && changed.length > 0 && !isRolledBack;
    const reload = forceUpgradeRequired || (hasUpdate && changed.some(isCode));
    return {
      checked: true,
      hasUpdate,
      remoteVersion: remote.version,
      changedCount: changed.length,
      reload,
      forceUpgradeRequired,
    };
  } catch (error) {
    // The player would never learn why the game stays old.
    if ((error as Error).name === 'QuotaExceededError' && !options.isInBackground)
      showToast(say('设备存储空间不足，游戏未能更新', 'This device has no room for the update'));
    return { checked: false, hasUpdate: false, forceUpgradeRequired: false };
  }
}

/**
 * Updates at the start load only the core files. If the player had downloaded everything, this loads the other new
 * files, too. In pack mode, every screen loads its own.
 */
export async function completeUpdate(): Promise<void> {
  if (isResourcePackMode()) return;
  // Tabs opened at the same time take turns, so that only the first one downloads.
  await navigator.locks.request('vantor-rift-complete-update', async () => {
    const installs = await readInstalls();
    const { store, record, current } = installs;
    // The server no longer has all files of a release to which the player returned.
    if (!current?.coreOnly || record?.isRolledBack || !keepsAll(installs)) return;
    // An installation blocks the start of other tabs, so it begins only when all files are there.
    await syncAssetFiles(store, Object.values(current.manifest.files), { isInBackground: true });
    const { record: latest } = await readInstalls();
    if (latest?.current === record?.current) await install(current.manifest, { offlineOnly: true });
  });
}

/** Whether the server has a newer release than the running page. If it can't be reached, the answer is no. */
export async function isPageOutdated(): Promise<boolean> {
  try {
    return !entryAt(await fetchReleaseManifest(), new URL(pageScript()!).pathname.slice(1));
  } catch {
    return false;
  }
}

/** The address of the page's first script. Its name depends on all others, so it identifies the release. */
export function pageScript(): string | undefined {
  return globalThis.document?.querySelector<HTMLScriptElement>('script[type=module]')?.src;
}

export async function installRelease(
  remote: ReleaseManifest,
  diff: ReleaseDiff,
  options: InstallOptions = {},
): ReturnType<typeof install> {
  if (!isResourcePackMode()) {
    const { store } = await readInstalls();
    if (!(await keepsFiles(store))) throw new Error('浏览器在无痕窗口中不保存离线资源');
    return installAndServe(remote, options);
  }
  const { scriptVersion, resourceVersion } = await requestResourceService(options.coreOnly ? 'boot' : 'all');
  if (scriptVersion !== remote.scriptVersion || resourceVersion !== remote.resourceVersion)
    throw new Error('发行版本已变化，请重新检查');
  return { updated: diff.added.length + diff.modified.length, removed: diff.removed.length };
}

/** The service worker is registered last, so that it always finds a complete release. */
async function installAndServe(...release: Parameters<typeof install>): ReturnType<typeof install> {
  const changes = await install(...release);
  // Without a service worker, the game works but does not start offline. Nobody waits: it may need the network.
  void navigator.serviceWorker?.register('/sw.js').catch(() => {});
  return changes;
}

export async function rollbackRelease(manifest: ReleaseManifest): Promise<void> {
  await (isResourcePackMode() ? requestResourceService('rollback') : rollBack(manifest));
}

/** Also works in pack mode, where the service worker then forwards all requests to the network. */
export async function clearAssetCache(): Promise<void> {
  await clearInstalls();
}

export interface AssetCacheStats {
  cachedEntries: number;
  usageBytes?: number;
  quotaBytes?: number;
  localVersion: string;
  appVersion: string;
  scriptVersion: string;
  resourceVersion: string;
  builtAt?: string;
  trackedFiles: number;
  /** Both manifests contain only files that are guaranteed to be stored. */
  installedManifest: ReleaseManifest;
  previousManifest?: ReleaseManifest;
}

export async function getAssetCacheStats(): Promise<AssetCacheStats> {
  if (isResourcePackMode()) {
    const { manifest, prev, count } = await requestResourceService('stats');
    return {
      ...statsOf(manifest, prev, count),
      appVersion: manifest.appVersion ?? manifest.version,
      usageBytes: manifest.totalBytes,
    };
  }
  const { store, current, previous } = await readInstalls();
  const [count, estimate] = await Promise.all([
    countKeptFiles(store),
    navigator.storage?.estimate?.().catch(() => undefined),
  ]);
  const stats = statsOf(
    current ? effectiveManifest(current) : BASELINE_MANIFEST,
    previous && effectiveManifest(previous),
    count,
  );
  return { ...stats, usageBytes: estimate?.usage, quotaBytes: estimate?.quota };
}

export const NOTHING_KEPT = statsOf(BASELINE_MANIFEST, undefined, 0);

function statsOf(
  installedManifest: ReleaseManifest,
  previousManifest: ReleaseManifest | undefined,
  cachedEntries: number,
): AssetCacheStats {
  const {
    version,
    appVersion = '1.0.0',
    scriptVersion = version,
    resourceVersion = version,
    builtAt,
    files,
  } = installedManifest;
  const trackedFiles = Object.keys(files).length;
  return {
    cachedEntries,
    localVersion: version,
    appVersion,
    scriptVersion,
    resourceVersion,
    builtAt: builtAt || undefined,
    trackedFiles,
    installedManifest,
    previousManifest,
  };
}

export function hasVerifiedVersion({ localVersion }: AssetCacheStats): boolean {
  return localVersion !== NO_VERSION;
}

/** Browsers offer neither storage nor hashing to pages loaded over plain HTTP from another device. */
export function canKeepReleases(): boolean {
  return import.meta.env.PROD && 'caches' in globalThis && 'locks' in navigator && 'any' in AbortSignal;
}

export function formatBytes(bytes: number): string {
  if (bytes >= 1_048_576) return `${(bytes / 1_048_576).toFixed(2)} MB`;
  return bytes >= 1024 ? `${(bytes / 1024).toFixed(1)} KB` : `${bytes} B`;
}
