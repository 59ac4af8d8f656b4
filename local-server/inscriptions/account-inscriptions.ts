import { randomUUID } from 'node:crypto';
import { DEFAULT_RUNE_PAGE } from '#core/catalogs/rune-catalog';
import { sanitizeInscriptionInventory } from '#core/content/inscriptions/inscription-inventory';
import { validateRunePage } from '#core/content/runes/rune-validation';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { RunePage } from '#core/model/runes';
import type { RunePagesReply, ServerRunePageList } from '#shared/account-api/inscriptions';
import { bindUnlessChosen } from '#shared/inscriptions/advised-heroes';
import {
  createDefaultInscriptionStore,
  fitAllPages,
  getInscriptionPageForHero,
  type InscriptionStore,
  type SavedRunePage,
} from '#shared/inscriptions/inscription-store';
import { isShardUnlocked } from '#shared/inscriptions/paid-shards';
import { normalizeRunePage } from '#shared/inscriptions/rune-page-repair';
import { inscriptionStoreToServerPages, runePageAsWritten } from '#shared/inscriptions/server-pages';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import type { LineUpSeat } from '../lobby/neighbours';
import { amountHeld, holdingsOf } from '../wallet/holdings';

/** The six ready-made pages, and room for two of the player's own. */
const FREE_RUNE_PAGES = 8;

interface Owner {
  server: Server;
  accountId: string;
}

/** The levels on its pages are always those of the owned copies, whatever a client has sent. */
export function readStore({ server, accountId }: Owner): InscriptionStore {
  const row = server.db.get<{ data: string }>(
    'SELECT data FROM inscriptions WHERE account_id = ?',
    accountId,
  );
  const maxPages = FREE_RUNE_PAGES + amountHeld(server, accountId, { type: 'item', id: 'rune_page_slot' });
  const store = row ? withTodaysRunes(JSON.parse(row.data)) : createDefaultInscriptionStore();
  return fitAllPages({ ...bindUnlessChosen(store), maxPages });
}

/** An update of the game may have removed runes, inscriptions or heroes since the pages were stored, or added some. */
function withTodaysRunes(stored: InscriptionStore): InscriptionStore {
  const pages = stored.pages.map((page) => ({
    ...page,
    runePage: normalizeRunePage(page.runePage, DEFAULT_RUNE_PAGE),
    boundHeroIds: page.boundHeroIds.filter((heroId) => HERO_DATA_TABLE.has(heroId)),
  }));
  return { ...stored, pages, inventory: sanitizeInscriptionInventory(stored.inventory) };
}

export function writeStore({ server, accountId }: Owner, { maxPages, ...kept }: InscriptionStore): void {
  server.db.run('INSERT OR REPLACE INTO inscriptions VALUES (?, ?)', accountId, JSON.stringify(kept));
}

export function listPages(owner: Owner): RunePagesReply {
  const store = readStore(owner);
  const { pages, activeIndex } = inscriptionStoreToServerPages(store);
  return {
    pages: pages.map((page, index) => ({
      ...page,
      id: store.pages[index]!.id,
      isActive: index === activeIndex,
    })),
    limit: store.maxPages,
  };
}

export function replacePages(owner: Owner, list: ServerRunePageList): RunePagesReply {
  const store = readStore(owner);
  if (list.pages.length > store.maxPages) refuse('VALIDATION_FAILED', { field: 'pages' });
  const unlocked = holdingsOf(owner.server, owner.accountId, 'rune').map(({ id }) => id);
  const ids = keptIds(store, list);
  const pages = list.pages.map((page, index) => {
    const runePage = runePageAsWritten(page);
    if (!validateRunePage(runePage).valid) refuse('VALIDATION_FAILED', { field: `pages.${index}` });
    if (!runePage.shards.every((shard) => isShardUnlocked(shard, unlocked))) refuse('ITEM_NOT_OWNED');
    const id = ids[index] ?? randomUUID();
    return { id, name: page.name, runePage, boundHeroIds: page.boundHeroIds ?? [] };
  });
  const active = pages[list.activeIndex] ?? refuse('VALIDATION_FAILED', { field: 'activeIndex' });
  writeStore(owner, { ...store, pages, activePageId: active.id });
  return listPages(owner);
}

/**
 * A page keeps its id, because the player may have chosen it for a match. It is recognised by its name, or by its
 * place if it was renamed. Names need not be unique.
 */
function keptIds({ pages }: InscriptionStore, list: ServerRunePageList): (string | undefined)[] {
  const left = new Set(pages);
  const take = (page: SavedRunePage | undefined) => (page && left.delete(page) ? page.id : undefined);
  const named = list.pages.map(({ name }) => take([...left].find((page) => page.name === name)));
  return named.map((id, index) => id ?? take(pages[index]));
}

/** The page chosen in the draft, otherwise the one bound to the hero or the active one. Bots have none. */
export function runePageOfSeat(
  server: Server,
  { accountId, heroId, runePageId }: LineUpSeat,
): RunePage | undefined {
  if (!accountId) return undefined;
  const store = readStore({ server, accountId });
  return (store.pages.find(({ id }) => id === runePageId) ?? getInscriptionPageForHero(store, heroId))
    .runePage;
}
