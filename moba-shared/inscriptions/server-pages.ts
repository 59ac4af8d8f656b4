/*
 * Translates rune pages between the player's store and the account server. Incoming pages are
 * first rewritten field by field and then repaired against the active page, which serves as the
 * fallback. Outgoing pages carry no ids, so the active one is marked by its position. Shards are
 * renamed in both directions through the same table of purchases.
 */
import { RUNE_PAGE_PRESETS } from '#core/catalogs/rune-presets';
import type { InscriptionPage } from '#core/model/inscriptions';
import type { RunePage } from '#core/model/runes';
import type { ServerRunePage, ServerRunePageList } from '../account-api/inscriptions';
import {
  getActiveInscriptionPage,
  type InscriptionStore,
  MIN_PAGE_LIMIT,
  matrixOf,
  numberedPageName,
  type SavedRunePage,
} from './inscription-store';
import { PAID_SHARD_COUNTERPARTS } from './paid-shards';
import { normalizeRunePage, RUNE_TREE_ORDER } from './rune-page-repair';

/* Converts between a player's pages and the account server's format. */

const SHARD_OF_PURCHASE = new Map([...PAID_SHARD_COUNTERPARTS].map(([shard, purchase]) => [purchase, shard]));

const PRESET_OF_TREE = new Map([
  ['xuanshu', 'uni_mage_pen'],
  ['panshi', 'uni_tank_sustain'],
  ['lingxi', 'uni_support_cdr'],
  ['duopo', 'uni_assassin_crit'],
]);

/** If the server has no pages, only the limit is updated. */
export function applyServerRunePages(
  store: InscriptionStore,
  serverPages: readonly ServerRunePage[] | undefined,
  limit?: number,
): InscriptionStore {
  // A limit of 3 is raised to 6 and one of 20 stays, while a missing limit or one below 1 leaves
  // the store's own.
  const maxPages = limit !== undefined && limit >= 1 ? Math.max(limit, MIN_PAGE_LIMIT) : store.maxPages;
  if (!serverPages?.length) return { ...store, maxPages };
  const { runePage: fallback } = getActiveInscriptionPage(store);
  const pages = serverPages.map((page, index) => runePageFromServer(page, index, fallback));
  // Both lists have the same order, so the index finds the server's flag for a converted page. If
  // none is flagged, the first becomes active.
  const active = pages.find((_, index) => serverPages[index]!.isActive) ?? pages[0]!;
  return { ...store, pages, activePageId: active.id, maxPages };
}

export function runePageFromServer(page: ServerRunePage, index: number, fallback: RunePage): SavedRunePage {
  // The tree is corrected before the conversion, because missing inscriptions are chosen by it.
  const tree = RUNE_TREE_ORDER.includes(page.tree) ? page.tree : fallback.primaryTree;
  return {
    id: page.id || `srv_page_${index + 1}`,
    name: page.name || numberedPageName(index),
    runePage: normalizeRunePage(runePageAsWritten({ ...page, tree }), fallback),
    boundHeroIds: [...new Set(page.boundHeroIds)],
  };
}

/** Converts a page without validating or repairing it. */
export function runePageAsWritten(page: Omit<ServerRunePage, 'id'>): RunePage {
  // Lists that the server omits become empty here, and normalizeRunePage fills them later.
  return {
    primaryTree: page.tree,
    keystone: page.keystone,
    primaryMinors: page.minors ?? [],
    secondaryTree: page.secondaryTree ?? '',
    secondaryMinors: page.secondaryMinors ?? [],
    shards: page.shards.map((shard) => SHARD_OF_PURCHASE.get(shard) ?? shard),
    inscriptions: page.inscriptions ?? defaultInscriptionsForTree(page.tree),
  };
}

/**
 * Trees without an entry share one preset. If the catalog lacks the preset, the result is
 * undefined, and the repair takes the fallback's inscriptions.
 */
function defaultInscriptionsForTree(tree: string): InscriptionPage | undefined {
  const presetId = PRESET_OF_TREE.get(tree) ?? 'uni_phys_pen';
  return RUNE_PAGE_PRESETS.find(({ id }) => id === presetId)?.runePage.inscriptions;
}

export function inscriptionStoreToServerPages(store: InscriptionStore): ServerRunePageList {
  // Pages beyond the limit aren't sent, but at least one is, even with a limit of 0.
  const kept = store.pages.slice(0, Math.max(1, store.maxPages));
  const pages = kept.map(({ name, runePage, boundHeroIds }, index) => ({
    name: name.trim() || numberedPageName(index),
    tree: runePage.primaryTree,
    keystone: runePage.keystone,
    minors: [...runePage.primaryMinors],
    secondaryTree: runePage.secondaryTree,
    secondaryMinors: [...runePage.secondaryMinors],
    shards: runePage.shards.map((shard) => PAID_SHARD_COUNTERPARTS.get(shard) ?? shard),
    inscriptions: matrixOf(runePage),
    boundHeroIds: [...new Set(boundHeroIds)],
  }));
  // The index refers to the pages that were kept. If the active one was cut off, the search gives
  // -1, which is raised to 0.
  return {
    pages,
    activeIndex: Math.max(
      0,
      kept.findIndex(({ id }) => id === store.activePageId),
    ),
  };
}
