/*
 * Opens the replay database, brings older ones up to date and runs work in transactions. inVault
 * opens a connection for each call, hands the stores to the work and returns its result only after
 * the transaction has completed. putReplay and removeReplay issue their requests without waiting,
 * and rely on that transaction to report failures. An upgrade creates the stores that do not exist
 * yet and copies legacy records into them.
 */
import {
  measureReplay,
  type ReplayVaultBytes,
  type ReplayVaultEntry,
  toReplayVaultMeta,
} from '#app/replays/vault/vault-records';
import { resultOf } from '#client/platform/indexed-store';

const DATABASE_NAME = 'vantor_rift_replay_vault';
const DATABASE_VERSION = 2;
const META = 'meta';
const BYTES = 'bytes';
const LEGACY = 'replays';
/** An upgrade of the database can be blocked forever by another tab. */
const OPEN_TIMEOUT_MS = 8000;

/** Descriptions and files are stored separately, so that lists do not load whole replays. */
export interface VaultStores {
  meta: IDBObjectStore;
  bytes: IDBObjectStore;
  /** Contains whole replays in single records. Only exists in databases created by earlier versions. */
  legacy: IDBObjectStore | undefined;
}

/** Runs `work` in one transaction. Rejects if the storage is unavailable or full. */
export async function inVault<T>(
  mode: IDBTransactionMode,
  work: (stores: VaultStores) => Promise<T> | T,
): Promise<T> {
  const database = await openReplayVaultDb();
  try {
    // Takes the names from the database itself, since asking for a legacy store that does not
    // exist would throw.
    const transaction = database.transaction([...database.objectStoreNames], mode);
    // Waiting for the work alone is not enough: a transaction can still abort after its requests
    // have succeeded, for example when space runs out.
    const completed = new Promise((resolve, reject) => {
      transaction.oncomplete = resolve;
      transaction.onabort = () => reject(transaction.error);
    });
    // The async wrapper turns a synchronous throw into a rejection. Work should await only
    // requests of this transaction, which commits by itself once none are pending.
    const working = (async () => work(storesOf(transaction)))();
    // Failed work must not leave half its changes behind, so the transaction is aborted unless it
    // already has an error. Aborting a finished transaction throws, which the second catch
    // absorbs.
    working.catch(() => transaction.error ?? transaction.abort()).catch(() => {});
    const [result] = await Promise.all([working, completed]);
    return result;
  } finally {
    database.close();
  }
}

export function putReplay({ meta, bytes }: VaultStores, entry: ReplayVaultEntry): void {
  const { id, replayBytes, byteDigest } = entry;
  meta.put(toReplayVaultMeta(entry));
  bytes.put({ id, replayBytes, byteDigest } satisfies ReplayVaultBytes);
}

export function removeReplay({ meta, bytes, legacy }: VaultStores, id: string): void {
  // Legacy copies have to go too, or loading by id would still find the replay there.
  for (const store of [meta, bytes, legacy]) store?.delete(id);
}

function openReplayVaultDb(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open(DATABASE_NAME, DATABASE_VERSION);
    request.onupgradeneeded = () => upgrade(request.result, request.transaction!);
    const opening = resultOf(request);
    const timeout = setTimeout(() => {
      reject(new Error('The replay vault did not open in time.'));
      // Nobody receives a connection that opens after the timeout. Left open, it could block a
      // later upgrade or deletion of the database.
      opening.then((tooLate) => tooLate.close(), reject);
    }, OPEN_TIMEOUT_MS);
    opening.then(resolve, reject).finally(() => clearTimeout(timeout));
  });
}

function upgrade(database: IDBDatabase, transaction: IDBTransaction): void {
  if (!database.objectStoreNames.contains(META)) {
    database.createObjectStore(META, { keyPath: 'id' }).createIndex('createdAt', 'createdAt');
  }
  if (!database.objectStoreNames.contains(BYTES)) database.createObjectStore(BYTES, { keyPath: 'id' });
  // Must follow the creation above, because objectStore throws for a store that does not exist.
  const stores = storesOf(transaction);
  const walk = stores.legacy?.openCursor();
  walk?.addEventListener('success', () => {
    const record = walk.result?.value;
    // Records without an id or bytes are not copied. The originals stay in the legacy store.
    if (record?.id && record.replayBytes) putReplay(stores, measureReplay(record));
    // Triggers the next success event. After the last record the result is null and the walk ends.
    walk.result?.continue();
  });
}

function storesOf(transaction: IDBTransaction): VaultStores {
  return {
    meta: transaction.objectStore(META),
    bytes: transaction.objectStore(BYTES),
    legacy: transaction.objectStoreNames.contains(LEGACY) ? transaction.objectStore(LEGACY) : undefined,
  };
}
