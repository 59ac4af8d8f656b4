import { getItemDef, ITEM_CATALOG } from '#core/content/catalogs/item-catalog';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';

type Ware = (typeof ITEM_CATALOG)[number];

const ofKind =
  (...categories: Ware['category'][]) =>
  () =>
    ITEM_CATALOG.filter(({ category }) => categories.includes(category));

/**
 * Builds suitable for a hero fighting many enemies alone: fast attacks that heal and hit several at once, and
 * for mages the power to kill them first.
 */
const LONE_BUILDS = {
  attacks: ['i_boot_zerk', 'i_hydra', 'i_botrk', 'i_hurricane', 'i_bt', 'i_ie'],
  magic: ['i_boot_sorc', 'i_luden', 'i_lich', 'i_rab', 'i_void', 'i_qiankun'],
};

/**
 * Recommended items in the order of buying: first those above, then the hero's usual build without items for
 * lanes or the jungle.
 */
export function advisedWares(heroId: string): Ware[] {
  const { damageProfile, buildOrder } = getBotHeroProfile(heroId);
  const loneBuild = LONE_BUILDS[damageProfile === 'ap' ? 'magic' : 'attacks'];
  return [...new Set([...loneBuild, ...buildOrder])]
    .flatMap((id) => getItemDef(id) ?? [])
    .filter(({ category }) => category !== 'jungle' && category !== 'support');
}

/**
 * The parts of recommended items that the hero can already buy. Empty if one of the items themselves can be bought.
 */
export function affordableParts(heroId: string, canBuy: (itemId: string) => boolean): Ware[] {
  const wares = advisedWares(heroId);
  if (wares.some(({ id }) => canBuy(id))) return [];
  const parts = new Set(wares);
  // The set grows while it is read, so that parts of parts are found, too.
  for (const { from } of parts) for (const id of from) parts.add(getItemDef(id)!);
  return [...parts].filter(({ id }) => canBuy(id));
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
