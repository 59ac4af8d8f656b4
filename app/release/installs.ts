/*
 * The releases that this device keeps: files by their digest, the manifests, and one record that names the current
 * and the previous release. An install adds files, switches the record, and only then prunes; cut off anywhere, it
 * leaves the old release whole. The page and the service worker both run this.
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

/** Releases are named by the digest of their stored text. */
interface InstallRecord {
  current: string;
  previous?: string;
  /** The player went back from the previous release: no start installs it again. */
  isRolledBack?: boolean;
}

export interface Installs {
  store: Cache;
  record: InstallRecord | undefined;
  current: InstalledRelease | undefined;
  previous: InstalledRelease | undefined;
}

const STORE_NAME = 'vantor-rift-release-v1';
const RECORD_KEY = '/__qs_release/record';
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

/** The service worker asks for every request; a hash always names the same release. */
const knownReleases = new Map<string, InstalledRelease | undefined>();

async function readRelease(store: Cache, hash: string | undefined): Promise<InstalledRelease | undefined> {
  if (!hash) return undefined;
  if (!knownReleases.get(hash)) knownReleases.set(hash, await readJson(store, releaseKey(hash)));
  return knownReleases.get(hash);
}

async function readJson<Value>(store: Cache, key: string): Promise<Value | undefined> {
  return (await store.match(key))?.json().catch(() => undefined);
}

/** The manifest with only the files that the install is sure to hold. */
export function effectiveManifest({ manifest, coreOnly }: InstalledRelease): ReleaseManifest {
  if (!coreOnly) return manifest;
  return {
    ...manifest,
    files: Object.fromEntries(Object.entries(manifest.files).filter(([path]) => isCoreBootFile(path))),
  };
}

/** Whether the player has gone back from this very release, and may stay where they are. */
export function wasLeftBehind({ record, current, previous }: Installs, remote: ReleaseManifest): boolean {
  if (!record?.isRolledBack || !current || !previous) return false;
  return (
    isSameRelease(previous.manifest, remote) &&
    !diffResourceManifest(current.manifest, remote).forceUpgradeRequired
  );
}

function isSameRelease(local: ReleaseManifest, remote: ReleaseManifest): boolean {
  const versions = ['version', 'scriptVersion', 'resourceVersion', 'appVersion'] as const;
  return (
    versions.every((key) => local[key] === remote[key]) &&
    changedPaths(diffResourceManifest(local, remote)).length === 0
  );
}

export type InstallOptions = SyncOptions & { coreOnly?: boolean };

/** What a failed install has verified stays, so that the next one goes on from there. */
export function install(
  remote: ReleaseManifest,
  options: InstallOptions = {},
): Promise<{ updated: number; removed: number }> {
  return exclusively(async ({ store, record, current }) => {
    const local = current?.manifest ?? BASELINE_MANIFEST;
    const release = { manifest: validateReleaseManifest(remote), coreOnly: options.coreOnly ?? false };
    if (entryAt(local, ENTRY_PAGE) && !entryAt(remote, ENTRY_PAGE)) throw new Error('Missing entry page');
    const updated = await syncAssetFiles(store, Object.values(effectiveManifest(release).files), options);
    const isSame = current !== undefined && isSameRelease(local, remote);
    if (isSame && (release.coreOnly || !current.coreOnly)) return { updated, removed: 0 };

    const text = new Blob([JSON.stringify(release)]);
    const hash = await sha256Of(text);
    await store.put(releaseKey(hash), new Response(text));
    await writeRecord(store, { current: hash, previous: isSame ? record?.previous : record?.current });
    await pruneAssetCache().catch(() => {});
    return { updated, removed: diffResourceManifest(local, remote).removed.length };
  });
}

/** Swaps the two releases and downloads nothing; once more, and the newer one is back. */
export function rollBack(manifest?: ReleaseManifest): Promise<void> {
  return exclusively(async ({ store, record, previous }) => {
    const target = previous && effectiveManifest(previous);
    if (!record?.previous || !target || (manifest && JSON.stringify(target) !== JSON.stringify(manifest))) {
      throw new Error('No matching previous installation');
    }
    await syncAssetFiles(store, Object.values(target.files), { offlineOnly: true });
    await writeRecord(store, {
      current: record.previous,
      previous: record.current,
      isRolledBack: !record.isRolledBack,
    });
  });
}

/** Entry by entry: a store that is deleted whole keeps its room for as long as any page or worker holds it open. */
export function clearInstalls(): Promise<void> {
  return exclusively(async ({ store }) => {
    await store.delete(RECORD_KEY);
    await pruneAssetCache();
  });
}

export async function countKeptFiles(store: Cache): Promise<number> {
  return (await keysOf(store)).filter((key) => key.startsWith(FILE_KEY_PREFIX)).length;
}

/** Deletes what neither release uses. */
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

/** One change at a time, over all pages of the site and its worker. */
async function exclusively<Result>(change: (installs: Installs) => Promise<Result>): Promise<Result> {
  return navigator.locks.request(STORE_NAME, async () => change(await readInstalls()));
}
