import { getItemDef, ITEM_CATALOG } from '#core/catalogs/item-catalog';
import { missingParts } from '#core/content/items/purchase-cost';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';

type Ware = (typeof ITEM_CATALOG)[number];

/** Nothing is hidden in adventures. */
const WARDS = ['c_ward', 'c_vward'];

const ofKind =
  (...categories: Ware['category'][]) =>
  () =>
    ITEM_CATALOG.filter(({ id, category }) => categories.includes(category) && !WARDS.includes(id));

/**
 * Heroes who usually help others need builds of their own when they fight alone. Beasts strike physically, so these
 * include armour.
 */
const LONE_SUPPORT_BUILDS: Partial<Record<string, readonly string[]>> = {
  ap: ['i_boot_tabi', 'i_luden', 'i_rab', 'i_qiankun', 'i_frostwand', 'i_lich'],
  tank: ['i_boot_tabi', 'i_sun', 'i_thorn', 'i_rand', 'i_gargoyle'],
};

/**
 * Recommended items in the order of buying: the hero's usual build, without items that only work on lanes or in
 * the jungle.
 */
export function advisedWares(heroId: string): Ware[] {
  const { damageProfile, buildOrder, primaryRole } = getBotHeroProfile(heroId);
  const build = (primaryRole === 'support' && LONE_SUPPORT_BUILDS[damageProfile]) || buildOrder;
  return build
    .flatMap((id) => getItemDef(id) ?? [])
    .filter(({ category }) => category !== 'jungle' && category !== 'support');
}

/** The first item that the hero still lacks, or a part of it if the gold is not enough for the whole. */
export function nextPurchase(
  wishes: readonly string[],
  owned: readonly (string | null)[],
  canBuy: (itemId: string) => boolean,
): string | undefined {
  const next = wishes.find((id) => !owned.includes(id));
  return next && [next, ...missingParts(next, owned)].find(canBuy);
}

/** The recommended items and their parts that the hero can already buy. */
export function affordableWares(heroId: string, canBuy: (itemId: string) => boolean): Ware[] {
  const wares = new Set(advisedWares(heroId));
  // The set grows while it is read, so that parts of parts are found, too.
  for (const { from } of wares) for (const id of from) wares.add(getItemDef(id)!);
  return [...wares].filter(({ id }) => canBuy(id));
}

/** The categories of an adventure's shop. */
export const SHOP_SHELVES = [
  { wares: advisedWares, label: ['推荐', 'For you'] },
  { wares: ofKind('starter', 'consumable'), label: ['起手', 'Starters'] },
  { wares: ofKind('boots'), label: ['鞋履', 'Boots'] },
  { wares: ofKind('basic'), label: ['基础', 'Basic'] },
  { wares: ofKind('epic'), label: ['进阶', 'Epic'] },
  { wares: ofKind('legendary'), label: ['传说', 'Legendary'] },
] as const;
