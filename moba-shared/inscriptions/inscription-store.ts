/*
 * Keeps a player's rune pages and answers which one a hero uses: the first page he is bound to,
 * otherwise the active one. Bindings are stored in the pages themselves, so binding or unbinding a
 * hero produces a new page list inside a new store, which the caller has to keep. The inscription
 * levels in a page depend on the inventory beside it, so the pages must be fitted again once the
 * inventory has changed.
 */
import { DEFAULT_INSCRIPTION_PAGE, sanitizeInscriptionPage } from '#core/catalogs/inscription-page';
import { RUNE_PAGE_PRESETS } from '#core/catalogs/rune-presets';
import {
  applyInscriptionInventoryToPage,
  createDefaultInscriptionInventory,
  INSCRIPTION_START_DUST,
} from '#core/content/inscriptions/inscription-inventory';
import type { InscriptionInventory, InscriptionPage } from '#core/model/inscriptions';
import type { RunePage, RunePagePreset } from '#core/model/runes';
import { replaceLockedShards } from './paid-shards';

// A player's pages, copies and dust. Functions never change their arguments, and unchanged pages keep their
// identity.

export const MIN_PAGE_LIMIT = 6;
export const PAGE_NAME_LENGTH = 16;

export interface SavedRunePage {
  id: string;
  name: string;
  runePage: RunePage;
  /**
   * Heroes who use this page even while another one is active.
   */
  boundHeroIds: readonly string[];
}

export interface RunePageList {
  /** Always contains at least one page. */
  pages: readonly SavedRunePage[];
  activePageId: string;
}

export interface InscriptionStore extends RunePageList {
  inventory: InscriptionInventory;
  dust: number;
  maxPages: number;
}

/**
 * The empty list stands for no purchases, so a preset's paid shards are replaced from the start.
 */
export function createDefaultInscriptionStore(): InscriptionStore {
  const inventory = createDefaultInscriptionInventory();
  const pages = RUNE_PAGE_PRESETS.map((preset, index) => ({
    id: readyMadePageId(index),
    name: presetPageName(preset),
    runePage: replaceLockedShards(fitRunePage(preset.runePage, inventory), []).runePage,
    boundHeroIds: [],
  }));
  return { pages, activePageId: pages[0]!.id, inventory, dust: INSCRIPTION_START_DUST, maxPages: 20 };
}

/**
 * Numbers start at 1, so index 0 gives "page_default_1". A failed search with index -1 gives
 * "page_default_0", an id that no default page gets.
 */
export function readyMadePageId(index: number): string {
  return `page_default_${index + 1}`;
}

/**
 * An id that matches no page leads to the first one, which is why the list must not be empty.
 */
export function getActiveInscriptionPage({ pages, activePageId }: RunePageList): SavedRunePage {
  return pages.find(({ id }) => id === activePageId) ?? pages[0]!;
}

export function getInscriptionPageForHero(store: RunePageList, heroId: string): SavedRunePage {
  return store.pages.find((page) => page.boundHeroIds.includes(heroId)) ?? getActiveInscriptionPage(store);
}

/** A hero is bound to one page at most. */
export function bindPageToHero(store: InscriptionStore, pageId: string, heroId: string): InscriptionStore {
  // The hero is first removed everywhere, the target included, so he is never listed twice:
  // binding "a" to a page with "a" and "b" gives "b", "a".
  const pages = store.pages
    .map((page) => withoutHero(page, heroId))
    .map((page) => (page.id === pageId ? { ...page, boundHeroIds: [...page.boundHeroIds, heroId] } : page));
  return { ...store, pages };
}

/**
 * Only the named page lets the hero go. If he is bound to another, that binding stays.
 */
export function unbindPageFromHero(
  store: InscriptionStore,
  pageId: string,
  heroId: string,
): InscriptionStore {
  return {
    ...store,
    pages: store.pages.map((page) => (page.id === pageId ? withoutHero(page, heroId) : page)),
  };
}

function withoutHero(page: SavedRunePage, heroId: string): SavedRunePage {
  // Returning the same object keeps the page's identity when there is nothing to remove.
  if (!page.boundHeroIds.includes(heroId)) return page;
  return { ...page, boundHeroIds: page.boundHeroIds.filter((id) => id !== heroId) };
}

export function matrixOf(runePage: RunePage): InscriptionPage {
  return sanitizeInscriptionPage(runePage.inscriptions ?? DEFAULT_INSCRIPTION_PAGE);
}

/** The page limited to the levels of the player's own copies. */
export function fitRunePage(runePage: RunePage, inventory: InscriptionInventory): RunePage {
  return { ...runePage, inscriptions: applyInscriptionInventoryToPage(matrixOf(runePage), inventory) };
}

export function fitAllPages(store: InscriptionStore): InscriptionStore {
  const pages = store.pages.map((page) => ({
    ...page,
    runePage: fitRunePage(page.runePage, store.inventory),
  }));
  return { ...store, pages };
}

export function presetPageName({ nameZh }: RunePagePreset): string {
  return nameZh.split(' · ')[0]!;
}

export function numberedPageName(index: number): string {
  return `铭文页 ${index + 1}`;
}

/**
 * Spreading splits the name by code points, so a character made of two UTF-16 units counts once
 * and isn't cut in half.
 */
export function cutPageName(name: string): string {
  return [...name].slice(0, PAGE_NAME_LENGTH).join('');
}
