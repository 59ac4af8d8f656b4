import { create } from 'zustand';
import { apiClient } from '#app/account/api-client';
import { orNothing } from '#app/account/api-error';
import { takeTurns } from '#client/platform/patience';
import type { RunePage } from '#core/model/runes';
import type { RunePagesReply } from '#shared/account-api/inscriptions';
import {
  fitAllPages,
  getInscriptionPageForHero,
  type InscriptionStore,
  type RunePageList,
  type SavedRunePage,
} from '#shared/inscriptions/inscription-store';
import { applyServerRunePages, inscriptionStoreToServerPages } from '#shared/inscriptions/server-pages';
import { say } from '#ui/language/i18n';
import {
  type EditedPages,
  keepUnsavedPages,
  loadEditedPages,
  STORE_KEY,
  saveAccountCopy,
  saveInscriptionStore,
} from './device-inscriptions';
import { joinPages } from './joined-pages';

/** The inscriptions of the signed-in account, otherwise those of the device. Changes to one never reach the other. */
interface InscriptionsState extends EditedPages {
  /**
   * False until the account's pages have been loaded. Until then, the device's copy of them counts in battle, but
   * saving it could overwrite newer pages.
   */
  isRead: boolean;
}

type PageChange = (store: InscriptionStore) => InscriptionStore;

export const useInscriptions = create<InscriptionsState>(startingState);

/** Called after signing in or out. */
export function resetInscriptions(): void {
  useInscriptions.setState(startingState());
}

/**
 * Takes over the device's pages when another tab has stored them. Each tab stores them as a whole, so the next change
 * here would undo the other one's.
 */
export function adoptFromOtherTab({ key }: Pick<StorageEvent, 'key'>): void {
  if (key === STORE_KEY && !apiClient.accountId && !useInscriptions.getState().lastSaved) resetInscriptions();
}

function startingState(): InscriptionsState {
  const { accountId, loggedIn } = apiClient;
  return { ...loadEditedPages(accountId), isRead: !loggedIn };
}

/** The pages as they count in battle: as last saved, with the levels of the player's best copies. */
export function pagesForBattle(): InscriptionStore {
  const { store, lastSaved } = useInscriptions.getState();
  const { pages, activePageId } = lastSaved ?? store;
  return fitAllPages({ ...store, pages, activePageId });
}

export function runePageFor(heroId: string): RunePage {
  return getInscriptionPageForHero(pagesForBattle(), heroId).runePage;
}

/** Applies a change. For an account, it is only kept after it has been saved. */
export function commitStore(store: InscriptionStore): void {
  const before = useInscriptions.getState();
  adopt(store, before.lastSaved ?? before.store);
}

/** Applies new levels and dust. They are kept already, so they alone leave nothing to save. */
export function takeCopies({ inventory, dust }: Pick<InscriptionStore, 'inventory' | 'dust'>): void {
  const { store, lastSaved } = useInscriptions.getState();
  adopt(fitAllPages({ ...store, inventory, dust }), lastSaved);
}

/**
 * Restores the saved pages. Inscriptions and dust that were bought or sold in the meantime stay as they are.
 */
export function discardChanges(): void {
  if (useInscriptions.getState().lastSaved) adopt(pagesForBattle(), null);
}

/** After this time, a save is taken to get no answer. */
export const LONGEST_SAVE_MS = 15_000;
const inTurn = takeTurns(LONGEST_SAVE_MS);
/** The pages of a save that got no answer, and that the server may have under new ids. */
let unanswered: readonly SavedRunePage[] = [];

/**
 * Saves the pages with a change that needs the page `pageId`. For an account, it rejects if the server refuses them,
 * and waits for the previous save, since each sends the whole list. If the change `isAlone`, others stay unsaved:
 * only whoever sees them in the workshop knows whether they are finished.
 */
export async function savePages(pageId: string, change: PageChange, isAlone = false): Promise<void> {
  const { accountId, loggedIn } = apiClient;
  if (loggedIn) return inTurn(() => saveToAccount(accountId, { pageId, change, isAlone }));
  const { store, lastSaved } = useInscriptions.getState();
  adopt(change(store), isAlone && lastSaved ? change(pagesForBattle()) : null);
}

async function saveToAccount(
  accountId: string | undefined,
  { pageId, change, isAlone }: { pageId: string; change: PageChange; isAlone: boolean },
): Promise<void> {
  if (apiClient.accountId !== accountId) return;
  if (!useInscriptions.getState().isRead)
    throw new Error(say('尚未读取云端铭文页', 'Your pages have not been read yet'));
  // The player may have changed pages on another device since they were read here.
  const latest = await apiClient.runePages();
  if (apiClient.accountId !== accountId) return;
  takeLatestPages(latest);
  const before = isAlone ? pagesForBattle() : useInscriptions.getState().store;
  const { maxPages } = before;
  if (!before.pages.some(({ id }) => id === pageId))
    throw new Error(say('该铭文页已在其他设备上删除', 'This page was deleted on another device'));
  if (before.pages.length > maxPages) throw new Error(pageLimitText(maxPages));
  const wished = change(before);
  const { pages, activeIndex } = inscriptionStoreToServerPages(wished);
  unanswered = wished.pages;
  const reply = await apiClient.saveRunePages(pages, activeIndex);
  unanswered = [];
  if (apiClient.accountId !== accountId) return;
  const { store: now, lastSaved } = useInscriptions.getState();
  const saved = applyServerRunePages(now, reply.pages, reply.limit);
  // Changes made during the request are still unsaved. Pages loaded by a refresh in the meantime do not count
  // as changes.
  if (lastSaved && now.pages !== before.pages) adopt(isAlone ? change(now) : now, saved);
  else adopt(saved, null);
}

export function pageLimitText(maxPages: number): string {
  return say(`已达铭文页上限（${maxPages} 页），可删除或覆盖现有方案`, `Page limit (${maxPages}) reached`);
}

/** Unsaved changes stay, and are still unsaved. */
function takeLatestPages({ pages, limit }: RunePagesReply): void {
  const { store, lastSaved } = useInscriptions.getState();
  const latest = applyServerRunePages(store, pages, limit);
  // If the save that got no answer has arrived, what was undone here since is a change, too.
  const hasArrived = textOf(latest) === textOf({ ...latest, pages: unanswered });
  if (lastSaved) adopt(joinPages(hasArrived ? latest : lastSaved, store, latest), latest);
  else adopt(latest, null);
}

function textOf(store: InscriptionStore): string {
  return JSON.stringify(inscriptionStoreToServerPages(fitAllPages(store)).pages);
}

/**
 * Loads pages and inscriptions of the account, but does not replace what the player has changed in the
 * meantime. Never fails.
 */
export async function refreshInscriptions(): Promise<void> {
  if (!apiClient.loggedIn) return;
  const { accountId } = apiClient;
  const before = useInscriptions.getState().store;
  const [list, owned] = await Promise.all([
    orNothing(apiClient.runePages()),
    orNothing(apiClient.inscriptionsState()),
  ]);
  if (apiClient.accountId !== accountId) return;
  const edited = useInscriptions.getState();
  // What was changed before these pages arrived, or even before the last page was closed, is changed in them.
  if (list && edited.lastSaved && !edited.isRead) {
    takeLatestPages(list);
    useInscriptions.setState({ isRead: true });
  }
  const { store: now, lastSaved, isRead } = useInscriptions.getState();
  const takesPages = !lastSaved && now.pages === before.pages;
  const store = {
    ...applyServerRunePages(now, takesPages ? list?.pages : undefined, list?.limit),
    ...(now.inventory === before.inventory && owned),
  };
  adopt(store, lastSaved, isRead || (takesPages && list !== undefined));
}

function adopt(
  store: InscriptionStore,
  lastSaved: RunePageList | null,
  isRead = useInscriptions.getState().isRead,
): void {
  const { accountId } = apiClient;
  if (!accountId) saveInscriptionStore(store);
  else {
    if (isRead && !lastSaved) saveAccountCopy(accountId, store);
    // Another tab may have unsaved changes, too.
    if (lastSaved || useInscriptions.getState().lastSaved) keepUnsavedPages(accountId, { store, lastSaved });
  }
  useInscriptions.setState({ store, lastSaved, isRead });
}
