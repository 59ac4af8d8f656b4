import { create } from 'zustand';
import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import type { InscriptionColor, InscriptionPage, InscriptionStats } from '#core/model/inscriptions';
import type { RunePage } from '#core/model/runes';
import {
  getActiveInscriptionPage,
  getInscriptionPageForHero,
  type InscriptionStore,
  matrixOf,
  type SavedRunePage,
} from '#shared/inscriptions/inscription-store';
import { commitStore, useInscriptions } from '../inscription-model';

export const WORKSHOP_TABS = ['assembly', 'dao', 'presets', 'bag'] as const;
export type WorkshopTab = (typeof WORKSHOP_TABS)[number];

export interface SlotPlace {
  color: InscriptionColor;
  index: number;
}

export interface HoverStatDelta {
  name: string;
  stats: InscriptionStats;
  /** "add" shows how the stats change when the inscription is added. */
  mode: 'add' | 'show';
}

interface WorkshopState {
  /** The hero for whom the player came. */
  heroId: string;
  tab: WorkshopTab;
  pageId: string;
  /** Whether the player has turned to this page since he last saved. */
  isPageChosen: boolean;
  color: InscriptionColor;
  selectedSlot: SlotPlace | null;
  hoverDelta: HoverStatDelta | null;
  /** The dialog that is open above the workshop. */
  dialog: 'share' | 'bind' | 'pages' | 'overview' | 'leave' | null;
  /** True while pages are being saved or inscriptions are being bought or sold. */
  busy: boolean;
}

/** What the player has opened and selected in the workshop. The pages themselves are in `useInscriptions`. */
export const useWorkshop = create<WorkshopState>(() => ({
  heroId: '',
  tab: 'assembly',
  pageId: '',
  isPageChosen: false,
  color: 'red',
  selectedSlot: null,
  hoverDelta: null,
  dialog: null,
  busy: false,
}));

/** Resets the workshop, except for a request that may still be running from the last visit. */
export function enterWorkshop(heroId: string, tab: WorkshopTab = 'assembly'): void {
  const pageId = getInscriptionPageForHero(currentStore(), heroId).id;
  useWorkshop.setState(({ busy }) => ({ ...useWorkshop.getInitialState(), heroId, tab, pageId, busy }));
}

export function showDialog(dialog: WorkshopState['dialog']): void {
  useWorkshop.setState({ dialog });
}

export function closeDialog(): void {
  showDialog(null);
}

export function selectPage(pageId: string): void {
  useWorkshop.setState({ pageId, isPageChosen: true, selectedSlot: null, dialog: null });
}

export function selectColor(color: InscriptionColor): void {
  useWorkshop.setState({ color });
}

/** Selecting the same slot again clears the selection. */
export function selectSlot(color: InscriptionColor, index: number): void {
  const isSelected = isSameSlot(useWorkshop.getState().selectedSlot, { color, index });
  useWorkshop.setState({ color, selectedSlot: isSelected ? null : { color, index } });
}

export function clearSelection(): void {
  useWorkshop.setState({ selectedSlot: null });
}

export function isSameSlot(one: SlotPlace | null, other: SlotPlace): boolean {
  return one?.color === other.color && one.index === other.index;
}

export function currentStore(): InscriptionStore {
  return useInscriptions.getState().store;
}

export function currentPage(): SavedRunePage {
  return pageOf(currentStore(), useWorkshop.getState().pageId);
}

export function useCurrentPage(): SavedRunePage {
  const pageId = useWorkshop((workshop) => workshop.pageId);
  return useInscriptions(({ store }) => pageOf(store, pageId));
}

function pageOf({ pages, activePageId }: InscriptionStore, pageId: string): SavedRunePage {
  return pages.find(({ id }) => id === pageId) ?? getActiveInscriptionPage({ pages, activePageId });
}

export function currentMatrix(): InscriptionPage {
  return matrixOf(currentPage().runePage);
}

export function updateCurrentPage(change: Partial<SavedRunePage>): void {
  const store = currentStore();
  const current = currentPage();
  commitStore({
    ...store,
    pages: store.pages.map((page) => (page === current ? { ...page, ...change } : page)),
  });
}

export function setCurrentRunePage(runePage: RunePage): void {
  updateCurrentPage({ runePage });
}

/** The paid runes of the account. Undefined without an account, in which case no rune is locked. */
export function ownedRunes(): readonly string[] | undefined {
  return apiClient.loggedIn ? useAccount.getState().profile.ownedRunes : undefined;
}

/** Resolves when no request is running. */
export function untilIdle(): Promise<void> {
  return new Promise((resolve) => {
    const stop = useWorkshop.subscribe(check);
    function check(): void {
      if (useWorkshop.getState().busy) return;
      stop();
      resolve();
    }
    check();
  });
}

/** Runs one request at a time. Returns undefined without doing anything if another one is running. */
export async function whileBusy<Result>(work: () => Promise<Result>): Promise<Result | undefined> {
  if (useWorkshop.getState().busy) return undefined;
  useWorkshop.setState({ busy: true });
  try {
    return await work();
  } finally {
    useWorkshop.setState({ busy: false });
  }
}
