import { totalBytesOf } from '#shared/release/release-diff';
import {
  isBundledFile,
  MANIFEST_PATH,
  type ReleaseFileEntry,
  type ReleaseManifest,
  validateReleaseManifest,
} from '#shared/release/release-manifest';

export interface SyncProgress {
  done: number;
  total: number;
  bytesDone: number;
  bytesTotal: number;
  percent: number;
  currentPath: string;
}

export interface SyncOptions {
  onProgress?: (progress: SyncProgress) => void;
  concurrency?: number;
  signal?: AbortSignal;
  /** Fails instead of downloading files that are not stored. */
  offlineOnly?: boolean;
  /** Lets requests of the page go first. */
  isInBackground?: boolean;
}

/** Stores all files that are missing and returns how many were downloaded. */
export async function syncAssetFiles(
  store: Cache,
  entries: readonly ReleaseFileEntry[],
  options: SyncOptions = {},
): Promise<number> {
  const { onProgress, isInBackground = false, offlineOnly = false } = options;
  const concurrency = options.concurrency ?? (isInBackground ? 2 : 4);
  const priority = isInBackground ? 'low' : 'auto';
  options.signal?.throwIfAborted();
  const failure = new AbortController();
  const signal = withSignal(failure, options.signal);
  const waiting = entries.values();
  const progress = { done: 0, total: entries.length, bytesDone: 0, bytesTotal: totalBytesOf(entries) };
  let downloads = 0;

  const work = async () => {
    for (const entry of waiting) {
      signal.throwIfAborted();
      if (!(await store.match(fileKey(entry)))) {
        if (offlineOnly) throw new Error(`Offline asset unavailable: ${entry.path}`);
        await downloadVerifiedAsset(store, entry, { signal, priority });
        downloads++;
      }
      progress.done++;
      progress.bytesDone += entry.bytes;
      onProgress?.({
        ...progress,
        percent: Math.round((100 * progress.done) / progress.total),
        currentPath: entry.path,
      });
    }
  };
  await Promise.all(
    Array.from({ length: Math.max(1, concurrency) }, () => work().catch((error) => failure.abort(error))),
  );
  failure.signal.throwIfAborted();
  return downloads;
}

export const FILE_KEY_PREFIX = '/__qs_assets/';

/** Files are identified by their content, so a file used by two releases is only stored once. */
export function fileKey({ sha256 }: ReleaseFileEntry): string {
  return `${FILE_KEY_PREFIX}${sha256.toLowerCase()}/file`;
}

export class DigestMismatchError extends Error {
  constructor(
    path: string,
    readonly file: Blob,
  ) {
    super(`SHA-256 mismatch: ${path}`);
  }
}

export interface DownloadOptions {
  signal?: AbortSignal;
  priority?: RequestPriority;
  /** If false, a full disk does not count as a failure. */
  strict?: boolean;
  /** Asks the browser's own cache first: the page may have shown the file before a release was stored. */
  wasShown?: boolean;
}

/** Files that do not match their hash are neither stored nor returned. */
export async function downloadVerifiedAsset(
  store: Cache,
  entry: ReleaseFileEntry,
  { signal, priority, strict = true, wasShown = false }: DownloadOptions = {},
): Promise<Response> {
  const file =
    (await sharedWithPage(entry, { signal, priority })) ??
    (wasShown ? await readBrowserCache(entry) : undefined) ??
    (await fetchUncached(entry, { signal, priority }));
  signal?.throwIfAborted();
  const headers = { 'Content-Type': file.type || 'application/octet-stream', 'Cache-Control': 'no-store' };
  await store.put(fileKey(entry), new Response(file, { headers })).catch((error) => {
    if (strict) throw error;
  });
  return new Response(file, { headers });
}

/**
 * Bundled files are requested in the same way as by the page, so that they are downloaded only once and
 * shared through the browser's cache.
 */
async function sharedWithPage(entry: ReleaseFileEntry, options: DownloadOptions): Promise<Blob | undefined> {
  if (!isBundledFile(entry.path)) return undefined;
  const file = await fetchWithTimeout(urlOf(entry), { ...options, cache: 'force-cache' });
  return (await matchesDigest(file, entry)) ? file : undefined;
}

/** The browser may only answer from its cache, so nothing is downloaded here that might be outdated. */
async function readBrowserCache(entry: ReleaseFileEntry): Promise<Blob | undefined> {
  const file = await fetch(urlOf(entry), { cache: 'only-if-cached', mode: 'same-origin' })
    .then((response) => (response.ok ? response.blob() : undefined))
    .catch(() => undefined);
  return file && (await matchesDigest(file, entry)) ? file : undefined;
}

async function fetchUncached(entry: ReleaseFileEntry, options: DownloadOptions): Promise<Blob> {
  const file = await fetchWithTimeout(`${urlOf(entry)}?__qs_sha=${entry.sha256}`, options);
  if (!(await matchesDigest(file, entry))) throw new DigestMismatchError(entry.path, file);
  return file;
}

const urlOf = ({ path }: ReleaseFileEntry) => `/${path.split('/').map(encodeURIComponent).join('/')}`;

async function matchesDigest(file: Blob, { sha256 }: ReleaseFileEntry): Promise<boolean> {
  return (await sha256Of(file)) === sha256.toLowerCase();
}

export async function fetchReleaseManifest(signal?: AbortSignal): Promise<ReleaseManifest> {
  const file = await fetchWithTimeout(`/${MANIFEST_PATH}`, { signal });
  return validateReleaseManifest(JSON.parse(await file.text()));
}

const SILENCE_MS = 12_000;

/** The timeout only counts time without data, so that large files can be loaded over slow connections. */
async function fetchWithTimeout(
  url: string,
  { signal, priority, cache = 'no-store' }: Pick<RequestInit, 'signal' | 'priority' | 'cache'>,
): Promise<Blob> {
  const silence = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const listenAnew = () => {
    clearTimeout(timer);
    timer = setTimeout(() => silence.abort(new Error(`Timed out: ${url}`)), SILENCE_MS);
  };
  try {
    listenAnew();
    const response = await fetch(url, { cache, priority, signal: withSignal(silence, signal) });
    if (response.status !== 200) throw new Error(`HTTP ${response.status}: ${url}`);
    const chunks: BlobPart[] = [];
    const reader = response.body!.getReader();
    for (let read = await reader.read(); !read.done; read = await reader.read()) {
      chunks.push(read.value);
      listenAnew();
    }
    return new Blob(chunks, { type: response.headers.get('Content-Type') ?? '' });
  } finally {
    clearTimeout(timer);
  }
}

export async function sha256Of(content: Blob): Promise<string> {
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', await content.arrayBuffer()));
  return Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join('');
}

function withSignal({ signal }: AbortController, other: AbortSignal | null | undefined): AbortSignal {
  return other ? AbortSignal.any([signal, other]) : signal;
}
