import {
  bindPageToHero,
  fitRunePage,
  type InscriptionStore,
  type RunePageList,
  type SavedRunePage,
} from '#shared/inscriptions/inscription-store';
import { inscriptionStoreToServerPages } from '#shared/inscriptions/server-pages';

/**
 * Makes the changes from `before` to `now` on top of the pages that the server has, which may have been changed on
 * another device since. A page that was changed on both keeps the change made here.
 */
export function joinPages(
  before: RunePageList,
  now: InscriptionStore,
  server: InscriptionStore,
): InscriptionStore {
  const known = new Map(before.pages.map((page) => [page.id, page]));
  const latest = new Map(server.pages.map((page) => [page.id, page]));
  const contentOf = (page: SavedRunePage) => {
    const plain = { ...page, runePage: fitRunePage(page.runePage, now.inventory), boundHeroIds: [] };
    return JSON.stringify(inscriptionStoreToServerPages({ ...now, pages: [plain] }).pages);
  };
  const joined = now.pages.flatMap((page) => {
    const old = known.get(page.id);
    const theirs = latest.get(page.id);
    if (old && contentOf(old) === contentOf(page)) return theirs ?? [];
    return { ...page, boundHeroIds: theirs?.boundHeroIds ?? page.boundHeroIds };
  });
  const pages = [...joined, ...server.pages.filter(({ id }) => !known.has(id))];
  if (pages.length === 0) return server;
  const { activePageId } = now.activePageId === before.activePageId ? server : now;
  let store: InscriptionStore = { ...server, pages, activePageId };
  for (const heroId of new Set([...before.pages, ...now.pages].flatMap(({ boundHeroIds }) => boundHeroIds))) {
    const pageId = boundPageId(now, heroId);
    if (pageId !== boundPageId(before, heroId)) store = bindPageToHero(store, pageId, heroId);
  }
  return store;
}

function boundPageId({ pages }: RunePageList, heroId: string): string {
  return pages.find(({ boundHeroIds }) => boundHeroIds.includes(heroId))?.id ?? '';
}
