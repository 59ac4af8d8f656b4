/*
 * Describes the requests for rune pages and inscriptions, with the shapes of their replies. Pages
 * are read and saved as one list, and saving answers in the same shape as reading. Upgrades,
 * resets and recycling answer with the fields of `InscriptionsState` plus their amounts, so one
 * handler can take the inventory and dust from any of them.
 */
import type { InscriptionUpgradeMode } from '#core/content/inscriptions/inscription-inventory';
import type { InscriptionInventory, InscriptionPage } from '#core/model/inscriptions';
import { bulky, get, post, settledOnce } from './operation';

/**
 * Readers need a fallback for the optional fields.
 */
export interface ServerRunePage {
  id: string;
  name: string;
  tree: string;
  keystone: string;
  minors?: string[];
  secondaryTree?: string;
  secondaryMinors?: string[];
  shards: string[];
  inscriptions?: InscriptionPage;
  boundHeroIds?: string[];
  isActive?: boolean;
}

export interface RunePagesReply {
  pages: ServerRunePage[];
  limit: number;
}

/** The complete list; the server assigns the ids. */
export interface ServerRunePageList {
  /**
   * Strip both fields when reusing a `ServerRunePage`: the type check lets extra properties
   * through except in fresh literals, and `saveRunePages` passes the pages on as given.
   */
  pages: Omit<ServerRunePage, 'id' | 'isActive'>[];
  activeIndex: number;
}

export interface InscriptionsState {
  inventory: InscriptionInventory;
  dust: number;
}

export interface UpgradeReply extends InscriptionsState {
  spent: number;
  upgradedCount: number;
}

/**
 * Answers recycling as well as resetting.
 */
export interface ResetReply extends InscriptionsState {
  refunded: number;
  resetCount: number;
}

/** For all pages that a player can buy, saved and edited, with every slot filled. */
const MAX_KILOBYTES_OF_PAGES = 128;

/**
 * Saving and recycling share one size limit because both send lists of pages;
 * `upgradeInscriptionPage` sends a single page and declares none.
 */
export const INSCRIPTION_OPERATIONS = {
  runePages: get('/rune-pages').answers<RunePagesReply>(),
  saveRunePages: bulky(
    MAX_KILOBYTES_OF_PAGES,
    post('/rune-pages', (pages: ServerRunePageList['pages'], activeIndex: number) => ({
      pages,
      activeIndex,
    })).answers<RunePagesReply>(),
  ),
  inscriptionsState: get('/inscriptions').answers<InscriptionsState>(),
  upgradeInscription: settledOnce(
    post('/inscriptions/upgrade', (id: string, mode: InscriptionUpgradeMode) => ({
      id,
      mode,
    })).answers<UpgradeReply>(),
  ),
  upgradeInscriptionPage: settledOnce(
    post('/inscriptions/upgrade-page', (matrix: InscriptionPage) => ({ matrix })).answers<UpgradeReply>(),
  ),
  resetInscription: settledOnce(
    post('/inscriptions/reset', (id: string, mode: 'one' | 'all') => ({ id, mode })).answers<ResetReply>(),
  ),
  recycleInscriptions: settledOnce(
    bulky(
      MAX_KILOBYTES_OF_PAGES,
      post('/inscriptions/recycle', (pages: readonly InscriptionPage[]) => ({
        pages,
      })).answers<ResetReply>(),
    ),
  ),
};
