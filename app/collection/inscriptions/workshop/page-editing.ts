/*
 * Creates, copies, deletes, renames and fills rune pages in the workshop. Changes to the list of
 * pages or to hero bindings build a new store and hand it to commitStore, while changes within the
 * open page go through updateCurrentPage or setCurrentRunePage. New pages and presets first pass
 * through fitToOwned, which lowers them to what the player owns. Functions that replace the store
 * read it again on each call, so they work from its present state.
 */
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { shownPageName } from '#catalog/heroes/shown-page-name';
import { createEmptyInscriptionPage, sumInscriptionLevels } from '#core/catalogs/inscription-page';
import { DEFAULT_RUNE_PAGE } from '#core/catalogs/rune-catalog';
import { decodeRunePageShareCode } from '#core/content/runes/rune-share-code';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { RunePage } from '#core/model/runes';
import { bindToReadyMade } from '#shared/inscriptions/advised-heroes';
import {
  bindPageToHero,
  cutPageName,
  fitRunePage,
  unbindPageFromHero,
} from '#shared/inscriptions/inscription-store';
import { replaceLockedShards } from '#shared/inscriptions/paid-shards';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';
import { FULL_PAGE_LEVEL } from '../badges/inscription-art';
import { commitStore, pageLimitText } from '../inscription-model';
import {
  closeDialog,
  currentPage,
  currentStore,
  ownedRunes,
  selectPage,
  setCurrentRunePage,
  updateCurrentPage,
  useWorkshop,
} from './workshop-model';

export interface PageTemplate {
  name: string;
  runePage: RunePage;
}

export function createInscriptionPage(template?: PageTemplate & { bindHeroId?: string }): void {
  const store = currentStore();
  const { pages, maxPages } = store;
  if (pages.length >= maxPages) {
    showToast(pageLimitText(maxPages), { tone: 'cinnabar' });
    return;
  }
  // The time in base 36 plus a random number from 0 to 998 makes a clash unlikely, even for two
  // pages created in the same millisecond.
  const id = `page_${Date.now().toString(36)}_${Math.floor(Math.random() * 999)}`;
  // An empty template name falls back as well, not just a missing one. The number is the page
  // count plus one: with three pages, the new one gets 4.
  const name = cutPageName(template?.name || `自定义铭文页 ${pages.length + 1}`);
  // A template may lack inscriptions, in which case it gets an empty matrix but keeps its own
  // runes.
  const { inscriptions = createEmptyInscriptionPage(), ...runes } = template?.runePage ?? DEFAULT_RUNE_PAGE;
  const { runePage } = fitToOwned({ ...runes, inscriptions });
  // The new page also becomes the active one. It starts without heroes, and a wished hero is added
  // by bindPageToHero below.
  const grown = { ...store, pages: [...pages, { id, name, runePage, boundHeroIds: [] }], activePageId: id };
  const heroId = template?.bindHeroId;
  const shownName = shownPageName(name);
  // Committed before the page is selected, so that the id already exists in the store by then.
  commitStore(heroId ? bindPageToHero(grown, id, heroId) : grown);
  selectPage(id);
  useWorkshop.setState({ tab: 'assembly' });
  const created = heroId
    ? say(
        `已创建【${shownName}】并绑定给【${getUiHero(heroId).nameZh}】！`,
        `Created "${shownName}" & bound to hero!`,
      )
    : say(`已新建铭文页【${shownName}】`, `Created "${shownName}"`);
  showToast(created);
}

export function duplicateInscriptionPage(): void {
  const { name, runePage } = currentPage();
  // Goes through the normal creation, so the page limit and the name length apply to copies too.
  // Bound heroes stay with the original.
  createInscriptionPage({ name: `${name} 副本`, runePage });
}

export function deleteInscriptionPage(pageId: string): void {
  const store = currentStore();
  const doomed = store.pages.find(({ id }) => id === pageId);
  const pages = store.pages.filter((page) => page !== doomed);
  const [first] = pages;
  // The first page that would remain takes over the selection and the active place, so the last
  // page cannot be deleted. An unknown id changes nothing and shows no message while other pages
  // exist.
  if (!first) showToast(say('至少需保留 1 套铭文页', 'At least 1 page required'), { tone: 'cinnabar' });
  if (!first || !doomed) return;
  // Moves the selection before the commit, so that the workshop does not point at a page that is
  // gone.
  if (doomed === currentPage()) useWorkshop.setState({ pageId: first.id });
  const activePageId = store.activePageId === pageId ? first.id : store.activePageId;
  const left = { ...store, pages, activePageId };
  // Where others follow the default page, its heroes do so, too.
  const isDefaultUsed = store.pages.flatMap(({ boundHeroIds }) => boundHeroIds).length < HERO_DATA_TABLE.size;
  // Fewer bound heroes than heroes in the table means that some follow the default page. With 3
  // heroes and 2 bound, the deleted page's heroes simply lose their binding; with 3 bound, they
  // are passed to bindToReadyMade. The count includes the deleted page.
  commitStore(isDefaultUsed ? left : bindToReadyMade(left, doomed.boundHeroIds));
  showToast(say(`已删除铭文页【${doomed.name}】`, 'Deleted page'));
}

export function renameCurrentPage(name: string): void {
  updateCurrentPage({ name: cutPageName(name) });
}

export function toggleBoundHero(heroId: string): void {
  const { id, boundHeroIds } = currentPage();
  const change = boundHeroIds.includes(heroId) ? unbindPageFromHero : bindPageToHero;
  commitStore(change(currentStore(), id, heroId));
}

export function applyPresetToCurrentPage({ name: storedName, runePage: preset }: PageTemplate): void {
  const name = shownPageName(storedName);
  const { runePage, replacedShards } = fitToOwned(preset);
  setCurrentRunePage(runePage);
  useWorkshop.setState({ tab: 'assembly' });
  // Summed after fitting, so the message names the level that the player really gets and not that
  // of the preset.
  const level = sumInscriptionLevels(runePage.inscriptions);
  const applied =
    level < FULL_PAGE_LEVEL
      ? say(
          `已套用【${name}】（已自动适配当前最高等级 Lv.${level}，点「保存同步」生效）`,
          `Applied "${name}" (auto-fitted Lv.${level})`,
        )
      : say(
          `已套用满级方案【${name}】(Lv.150)，请点「保存同步」！`,
          `Applied "${name}" (Lv.150) — click Save to sync!`,
        );
  showToast(applied + noteOn(replacedShards));
}

function noteOn(replacedShards: readonly string[]): string {
  if (replacedShards.length === 0) return '';
  return say(
    '（未解锁的攻速碎片已替换为免费自适应之力）',
    ' (locked AS shard substituted with free Adaptive)',
  );
}

/** Shards that the player does not own are imported too, but the page cannot be saved with them. */
export function importShareCode(code: string): void {
  const shared = decodeRunePageShareCode(code);
  if (!shared) {
    showToast(say('分享码格式无效，请检查是否完整粘贴 MW1:...', 'Invalid share code'), {
      tone: 'cinnabar',
    });
    return;
  }
  // The current name stays if the code carries none.
  const { name = currentPage().name } = shared;
  // Calls fitRunePage directly instead of fitToOwned, since the latter would replace locked
  // shards.
  updateCurrentPage({ name, runePage: fitRunePage(shared.runePage, currentStore().inventory) });
  closeDialog();
  showToast(say(`已成功导入铭文方案【${shownPageName(name)}】！`, 'Imported share code!'));
}

/** Limits a page to the levels and shards that the player owns. */
export function fitToOwned(wished: RunePage) {
  const runePage = fitRunePage(wished, currentStore().inventory);
  const unlocked = ownedRunes();
  // Without a list of owned runes no shard is replaced. The result keeps the same shape, with an
  // empty list, so callers need no special case.
  return unlocked ? replaceLockedShards(runePage, unlocked) : { runePage, replacedShards: [] };
}
