/*
 * Works out what a client has to fetch and drop to match a remote release, and whether the app
 * itself is too old for it. Files are matched by path and compared by hash; the added and modified
 * ones together feed the byte and file counts.
 */
import {
  BASELINE_MANIFEST,
  entryAt,
  isScriptEntry,
  NO_VERSION,
  type ReleaseFileEntry,
  type ReleaseManifest,
} from '#shared/release/release-manifest';

export interface ReleaseDiff {
  added: ReleaseFileEntry[];
  modified: ReleaseFileEntry[];
  removed: string[];
  downloadBytes: number;
  scriptChangedCount: number;
  resourceChangedCount: number;
  forceUpgradeRequired: boolean;
}

export function diffResourceManifest(
  installed: ReleaseManifest | undefined,
  remote: ReleaseManifest,
  installedAppVersion?: string,
): ReleaseDiff {
  // Without an installed manifest the empty baseline applies, so every remote file counts as
  // added.
  const local = installed ?? BASELINE_MANIFEST;
  const entries = Object.values(remote.files);
  const added = entries.filter(({ path }) => !entryAt(local, path));
  // A path unknown locally is compared with its own remote hash and so stays out of this list,
  // being in `added` already. Case is ignored because hex digits may be written either way.
  const modified = entries.filter(
    ({ path, sha256 }) => (entryAt(local, path)?.sha256 ?? sha256).toLowerCase() !== sha256.toLowerCase(),
  );
  const changed = [...added, ...modified];
  const scriptChangedCount = changed.filter(isScriptEntry).length;
  // If this ends up as NO_VERSION, no upgrade is forced, although 0.0.0 lies below almost any
  // minimum.
  const appVersion = installedAppVersion ?? local.appVersion ?? local.version;
  return {
    added,
    modified,
    removed: Object.keys(local.files).filter((path) => !entryAt(remote, path)),
    downloadBytes: totalBytesOf(changed),
    scriptChangedCount,
    resourceChangedCount: changed.length - scriptChangedCount,
    forceUpgradeRequired: appVersion !== NO_VERSION && isVersionBelow(appVersion, remote.minSupportedVersion),
  };
}

export function changedPaths({ added, modified, removed }: ReleaseDiff): string[] {
  return [...added, ...modified].map(({ path }) => path).concat(removed);
}

export function totalBytesOf(entries: readonly ReleaseFileEntry[]): number {
  return entries.reduce((sum, { bytes }) => sum + bytes, 0);
}

export function isVersionBelow(a: string, b: string): boolean {
  return compareVersions(a, b) < 0;
}

/** Compares the leading numbers of each part: 1.10 is higher than 1.9, and 1.2.3-beta equals 1.2.3. */
function compareVersions(a: string, b: string): number {
  const [left, right] = [a.split('.'), b.split('.')];
  // A part that is missing or has no leading digits counts as 0, so 1.2 equals 1.2.0.
  const numberOf = (part = '') => Number(/^\d*/.exec(part)?.[0]);
  for (let at = 0; at < Math.max(left.length, right.length); at++) {
    const order = Math.sign(numberOf(left[at]) - numberOf(right[at]));
    if (order !== 0) return order;
  }
  return 0;
}
