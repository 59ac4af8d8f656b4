import { totalBytesOf } from '#shared/release/release-diff';
import {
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
  /** Every file must be in the store already. */
  offlineOnly?: boolean;
}

/** Makes sure that the store holds these files, and answers how many it had to download. */
export async function syncAssetFiles(
  store: Cache,
  entries: readonly ReleaseFileEntry[],
  options: SyncOptions = {},
): Promise<number> {
  const { onProgress, concurrency = 4, offlineOnly = false } = options;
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
        await downloadVerifiedAsset(store, entry, signal);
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

/** Files are kept by their content: one that two releases share is fetched and stored once. */
export function fileKey({ sha256 }: ReleaseFileEntry): string {
  return `${FILE_KEY_PREFIX}${sha256.toLowerCase()}/file`;
}

export class DigestMismatchError extends Error {}

/** What doesn't match its digest is neither stored nor returned. Unless `strict`, a full store is no failure. */
export async function downloadVerifiedAsset(
  store: Cache,
  entry: ReleaseFileEntry,
  signal?: AbortSignal,
  strict = true,
): Promise<Response> {
  const path = entry.path.split('/').map(encodeURIComponent).join('/');
  const file = await fetchWithTimeout(`/${path}?__qs_sha=${entry.sha256}`, signal);
  if ((await sha256Of(file)) !== entry.sha256.toLowerCase())
    throw new DigestMismatchError(`SHA-256 mismatch: ${entry.path}`);
  signal?.throwIfAborted();
  const headers = { 'Content-Type': file.type || 'application/octet-stream', 'Cache-Control': 'no-store' };
  await store.put(fileKey(entry), new Response(file, { headers })).catch((error) => {
    if (strict) throw error;
  });
  return new Response(file, { headers });
}

export async function fetchReleaseManifest(signal?: AbortSignal): Promise<ReleaseManifest> {
  const file = await fetchWithTimeout(`/${MANIFEST_PATH}`, signal);
  return validateReleaseManifest(JSON.parse(await file.text()));
}

const SILENCE_MS = 12_000;

/** Gives up on silence, not on length: a large file comes through a slow link too. */
async function fetchWithTimeout(url: string, callerSignal?: AbortSignal): Promise<Blob> {
  const silence = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const listenAnew = () => {
    clearTimeout(timer);
    timer = setTimeout(() => silence.abort(new Error(`Timed out: ${url}`)), SILENCE_MS);
  };
  try {
    listenAnew();
    const response = await fetch(url, { cache: 'no-store', signal: withSignal(silence, callerSignal) });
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

function withSignal({ signal }: AbortController, other: AbortSignal | undefined): AbortSignal {
  return other ? AbortSignal.any([signal, other]) : signal;
}
