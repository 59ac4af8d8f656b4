import { create } from 'zustand';
import { apiClient } from '#app/account/api-client';
import { orNothing } from '#app/account/api-error';
import type { RunePage } from '#core/model/runes';
import {
  createDefaultInscriptionStore,
  fitAllPages,
  getInscriptionPageForHero,
  type InscriptionStore,
  type RunePageList,
} from '#shared/inscriptions/inscription-store';
import { applyServerRunePages, inscriptionStoreToServerPages } from '#shared/inscriptions/server-pages';
import { say } from '#ui/language/i18n';
import { loadInscriptionStore, saveInscriptionStore } from './device-inscriptions';

interface InscriptionsState {
  /** The account's while somebody is signed in, else the device's. The two never meet. */
  store: InscriptionStore;
  /** While there are unsaved changes: the pages as they were before. */
  lastSaved: RunePageList | null;
  /** False until an account's pages have been read: saving the stand-ins would wipe them. */
  isRead: boolean;
}

export const useInscriptions = create<InscriptionsState>(startingState);

/** Somebody has signed in or out. */
export function resetInscriptions(): void {
  useInscriptions.setState(startingState());
}

function startingState(): InscriptionsState {
  const { loggedIn } = apiClient;
  const store = loggedIn ? createDefaultInscriptionStore() : loadInscriptionStore();
  return { store, lastSaved: null, isRead: !loggedIn };
}

/** What the hero takes into a battle. */
export function runePageFor(heroId: string): RunePage {
  return getInscriptionPageForHero(useInscriptions.getState().store, heroId).runePage;
}

/** A change that an account keeps only once it is saved. */
export function commitStore(store: InscriptionStore): void {
  const before = useInscriptions.getState();
  adopt(store, before.lastSaved ?? before.store);
}

/** Copies and dust stay as they are now. */
export function discardChanges(): void {
  const { store, lastSaved } = useInscriptions.getState();
  if (!lastSaved) return;
  adopt(fitAllPages({ ...store, pages: lastSaved.pages, activePageId: lastSaved.activePageId }), null);
}

/** Makes these the saved pages; signed in it rejects when the server did not take them. */
export async function savePages(store: InscriptionStore): Promise<void> {
  if (!apiClient.loggedIn) return adopt(store, null);
  const { accountId } = apiClient;
  if (!useInscriptions.getState().isRead)
    throw new Error(say('尚未读取云端铭文页', 'Your pages have not been read yet'));
  const before = useInscriptions.getState().store;
  const { pages, activeIndex } = inscriptionStoreToServerPages(store);
  const reply = await apiClient.saveRunePages(pages, activeIndex);
  if (apiClient.accountId !== accountId) return;
  const { store: now, lastSaved } = useInscriptions.getState();
  const saved = applyServerRunePages(now, reply.pages, reply.limit);
  // What was edited while the request ran is still unsaved. Pages that a refresh brought meanwhile are no edit.
  if (lastSaved && now.pages !== before.pages) adopt(now, saved);
  else adopt(saved, null);
}

/** Takes over what the account holds, except where the player has been quicker. It never fails. */
export async function refreshInscriptions(): Promise<void> {
  if (!apiClient.loggedIn) return;
  const { accountId } = apiClient;
  const before = useInscriptions.getState().store;
  const [list, owned] = await Promise.all([
    orNothing(apiClient.runePages()),
    orNothing(apiClient.inscriptionsState()),
  ]);
  if (apiClient.accountId !== accountId) return;
  const { store: now, lastSaved, isRead } = useInscriptions.getState();
  const takesPages = !lastSaved && now.pages === before.pages;
  const store = {
    ...applyServerRunePages(now, takesPages ? list?.pages : undefined, list?.limit),
    ...(now.inventory === before.inventory && owned),
  };
  useInscriptions.setState({ store, isRead: isRead || (takesPages && list !== undefined) });
}

function adopt(store: InscriptionStore, lastSaved: RunePageList | null): void {
  if (!apiClient.loggedIn) saveInscriptionStore(store);
  useInscriptions.setState({ store, lastSaved });
}
