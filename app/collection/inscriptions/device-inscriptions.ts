import { readStored, wholeOr, writeStored } from '#app/settings/stored-record';
import { sanitizeInscriptionInventory } from '#core/content/inscriptions/inscription-inventory';
import type { RunePage } from '#core/model/runes';
import { bindUnlessChosen } from '#shared/inscriptions/advised-heroes';
import {
  createDefaultInscriptionStore,
  cutPageName,
  getActiveInscriptionPage,
  type InscriptionStore,
  MIN_PAGE_LIMIT,
  numberedPageName,
  type RunePageList,
  type SavedRunePage,
} from '#shared/inscriptions/inscription-store';
import { normalizeRunePage } from '#shared/inscriptions/rune-page-repair';
import { fieldsOf, listOf } from '#shared/text/outside-values';

export const STORE_KEY = 'vantor_rift_v4_inscriptions_v1';
/** The active page by itself, which counts where no others are stored. */
const SINGLE_PAGE_KEY = 'vantor_rift_v4_rune_page';
/** What the account that played here last had, for when its server can't be asked. */
const ACCOUNT_COPY_KEY = 'vantor_rift_account_inscriptions_v1';
/** Changes that an account has not saved yet, because phones may close the page at any time. */
const UNSAVED_KEY = 'vantor_rift_unsaved_inscriptions_v1';

export function saveInscriptionStore(store: InscriptionStore): void {
  writeStored(STORE_KEY, store);
  writeStored(SINGLE_PAGE_KEY, getActiveInscriptionPage(store).runePage);
}

export function saveAccountCopy(accountId: string, store: InscriptionStore): void {
  writeStored(ACCOUNT_COPY_KEY, { accountId, store });
}

/**
 * The copy of this account, or without an account what was made on the device. Whoever has made nothing yet gets
 * the copy of the last account.
 */
export function loadInscriptionStore(accountId?: string): InscriptionStore {
  const copy = fieldsOf(readStored(ACCOUNT_COPY_KEY));
  if (accountId) return repairStore(copy.accountId === accountId && copy.store);
  const record = readStored(STORE_KEY);
  if (record !== undefined) return repairStore(record);
  const single = readStored(SINGLE_PAGE_KEY);
  return single ? storeWithPage(single) : repairStore(copy.store);
}

export interface EditedPages {
  store: InscriptionStore;
  /** The last saved pages while there are unsaved changes, otherwise null. */
  lastSaved: RunePageList | null;
}

export function keepUnsavedPages(accountId: string, { store, lastSaved }: EditedPages): void {
  writeStored(UNSAVED_KEY, lastSaved && { accountId, store, lastSaved });
}

export function loadEditedPages(accountId?: string): EditedPages {
  const unsaved = fieldsOf(readStored(UNSAVED_KEY));
  if (!accountId || unsaved.accountId !== accountId)
    return { store: loadInscriptionStore(accountId), lastSaved: null };
  return { store: repairStore(unsaved.store), lastSaved: repairStore(unsaved.lastSaved) };
}

/** Repairs each field by itself, so that one damaged page does not affect the others. */
function repairStore(record: unknown): InscriptionStore {
  const fresh = createDefaultInscriptionStore();
  const stored = fieldsOf(record);
  const { runePage: fallback } = fresh.pages[0]!;
  const read = listOf(stored.pages).map((page, index) => readPage(page, index, fallback));
  const pages = read.length > 0 ? read : fresh.pages;
  const maxPages = wholeOr(stored.maxPages, 0);
  const { id: activePageId } = pages.find(({ id }) => id === stored.activePageId) ?? pages[0]!;
  return {
    ...bindUnlessChosen({ pages, activePageId }),
    inventory: sanitizeInscriptionInventory(stored.inventory),
    dust: typeof stored.dust === 'number' ? wholeOr(Math.floor(stored.dust), fresh.dust) : fresh.dust,
    maxPages: maxPages >= MIN_PAGE_LIMIT ? maxPages : fresh.maxPages,
  };
}

function storeWithPage(single: unknown): InscriptionStore {
  const fresh = createDefaultInscriptionStore();
  const first = fresh.pages[0]!;
  const runePage = normalizeRunePage(single, first.runePage);
  return { ...fresh, pages: [{ ...first, runePage }, ...fresh.pages.slice(1)] };
}

function readPage(stored: unknown, index: number, fallback: RunePage): SavedRunePage {
  const { id, name, runePage, boundHeroIds } = fieldsOf(stored);
  return {
    id: isWritten(id) ? id : `page_${index + 1}`,
    name: isWritten(name) ? cutPageName(name.trim()) : numberedPageName(index),
    runePage: normalizeRunePage(runePage, fallback),
    boundHeroIds: [...new Set(listOf(boundHeroIds).filter(isWritten))],
  };
}

function isWritten(value: unknown): value is string {
  return typeof value === 'string' && value.trim() !== '';
}
