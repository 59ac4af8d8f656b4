import { apiClient } from '#app/account/api-client';
import { failureText } from '#app/shell/shell-model';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { shownPageName } from '#catalog/heroes/shown-page-name';
import { sumInscriptionLevels } from '#core/catalogs/inscription-page';
import { validateRunePage } from '#core/content/runes/rune-validation';
import type { RunePage } from '#core/model/runes';
import { advisedPageId } from '#shared/inscriptions/advised-heroes';
import {
  bindPageToHero,
  getActiveInscriptionPage,
  getInscriptionPageForHero,
  type InscriptionStore,
} from '#shared/inscriptions/inscription-store';
import { isShardUnlocked, replaceLockedShardsInStore } from '#shared/inscriptions/paid-shards';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';
import { savePages, useInscriptions } from '../inscription-model';
import { fitToOwned } from './page-editing';
import {
  currentPage,
  currentStore,
  ownedRunes,
  setCurrentRunePage,
  untilIdle,
  useWorkshop,
  whileBusy,
} from './workshop-model';

/** Saves all pages and activates the one being shown. Returns whether it succeeded. */
export async function saveWorkshopPages(): Promise<boolean> {
  return (await whileBusy(save)) ?? false;
}

/**
 * Saves with free shards in place of locked ones. Whoever leaves to buy a shard would otherwise have to discard
 * everything else. A save that is still under way may leave nothing to do.
 */
export async function saveBeforeLeaving(): Promise<boolean> {
  await untilIdle();
  if (!useInscriptions.getState().lastSaved) return true;
  const { runePage, replacedShards } = fitToOwned(currentPage().runePage);
  if (replacedShards.length === 0) return saveWorkshopPages();
  setCurrentRunePage(runePage);
  if (!(await saveWorkshopPages())) return false;
  showToast(
    say(
      '已保存，未解锁的碎片暂由免费碎片代替，解锁后请回来换上',
      'Saved with a free shard. Once the locked one is yours, come back to choose it',
    ),
    { tone: 'jade', ms: 6000 },
  );
  return true;
}

async function save(): Promise<boolean> {
  const { id, name: storedName, runePage } = currentPage();
  const unlocked = ownedRunes();
  const problem = findProblem(runePage, unlocked);
  if (problem) return refuse(problem);
  try {
    await savePages(id, (now) => {
      const store = giveToHero({ ...now, activePageId: id });
      return unlocked ? replaceLockedShardsInStore(store, unlocked).store : store;
    });
  } catch (error) {
    const why = failureText(error, '');
    return refuse(
      why
        ? say(`云端保存失败（未同步）：${why}`, `Cloud save failed (not synced): ${why}`)
        : say('云端保存失败，修改尚未同步', 'Cloud save failed; changes not synced'),
    );
  }
  useWorkshop.setState({ isPageChosen: false });
  keepShowing(id);
  const name = shownPageName(storedName);
  const level = sumInscriptionLevels(runePage.inscriptions);
  const done = apiClient.loggedIn
    ? say(`已云端同步并启用【${name}】(Lv.${level})！`, `Synced "${name}" to cloud!`)
    : say(`已保存并启用铭文页【${name}】(Lv.${level})`, `Saved "${name}" (Lv.${level})`);
  showToast(done + noteOnHero(), { tone: 'jade' });
  return true;
}

/**
 * The hero for whom the player came gets a new page that was given to nobody, and one that was only chosen if he has just
 * the advised page. Whoever follows the default page goes on doing so.
 */
function giveToHero(store: InscriptionStore): InscriptionStore {
  const { heroId, isPageChosen } = useWorkshop.getState();
  const { lastSaved } = useInscriptions.getState();
  const { id, boundHeroIds } = getActiveInscriptionPage(store);
  const usedId = getInscriptionPageForHero(store, heroId).id;
  const isMeantForHim = lastSaved
    ? boundHeroIds.length === 0 && lastSaved.pages.every((page) => page.id !== id)
    : isPageChosen && usedId === advisedPageId(heroId);
  return isMeantForHim && usedId !== id ? bindPageToHero(store, id, heroId) : store;
}

/** Being the default, the saved page doesn't count for a hero who is bound to another. */
function noteOnHero(): string {
  const { id, nameZh, nameEn } = getUiHero(useWorkshop.getState().heroId);
  const page = getInscriptionPageForHero(currentStore(), id);
  if (page === currentPage()) return '';
  const name = shownPageName(page.name);
  return say(`（${nameZh}仍用【${name}】）`, ` (${nameEn} still uses "${name}")`);
}

/** The server gives new pages another id, and the saved page is the active one. */
function keepShowing(savedId: string): void {
  const { store, lastSaved } = useInscriptions.getState();
  if (!lastSaved && useWorkshop.getState().pageId === savedId)
    useWorkshop.setState({ pageId: store.activePageId });
}

function findProblem(runePage: RunePage, unlocked: readonly string[] | undefined): string | undefined {
  const check = validateRunePage(runePage);
  if (!check.valid) return say(`配置校验未通过：${check.reason}`, `Invalid page: ${check.reason}`);
  if (!unlocked || runePage.shards.every((shard) => isShardUnlocked(shard, unlocked))) return undefined;
  return say(
    '当前页包含尚未解锁的付费属性碎片（如「攻速」），请切换为免费碎片或先在仙宝商城解锁后再保存',
    'Current page contains an unowned paid shard (e.g. Attack Speed). Switch to a free shard or unlock it in Store first.',
  );
}

function refuse(why: string): false {
  showToast(why, { tone: 'cinnabar' });
  return false;
}
