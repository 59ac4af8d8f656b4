import {
  assetCacheKey,
  clearAssetByteStore,
  deleteAssetBytesFromDb,
  readAssetBytesFromDb,
  writeAssetBytesToDb,
} from '#client/platform/asset-byte-store';

/** Provides assets from another source than the network. Returns null for unknown ones. */
export type AssetFetchOverride = (
  url: string,
  bypassCache: boolean,
) => Promise<ArrayBuffer> | null | undefined;

const MEMORY_BUDGET_BYTES = 160 * 1024 * 1024;
const LARGEST_MEMORY_ENTRY_BYTES = MEMORY_BUDGET_BYTES / 2;

/** Least recently used first. Callers only get copies of the buffers. */
const memoryEntries = new Map<string, ArrayBuffer>();
let memoryTotal = 0;
const inFlight = new Map<string, Promise<ArrayBuffer>>();
let fetchOverride: AssetFetchOverride | null = null;

/**
 * Loads an asset from the memory cache, the persistent store or the network. Concurrent requests share one
 * load, and every caller owns the buffer that it gets.
 */
export async function fetchAssetBytes(url: string, bypassCache: boolean): Promise<ArrayBuffer> {
  const cacheable = isCacheableAssetUrl(url);
  if (cacheable && !bypassCache) {
    const cached = readMemory(url);
    if (cached) return cached;
    const pending = inFlight.get(url);
    if (pending) return (await pending).slice(0);
  }
  // If the entry was removed or replaced during the load, the callers still get the data, but it is not
  // stored in either cache.
  const isCurrent = () => inFlight.get(url) === load;
  const load = loadBytes({ url, bypassCache, cacheable, isCurrent });
  if (cacheable) inFlight.set(url, load);
  try {
    const bytes = await load;
    if (!cacheable) return bytes;
    if (isCurrent()) writeMemory(url, bytes);
    return bytes.slice(0);
  } finally {
    if (isCurrent()) inFlight.delete(url);
  }
}

/**
 * Files in an assets folder with a known extension, except for the catalog, which changes with every release.
 */
export function isCacheableAssetUrl(url: string): boolean {
  if (!/\/assets\//i.test(url) || /manifest\.json(\?|$)/i.test(url)) return false;
  return /\.(glb|gltf|webp|png|jpe?g|json)(\?.*)?$/i.test(url);
}

/** Sets or removes the override. Data cached from the previous source is dropped. */
export function setAssetFetchOverride(override: AssetFetchOverride | null): void {
  fetchOverride = override;
  clearMemory();
}

/** The override's data for a URL, or null to load it from the network. */
export function requestAssetOverride(url: string, bypassCache: boolean): Promise<ArrayBuffer> | null {
  return fetchOverride?.(url, bypassCache) ?? null;
}

export async function clearAssetByteCache(): Promise<void> {
  setAssetFetchOverride(null);
  await clearAssetByteStore();
}

export function hasAssetBytesInMemory(url: string): boolean {
  return memoryEntries.has(url);
}

/** Removes a file from the caches, whatever query its URL had. */
export function evictAssetBytes(url: string): void {
  const key = assetCacheKey(url);
  for (const [stored, bytes] of memoryEntries) {
    if (assetCacheKey(stored) !== key) continue;
    memoryEntries.delete(stored);
    memoryTotal -= bytes.byteLength;
  }
  for (const pending of inFlight.keys()) {
    if (assetCacheKey(pending) === key) inFlight.delete(pending);
  }
  void deleteAssetBytesFromDb(key);
}

interface LoadRequest {
  url: string;
  bypassCache: boolean;
  cacheable: boolean;
  isCurrent(): boolean;
}

async function loadBytes(request: LoadRequest): Promise<ArrayBuffer> {
  const { url, bypassCache, cacheable } = request;
  const override = requestAssetOverride(url, bypassCache);
  if (override) return override;
  if (cacheable && !bypassCache) {
    const stored = await readAssetBytesFromDb(url);
    if (stored && !isHtmlInsteadOfModel(url, stored)) return stored;
  }
  const response = await fetch(url, { cache: bypassCache ? 'no-store' : 'no-cache' });
  if (!response.ok) throw new Error(`HTTP ${response.status} while fetching ${url}`);
  const bytes = await response.arrayBuffer();
  if (isHtmlInsteadOfModel(url, bytes)) {
    throw new Error(`Unexpected HTML response while fetching binary asset ${url}`);
  }
  if (cacheable && request.isCurrent()) void writeAssetBytesToDb(url, bytes);
  return bytes;
}

/**
 * Many web servers send their start page instead of a missing file. No model file begins like an HTML page.
 */
function isHtmlInsteadOfModel(url: string, bytes: ArrayBuffer): boolean {
  if (!/\.glb(\?|$)/i.test(url) || bytes.byteLength < 5) return false;
  const head = new Uint8Array(bytes, 0, Math.min(32, bytes.byteLength));
  const first = head.find((byte) => byte !== 32 && byte !== 9 && byte !== 10 && byte !== 13);
  return first === 0x3c;
}

function readMemory(url: string): ArrayBuffer | null {
  const bytes = memoryEntries.get(url);
  if (!bytes) return null;
  memoryEntries.delete(url);
  memoryEntries.set(url, bytes);
  return bytes.slice(0);
}

function writeMemory(url: string, bytes: ArrayBuffer): void {
  const size = bytes.byteLength;
  if (size === 0 || size > LARGEST_MEMORY_ENTRY_BYTES) return;
  dropMemory(url);
  for (const oldest of memoryEntries.keys()) {
    if (memoryTotal + size <= MEMORY_BUDGET_BYTES) break;
    dropMemory(oldest);
  }
  memoryEntries.set(url, bytes);
  memoryTotal += size;
}

function dropMemory(url: string): void {
  memoryTotal -= memoryEntries.get(url)?.byteLength ?? 0;
  memoryEntries.delete(url);
}

function clearMemory(): void {
  memoryEntries.clear();
  memoryTotal = 0;
  inFlight.clear();
}
