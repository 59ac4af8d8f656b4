import { inVault, putReplay, removeReplay, type VaultStores } from '#app/replays/vault/vault-database';
import {
  asBytes,
  digestReplayBytes,
  measureReplay,
  type ReplayVaultBytes,
  type ReplayVaultEntry,
  type ReplayVaultMeta,
  readReplayHeaderFields,
  toReplayVaultMeta,
  type UnsavedReplay,
} from '#app/replays/vault/vault-records';
import { resultOf } from '#client/platform/indexed-store';

/*
 * The replays stored on this device. No function rejects: replays that cannot be stored are kept in memory
 * until the page is closed.
 */

/** Does not include pinned replays. */
export const REPLAY_VAULT_KEEP_COUNT = 20;
const MEMORY_KEEP_COUNT = 5;

const memory = new Map<string, ReplayVaultEntry>();

export async function saveReplayToVault(replay: UnsavedReplay): Promise<ReplayVaultMeta> {
  const entry = measureReplay({ formatVersion: 1, ...replay, ...readReplayHeaderFields(replay.replayBytes) });
  if (await store(entry)) memory.delete(entry.id);
  else {
    memory.set(entry.id, entry);
    for (const { id } of unpinnedOf([...memory.values()]).slice(MEMORY_KEEP_COUNT)) memory.delete(id);
  }
  return toReplayVaultMeta(entry);
}

/** Whether the replay could not be stored and will be lost when the page is closed. */
export function isKeptOnlyInMemory(id: string): boolean {
  return memory.has(id);
}

/** Pinned replays come first, then the newest ones. */
export async function listVaultReplays({ offset = 0, limit = -1 } = {}): Promise<ReplayVaultMeta[]> {
  const stored = await inVault('readonly', allMeta).catch(() => []);
  const byId = new Map([...stored, ...memory.values()].map((replay) => [replay.id, replay]));
  const sorted = [...byId.values()].sort((a, b) => Number(b.pinned) - Number(a.pinned) || newestFirst(a, b));
  const from = Math.max(0, offset);
  return sorted.slice(from, limit < 0 ? undefined : from + limit).map(toReplayVaultMeta);
}

export async function findVaultReplay(bytes: Uint8Array): Promise<ReplayVaultMeta | undefined> {
  const digest = digestReplayBytes(bytes);
  const replays = await listVaultReplays();
  return replays.find(({ byteDigest, sizeBytes }) => byteDigest === digest && sizeBytes === bytes.length);
}

export async function loadVaultReplay(id: string): Promise<ReplayVaultEntry | undefined> {
  const read = async ({ meta, bytes, legacy }: VaultStores) => {
    const described: ReplayVaultMeta | undefined = await resultOf(meta.get(id));
    const file: ReplayVaultBytes | undefined = await resultOf(bytes.get(id));
    if (described && file?.replayBytes) return { ...described, replayBytes: asBytes(file.replayBytes) };
    const old: UnsavedReplay | undefined = legacy && (await resultOf(legacy.get(id)));
    return old?.replayBytes && measureReplay(old);
  };
  return memory.get(id) ?? inVault('readonly', read).catch(() => undefined);
}

/** Returns whether the replay is now pinned. */
export async function toggleVaultReplayPin(id: string): Promise<boolean> {
  const remembered = memory.get(id);
  if (remembered) {
    remembered.pinned = !remembered.pinned;
    return remembered.pinned;
  }
  return inVault('readwrite', async ({ meta }) => {
    const replay: ReplayVaultMeta | undefined = await resultOf(meta.get(id));
    if (replay) meta.put({ ...replay, pinned: !replay.pinned });
    return replay !== undefined && !replay.pinned;
  }).catch(() => false);
}

export async function deleteVaultReplay(id: string): Promise<void> {
  memory.delete(id);
  await inVault('readwrite', (stores) => removeReplay(stores, id)).catch(() => {});
}

/**
 * If there is not enough space, more and more of the oldest replays are deleted. Deleting and saving share a
 * transaction, so that a failed attempt deletes nothing.
 */
async function store(entry: ReplayVaultEntry): Promise<boolean> {
  for (let keepCount = REPLAY_VAULT_KEEP_COUNT - Number(!entry.pinned); keepCount >= 0; ) {
    let kept = 0;
    try {
      await inVault('readwrite', async (stores) => {
        kept = await pruneReplayVault(stores, keepCount, entry.id);
        putReplay(stores, entry);
      });
      return true;
    } catch (error) {
      if (!(error instanceof DOMException && error.name === 'QuotaExceededError')) break;
      keepCount = kept - 1;
    }
  }
  return false;
}

/** Returns the number of unpinned replays that remain, without the one being saved. */
async function pruneReplayVault(stores: VaultStores, keepCount: number, savedId: string): Promise<number> {
  const others = unpinnedOf(await allMeta(stores)).filter(({ id }) => id !== savedId);
  for (const { id } of others.slice(keepCount)) removeReplay(stores, id);
  return Math.min(keepCount, others.length);
}

function allMeta({ meta }: VaultStores): Promise<ReplayVaultMeta[]> {
  return resultOf(meta.getAll());
}

function unpinnedOf(replays: ReplayVaultMeta[]): ReplayVaultMeta[] {
  return replays.filter(({ pinned }) => !pinned).sort(newestFirst);
}

function newestFirst(a: ReplayVaultMeta, b: ReplayVaultMeta): number {
  return b.createdAt - a.createdAt;
}
