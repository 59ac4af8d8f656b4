/*
 * The releases stored on this device: files by their hash, the manifests, and a record naming the current and
 * the previous release. An installation first adds files, then changes the record and finally deletes unused
 * files. If it is interrupted, the old release remains complete. This code runs in the page and in the
 * service worker.
 */
import {
  FILE_KEY_PREFIX,
  fileKey,
  type SyncOptions,
  sha256Of,
  syncAssetFiles,
} from '#app/release/verified-download';
import { changedPaths, diffResourceManifest } from '#shared/release/release-diff';
import {
  BASELINE_MANIFEST,
  ENTRY_PAGE,
  entryAt,
  isCoreBootFile,
  type ReleaseManifest,
  validateReleaseManifest,
} from '#shared/release/release-manifest';

export interface InstalledRelease {
  manifest: ReleaseManifest;
  /** Only its core files are guaranteed to be stored; others are stored when they are used. */
  coreOnly: boolean;
}

/** Each release is identified by the hash of its stored manifest. */
interface InstallRecord {
  current: string;
  previous?: string;
  /**
   * Set after the player returned to an older release. The game then does not install the newer one again at
   * the start.
   */
  isRolledBack?: boolean;
  /** See `keepsAll`. Older versions of the game did not write it. */
  keepsAll?: boolean;
}

export interface Installs {
  store: Cache;
  record: InstallRecord | undefined;
  current: InstalledRelease | undefined;
  previous: InstalledRelease | undefined;
}

const STORE_NAME = 'vantor-rift-release-v1';
const RECORD_KEY = '/__qs_release/record';
const PROBE_KEY = '/__qs_release/probe';
const releaseKey = (hash: string) => `/__qs_release/manifest/${hash}`;
const DELETIONS_AT_ONCE = 16;

export async function readInstalls(): Promise<Installs> {
  const store = await caches.open(STORE_NAME);
  const record = await readJson<InstallRecord>(store, RECORD_KEY);
  const [current, previous] = await Promise.all([
    readRelease(store, record?.current),
    readRelease(store, record?.previous),
  ]);
  return { store, record, current, previous };
}

/**
 * Private windows of some browsers accept files but never return them. Installing there would download the whole
 * game again at every start.
 */
export async function keepsFiles(store: Cache): Promise<boolean> {
  await store.put(PROBE_KEY, new Response(PROBE_KEY));
  const probe = await store.match(PROBE_KEY);
  const text = await probe?.text().catch(() => undefined);
  await store.delete(PROBE_KEY);
  return text === PROBE_KEY;
}

/**
 * Cached because the service worker asks for every request. A release never changes, so entries stay valid.
 */
const knownReleases = new Map<string, InstalledRelease | undefined>();

async function readRelease(store: Cache, hash: string | undefined): Promise<InstalledRelease | undefined> {
  if (!hash) return undefined;
  if (!knownReleases.get(hash)) knownReleases.set(hash, await readJson(store, releaseKey(hash)));
  return knownReleases.get(hash);
}

async function readJson<Value>(store: Cache, key: string): Promise<Value | undefined> {
  return (await store.match(key))?.json().catch(() => undefined);
}

/** The manifest, reduced to files that are guaranteed to be stored. */
export function effectiveManifest({ manifest, coreOnly }: InstalledRelease): ReleaseManifest {
  if (!coreOnly) return manifest;
  return {
    ...manifest,
    files: Object.fromEntries(Object.entries(manifest.files).filter(([path]) => isCoreBootFile(path))),
  };
}

/**
 * Whether the player has returned to an older release from exactly this one and should not be updated to it.
 */
export function wasRolledBack({ record, current, previous }: Installs, remote: ReleaseManifest): boolean {
  if (!record?.isRolledBack || !current || !previous) return false;
  return (
    isSameRelease(previous.manifest, remote) &&
    !diffResourceManifest(current.manifest, remote).forceUpgradeRequired
  );
}

/** Whether the player has downloaded the whole game, also if updates have only loaded the core files since. */
export function keepsAll({ record, current, previous }: Installs): boolean {
  return record?.keepsAll ?? [current, previous].some((release) => release?.coreOnly === false);
}

function isSameRelease(local: ReleaseManifest, remote: ReleaseManifest): boolean {
  const versions = ['version', 'scriptVersion', 'resourceVersion', 'appVersion'] as const;
  return (
    versions.every((key) => local[key] === remote[key]) &&
    changedPaths(diffResourceManifest(local, remote)).length === 0
  );
}

export type InstallOptions = SyncOptions & { coreOnly?: boolean };

/** Installs a release. Files verified before a failure are kept, so the next attempt continues from there. */
export function install(
  remote: ReleaseManifest,
  options: InstallOptions = {},
): Promise<{ updated: number; removed: number }> {
  return exclusively(async (installs) => {
    const { store, record, current } = installs;
    const local = current?.manifest ?? BASELINE_MANIFEST;
    const release = { manifest: validateReleaseManifest(remote), coreOnly: options.coreOnly ?? false };
    if (entryAt(local, ENTRY_PAGE) && !entryAt(remote, ENTRY_PAGE)) throw new Error('Missing entry page');
    const updated = await syncAssetFiles(store, Object.values(effectiveManifest(release).files), options);
    const isSame = current !== undefined && isSameRelease(local, remote);
    if (isSame && (release.coreOnly || !current.coreOnly)) return { updated, removed: 0 };

    const text = new Blob([JSON.stringify(release)]);
    const hash = await sha256Of(text);
    await store.put(releaseKey(hash), new Response(text));
    await writeRecord(store, {
      current: hash,
      previous: isSame ? record?.previous : record?.current,
      keepsAll: !release.coreOnly || keepsAll(installs),
    });
    await pruneAssetCache().catch(() => {});
    return { updated, removed: diffResourceManifest(local, remote).removed.length };
  });
}

/** Switches between the current and the previous release without downloading anything. */
export function rollBack(manifest?: ReleaseManifest): Promise<void> {
  return exclusively(async ({ store, record, previous }) => {
    const target = previous && effectiveManifest(previous);
    if (!record?.previous || !target || (manifest && JSON.stringify(target) !== JSON.stringify(manifest))) {
      throw new Error('No matching previous installation');
    }
    await syncAssetFiles(store, Object.values(target.files), { offlineOnly: true });
    await writeRecord(store, {
      ...record,
      current: record.previous,
      previous: record.current,
      isRolledBack: !record.isRolledBack,
    });
  });
}

/**
 * Deletes single entries, because a deleted cache keeps its disk space as long as a page or worker has it
 * open.
 */
export function clearInstalls(): Promise<void> {
  return exclusively(async ({ store }) => {
    await store.delete(RECORD_KEY);
    await pruneAssetCache();
  });
}

export async function countKeptFiles(store: Cache): Promise<number> {
  return (await keysOf(store)).filter((key) => key.startsWith(FILE_KEY_PREFIX)).length;
}

/** Deletes files that neither of the two releases uses. */
async function pruneAssetCache(): Promise<void> {
  const { store, record, current, previous } = await readInstalls();
  const files = [current, previous].flatMap((release) => Object.values(release?.manifest.files ?? {}));
  const kept = new Set([
    RECORD_KEY,
    releaseKey(record?.current ?? ''),
    releaseKey(record?.previous ?? ''),
    ...files.map(fileKey),
  ]);
  const unused = (await keysOf(store)).filter((key) => !kept.has(key));
  while (unused.length > 0)
    await Promise.all(unused.splice(0, DELETIONS_AT_ONCE).map((key) => store.delete(key)));
}

async function keysOf(store: Cache): Promise<string[]> {
  return (await store.keys()).map(({ url }) => new URL(url).pathname);
}

function writeRecord(store: Cache, record: InstallRecord): Promise<void> {
  return store.put(RECORD_KEY, new Response(JSON.stringify(record)));
}

/** Changes wait for each other, even across pages and the service worker. */
async function exclusively<Result>(change: (installs: Installs) => Promise<Result>): Promise<Result> {
  return navigator.locks.request(STORE_NAME, async () => change(await readInstalls()));
}
