import { resultOf } from '#client/platform/indexed-store';

const DATABASE_NAME = 'vantor_asset_cache_v1';
const DATABASE_VERSION = 2;
const BUFFERS = 'buffers';
const SIZES = 'sizes';
const SMALLEST_STORED_BYTES = 64 * 1024;
const LARGEST_STORED_BYTES = 64 * 1024 * 1024;
const MOST_ENTRIES = 64;
const STORE_BUDGET_BYTES = 128 * 1024 * 1024;
const OPEN_TIMEOUT_MS = 8000;

interface BufferRecord {
  basePath: string;
  /** Includes the query, so that another version of the file is not found. */
  url: string;
  data: ArrayBuffer;
}

interface SizeRecord {
  basePath: string;
  size: number;
  /** Wall-clock milliseconds of the last write or read. */
  ts: number;
}

let databaseHandle: Promise<IDBDatabase | null> | null = null;

/** Null if the page has no usable store. Only the memory cache is used then. */
export function openAssetCacheDb(): Promise<IDBDatabase | null> {
  if (databaseHandle) return databaseHandle;
  const factory = globalThis.indexedDB as IDBFactory | undefined;
  if (typeof factory?.open !== 'function') return Promise.resolve(null);
  databaseHandle = openDatabase(factory);
  return databaseHandle;
}

/** The stored data of exactly this URL, or null. Never fails. */
export async function readAssetBytesFromDb(url: string): Promise<ArrayBuffer | null> {
  return inTransaction(async (buffers, sizes) => {
    const key = assetCacheKey(url);
    const record: BufferRecord | undefined = await resultOf(buffers.get(key));
    if (record?.url !== url || !(record.data instanceof ArrayBuffer)) return null;
    const size: SizeRecord = { basePath: key, size: record.data.byteLength, ts: Date.now() };
    sizes.put(size);
    return record.data;
  });
}

/** Stores a download, and removes the least recently used ones if there is no space. Never fails. */
export async function writeAssetBytesToDb(url: string, data: ArrayBuffer): Promise<void> {
  if (data.byteLength < SMALLEST_STORED_BYTES || data.byteLength > LARGEST_STORED_BYTES) return;
  await inTransaction(async (buffers, sizes) => {
    const basePath = assetCacheKey(url);
    const stored: SizeRecord[] = await resultOf(sizes.getAll());
    const others = stored.filter((entry) => entry.basePath !== basePath);
    others.sort((a, b) => a.ts - b.ts);
    let total = others.reduce((sum, entry) => sum + entry.size, data.byteLength);
    let count = others.length;
    for (const entry of others) {
      if (count < MOST_ENTRIES && total <= STORE_BUDGET_BYTES) break;
      buffers.delete(entry.basePath);
      sizes.delete(entry.basePath);
      total -= entry.size;
      count -= 1;
    }
    const record: BufferRecord = { basePath, url, data };
    const size: SizeRecord = { basePath, size: data.byteLength, ts: Date.now() };
    buffers.put(record);
    sizes.put(size);
    return null;
  });
}

export async function deleteAssetBytesFromDb(basePath: string): Promise<void> {
  await inTransaction(async (buffers, sizes) => {
    buffers.delete(basePath);
    sizes.delete(basePath);
    return null;
  });
}

/** Unlike the other functions, this one reports an aborted transaction. */
export async function clearAssetByteStore(): Promise<void> {
  const database = await openAssetCacheDb();
  if (!database) return;
  await new Promise<void>((resolve, reject) => {
    const transaction = database.transaction([BUFFERS, SIZES], 'readwrite');
    transaction.oncomplete = () => resolve();
    transaction.onabort = () => reject(transaction.error);
    transaction.objectStore(BUFFERS).clear();
    transaction.objectStore(SIZES).clear();
  });
}

/** The URL without its query, which identifies a file in all its versions. */
export function assetCacheKey(url: string): string {
  return url.split('?', 1)[0] ?? url;
}

function openDatabase(factory: IDBFactory): Promise<IDBDatabase | null> {
  return new Promise((resolve) => {
    // Some browsers never answer, and everything that is loaded waits for this.
    setTimeout(resolve, OPEN_TIMEOUT_MS, null);
    try {
      const request = factory.open(DATABASE_NAME, DATABASE_VERSION);
      request.onupgradeneeded = () => {
        const database = request.result;
        if (database.objectStoreNames.contains(BUFFERS)) database.deleteObjectStore(BUFFERS);
        database.createObjectStore(BUFFERS, { keyPath: 'basePath' });
        if (!database.objectStoreNames.contains(SIZES)) {
          database.createObjectStore(SIZES, { keyPath: 'basePath' });
        }
      };
      request.onsuccess = () => {
        const database = request.result;
        database.onversionchange = () => {
          database.close();
          databaseHandle = null;
        };
        // Phones close it while the game is in the background. The next use opens it again.
        database.onclose = () => {
          databaseHandle = null;
        };
        resolve(database);
      };
      request.onblocked = () => resolve(null);
      request.onerror = () => resolve(null);
    } catch {
      resolve(null);
    }
  });
}

/** Runs one read-write transaction over both stores. Returns null on any failure. */
async function inTransaction<T>(
  work: (buffers: IDBObjectStore, sizes: IDBObjectStore) => Promise<T | null>,
): Promise<T | null> {
  try {
    const database = await openAssetCacheDb();
    if (!database) return null;
    const transaction = database.transaction([BUFFERS, SIZES], 'readwrite');
    const completed = new Promise<boolean>((resolve) => {
      transaction.oncomplete = () => resolve(true);
      transaction.onabort = () => resolve(false);
    });
    const result = await work(transaction.objectStore(BUFFERS), transaction.objectStore(SIZES));
    return (await completed) ? result : null;
  } catch {
    return null;
  }
}
