/*
 * Swaps shards that the player hasn't bought for "adaptive", in one page or in a whole store, and
 * tells what it has changed.
 */
import type { RunePage } from '#core/model/runes';
import type { InscriptionStore } from './inscription-store';

/**
 * The purchase that unlocks each shard. The account server uses the purchase's id for the shard as well.
 */
export const PAID_SHARD_COUNTERPARTS: ReadonlyMap<string, string> = new Map([['as', 'attack_speed']]);

type Unlocked = readonly string[] | undefined;

/**
 * A shard without an entry in the map is free. If the purchases are undefined, paid shards count
 * as locked.
 */
export function isShardUnlocked(shard: string, unlocked: Unlocked): boolean {
  const purchase = PAID_SHARD_COUNTERPARTS.get(shard);
  return purchase === undefined || Boolean(unlocked?.includes(purchase));
}

export function replaceLockedShards(runePage: RunePage, unlocked: Unlocked) {
  const replacedShards = runePage.shards.filter((shard) => !isShardUnlocked(shard, unlocked));
  // The same page object must come back here, because the store's version detects changes by
  // identity.
  if (replacedShards.length === 0) return { runePage, replacedShards };
  // Replacing in place keeps the number and order of the slots: "as", "x" becomes "adaptive", "x".
  const shards = runePage.shards.map((shard) => (replacedShards.includes(shard) ? 'adaptive' : shard));
  return { runePage: { ...runePage, shards } as RunePage, replacedShards };
}

export function replaceLockedShardsInStore(store: InscriptionStore, unlocked: Unlocked) {
  const pages = store.pages.map((page) => {
    const { runePage } = replaceLockedShards(page.runePage, unlocked);
    return runePage === page.runePage ? page : { ...page, runePage };
  });
  const changed = pages.some((page, index) => page !== store.pages[index]);
  return { store: changed ? { ...store, pages } : store, changed };
}
