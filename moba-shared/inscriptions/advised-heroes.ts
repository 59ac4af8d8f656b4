import { RUNE_PAGE_PRESETS } from '#core/catalogs/rune-presets';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { recommendedRunePage } from '#core/heroes/data/recommended-runes';
import type { RunePage } from '#core/model/runes';
import { getActiveInscriptionPage, type RunePageList, readyMadePageId } from './inscription-store';
import { normalizeRunePage } from './rune-page-repair';

/**
 * Until the player has made a page or chosen one for anybody, each hero has the ready-made one that suits him. Otherwise
 * all would fight with the first, a fighter's.
 */
export function bindUnlessChosen<List extends RunePageList>(list: List): List {
  const hasChosen =
    list.pages.length > RUNE_PAGE_PRESETS.length ||
    list.pages.some(({ boundHeroIds }) => boundHeroIds.length > 0) ||
    textOf(getActiveInscriptionPage(list).runePage) !== textOf(RUNE_PAGE_PRESETS[0]!.runePage);
  return hasChosen ? list : bindToReadyMade(list, [...HERO_DATA_TABLE.keys()]);
}

/** Binds heroes who have no page to the ready-made ones that suit them, as far as the player still has these. */
export function bindToReadyMade<List extends RunePageList>(list: List, heroIds: readonly string[]): List {
  const pages = list.pages.map((page) => {
    const suited = heroIds.filter((heroId) => advisedPageId(heroId) === page.id);
    return suited.length > 0 ? { ...page, boundHeroIds: [...page.boundHeroIds, ...suited] } : page;
  });
  return { ...list, pages };
}

/** The ready-made page whose inscriptions the hero is advised to use. */
export function advisedPageId(heroId: string): string {
  const hero = HERO_DATA_TABLE.get(heroId);
  const advised = hero && recommendedRunePage(hero)?.inscriptions;
  return readyMadePageId(RUNE_PAGE_PRESETS.findIndex(({ runePage }) => runePage.inscriptions === advised));
}

/** Without levels, which are those of the player's copies: he may have turned some into dust. */
function textOf(runePage: RunePage): string {
  const page = normalizeRunePage(runePage, runePage);
  return JSON.stringify(page, (key, value) => (key === 'level' ? undefined : value));
}
