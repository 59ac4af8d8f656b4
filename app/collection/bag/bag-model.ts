/*
 * Holds the contents of the bag and uses up items, for accounts as well as for visitors who are
 * not signed in. Both cases share one store and one path: refreshBag fills the store from the
 * server or from the demonstration bag, and consumeBagItem either sends a request or only lowers
 * the local quantities. The window reads the store and never needs to know where the entries came
 * from.
 */
import { create } from 'zustand';
import { refreshAccountData } from '#app/account/account-refresh';
import { apiClient } from '#app/account/api-client';
import { perform } from '#app/shell/server-actions';
import { failureText } from '#app/shell/shell-model';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { GOLD_PER_HERO_FRAGMENT, JADE_PER_SKIN_FRAGMENT } from '#shared/account-api/collection';
import type { TextPair } from '#shared/text/text-pair';
import { say } from '#ui/language/i18n';
import { type BagEntry, DEMO_BAG_ITEMS, describeBagItem } from './bag-items';

interface BagState {
  /** Undefined until the items have been loaded. */
  bagItems?: readonly BagEntry[];
  error?: string;
}

export const useBag = create<BagState>(() => ({ bagItems: undefined, error: undefined }));

/** Items that are used on a hero → name of the request's field for the hero. */
export const HERO_FIELDS: ReadonlyMap<string, string> = new Map([
  ['hero_choice_pack', 'choiceHeroId'],
  ['forget_potion', 'targetHeroId'],
]);

/**
 * The bag of players without an account. It only demonstrates the window: using items has no effect, and the
 * bag is full again the next time.
 */
let demoBag = DEMO_BAG_ITEMS;

/**
 * Changes only the variable. The displayed list follows with the next refreshBag.
 */
export function forgetDemoBag(): void {
  demoBag = DEMO_BAG_ITEMS;
}

export async function refreshBag(): Promise<void> {
  try {
    const { items = [] } = apiClient.loggedIn ? await apiClient.assets() : { items: demoBag };
    // Entries with quantity 0 are dropped, so a used up item disappears from the grid. Success
    // also clears an earlier error.
    useBag.setState({ bagItems: items.filter(({ quantity }) => quantity > 0), error: undefined });
  } catch (error) {
    // A list that is already shown stays when a later refresh fails. The error appears only if
    // there is nothing to show.
    if (!useBag.getState().bagItems)
      useBag.setState({ error: failureText(error, say('背包读取失败', 'Failed to load the bag')) });
  }
}

/** Only one runs at a time. */
export async function consumeBagItem(itemId: string, count: number, heroId: string): Promise<void> {
  const { usable, nameZh, nameEn } = describeBagItem(itemId);
  if (!usable) return;
  const run = async (): Promise<TextPair> => {
    if (!apiClient.loggedIn) {
      const [zh, en] = pretendToConsume(itemId, count, heroId);
      return [`演示：${zh}`, `Demo: ${en}`];
    }
    const { useInventoryItem: consume } = apiClient;
    const heroField = HERO_FIELDS.get(itemId);
    // For hero_choice_pack the hero is sent as choiceHeroId, for forget_potion as targetHeroId.
    // Other items have no such field, and spreading undefined adds nothing.
    const { message } = await consume({ itemId, count, ...(heroField && { [heroField]: heroId }) });
    // Not awaited, so the success message doesn't depend on how long the account data takes.
    void refreshAccountData();
    return message ? [message, message] : [`已使用【${nameZh}】`, `Used ${nameEn}`];
  };
  // The bag tab watches the same marker to disable its buttons while this runs, so both names must
  // change together.
  await perform({ marker: 'bag', failure: ['使用失败', 'Failed to use item'], run, reload: refreshBag });
}

function pretendToConsume(itemId: string, count: number, heroId: string): TextPair {
  // Builds new arrays and entries instead of changing the old ones, because DEMO_BAG_ITEMS must
  // stay full for forgetDemoBag. Using 36 of 36 hero fragments leaves 0, which removes the entry.
  demoBag = demoBag
    .map((entry) => (entry.itemId === itemId ? { itemId, quantity: entry.quantity - count } : entry))
    .filter(({ quantity }) => quantity > 0);
  useBag.setState({ bagItems: demoBag });
  const hero = getUiHero(heroId);
  const { nameZh, nameEn } = describeBagItem(itemId);
  const [gold, jade] = [count * GOLD_PER_HERO_FRAGMENT, count * JADE_PER_SKIN_FRAGMENT];
  switch (itemId) {
    case 'hero_choice_pack':
      return [`已开启英雄自选礼包，解锁【${hero.nameZh}】！`, `Unlocked ${hero.nameEn}!`];
    case 'forget_potion':
      return [`已对【${hero.nameZh}】使用遗忘之水，历史战绩已洗净！`, `Reset stats for ${hero.nameEn}!`];
    case 'rename_card':
      return ['请在个人名片或账号设置中输入新道号以使用改名帖', 'Open Account Settings to rename'];
    case 'hero_fragment':
      return [
        `已折算英雄碎片 ×${count}，获得灵石 +${gold}`,
        `Converted ${count} hero fragments (+${gold} Spirit Stones)`,
      ];
    case 'skin_fragment':
      return [
        `已折算皮肤碎片 ×${count}，获得灵玉 +${jade}`,
        `Converted ${count} skin fragments (+${jade} Jade)`,
      ];
    default:
      return [`已使用【${nameZh}】×${count}`, `Used ${nameEn} x${count}`];
  }
}
