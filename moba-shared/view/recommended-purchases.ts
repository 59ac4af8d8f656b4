import { getItemDef, getItemNumericId } from '#core/catalogs/item-catalog';
import { inventoryFromNumericIds, resolveRecipeComponents } from '#core/content/items/purchase-cost';
import {
  type BuyerTraits,
  isForSaleTo,
  questItemFor,
  withAffordableStep,
} from '#core/content/items/purchase-rules';
import { roleWordsOf } from '#core/heroes/data/hero-classes';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { GUEST_HEROES } from '#core/heroes/guest-heroes/guest-heroes';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { buildOrderFrom } from '#core/heroes/profiles/bot-hero-profile';
import { laneStarterOf } from '#core/heroes/profiles/bot-hero-profiles';
import type { InventorySlots, ItemDefinition } from '#core/model/items';
import type { RecommendedPurchase } from '#shared/view/hud-snapshot';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

interface Advice {
  /** A build that the player has saved for this hero. */
  chosen?: readonly string[] | undefined;
  buyer?: BuyerTraits;
}

const ANY_BUYER: BuyerTraits = { hasSmite: false, hasMana: true, hasSoldQuestItem: false };

/**
 * The next items of a hero's build that he may own, with their remaining prices. `inventory` holds item numbers
 * of the network format.
 */
export function buildRecommendedPurchases(
  heroId: string | undefined,
  gold: number,
  inventory: readonly number[],
  { chosen = [], buyer = ANY_BUYER }: Advice = {},
): RecommendedPurchase[] {
  const slots = inventoryFromNumericIds(inventory);
  const later = chosen.length > 0 ? chosen : recommendedBuildOf(heroId).slice(1);
  const build = [...new Set([...firstItemOf(heroId, buyer, slots), ...later])];
  const owned = new Set(slots.flatMap((held) => (held ? [held.itemId] : [])));
  const isUsedUp = (item: ItemDefinition): boolean =>
    (item.category === 'basic' || item.category === 'epic') &&
    build.some((other) => owned.has(other) && getItemDef(other)?.from?.includes(item.id));

  const items = build.flatMap((itemId) => {
    const item = getItemDef(itemId);
    return item && !owned.has(itemId) && !isUsedUp(item) && isForSaleTo(item, buyer, slots) ? item : [];
  });
  return withAffordableStep(items, { gold, buyer, inventory: slots }).map((item) => {
    const cost = Math.max(0, item.cost - ownedComponentsCost(slots, item.id));
    return {
      itemId: item.id,
      itemNumId: getItemNumericId(item.id),
      name: item.name,
      cost,
      affordable: gold >= cost,
      owned: false,
      descZh: item.tacticalDescZh ?? ITEM_SHORT_TAGS_ZH.get(item.id),
    };
  });
}

/**
 * What the first gold buys: the item of a quest where one pays, otherwise the hero's own first item, or another one
 * if the shop refuses him that. Nothing once the bag holds equipment: whoever sold his first item, or began with
 * another, needs no second.
 */
export function firstItemOf(heroId = '', buyer: BuyerTraits, slots: InventorySlots): string[] {
  if (slots.some((held) => held && getItemDef(held.itemId)?.category !== 'consumable')) return [];
  const questItem = questItemFor(buyer);
  if (questItem) return [questItem];
  const starters = [recommendedBuildOf(heroId)[0]!, laneStarterOf(heroId)];
  return starters.filter((itemId) => isForSaleTo(getItemDef(itemId)!, buyer, slots)).slice(0, 1);
}

/**
 * The price for this hero: without the parts in the inventory or, for an enchantment, without the one that it
 * replaces.
 */
export function priceForHero(
  item: ItemDefinition,
  { items, itemSlotEnchants }: Pick<SelfHeroHudDetail, 'items' | 'itemSlotEnchants'>,
): number {
  const paid =
    item.category === 'enchant'
      ? (getItemDef(itemSlotEnchants?.find(Boolean) ?? '')?.cost ?? 0)
      : ownedComponentsCost(inventoryFromNumericIds(items), item.id);
  return Math.max(0, item.cost - paid);
}

/** The value in gold of those parts of an item that the inventory already contains. */
function ownedComponentsCost(slots: InventorySlots, itemId: string): number {
  return resolveRecipeComponents(slots, itemId, new Set()).discount;
}

/** What the hero's record advises, as the shop and the loadout window do. */
function recommendedBuildOf(heroId = ''): readonly string[] {
  const build = HERO_DATA_TABLE.get(heroId)?.recommendedBuild ?? GUEST_BUILDS.get(heroId);
  if (build) return buildOrderFrom(build);
  const definition = sharedHeroRegistry.get(heroId);
  const role = definition && roleWordsOf(definition).find((word) => ROLE_DEFAULT_BUILDS.has(word));
  return ROLE_DEFAULT_BUILDS.get(role ?? 'fighter')!;
}

const GUEST_BUILDS = new Map(GUEST_HEROES.map(({ id, build }) => [id, build]));

/** For heroes without a record. */
const ROLE_DEFAULT_BUILDS: ReadonlyMap<string, readonly string[]> = new Map([
  ['mage', words('i_boots i_amp i_boot_sorc i_blast i_rab i_void i_qiankun i_lich')],
  ['marksman', words('i_boots i_dag i_boot_zerk i_pick i_ie i_bow i_bt i_lw')],
  ['tank', words('i_boots i_cloth i_boot_tabi i_chain i_sun i_rand i_thorn i_wm')],
  ['support', words('i_sup1 i_boots i_boot_ion i_blast i_qiankun i_banshee i_wm')],
  ['assassin', words('i_boots i_long i_boot_ion i_phage i_bc i_lw i_bt i_ga')],
  ['fighter', words('i_boots i_long i_boot_tabi i_phage i_bc i_bt i_ga i_rand')],
]);

function words(text: string): string[] {
  return text.split(' ');
}

const ITEM_SHORT_TAGS_ZH: ReadonlyMap<string, string> = new Map([
  ['i_boots', '+25移速·支援'],
  ['i_long', '+10攻·清线'],
  ['i_pick', '+25攻·对拼'],
  ['i_bf', '+45攻·核心'],
  ['i_amp', '+20法·消耗'],
  ['i_rod', '+80法·爆发'],
  ['i_dag', '+12%速·清野'],
  ['i_cloth', '+15甲·抗压'],
  ['i_chain', '+40甲·减伤'],
  ['i_null', '+25抗·防法'],
  ['i_neg', '+50抗·抗法'],
  ['i_ruby', '+180血·续航'],
  ['i_belt', '+380血·抗压'],
  ['i_phage', '+20攻·追击'],
  ['i_blast', '+40法·爆发'],
  ['i_boot_tabi', '护甲·抗物攻'],
  ['i_boot_merc', '韧性·减控'],
  ['i_boot_sorc', '法穿·增伤'],
  ['i_boot_zerk', '+20%速·走A'],
  ['i_boot_ion', '减冷·高频'],
  ['i_sup1', '辅助·视野'],
  ['i_bc', '破甲·减冷'],
  ['i_bt', '高攻·吸血'],
  ['i_ie', '暴击·核心'],
  ['i_bow', '攻速·暴击'],
  ['i_lw', '穿甲·克坦'],
  ['i_botrk', '切坦·吸血'],
  ['i_sun', '护甲·灼烧'],
  ['i_thorn', '反伤·克射'],
  ['i_rand', '减暴·留人'],
  ['i_wm', '巨血·回血'],
  ['i_banshee', '法盾·防开'],
  ['i_qiankun', '凝滞·保命'],
  ['i_rab', '巨法·爆发'],
  ['i_void', '法穿·破抗'],
  ['i_lich', '咒刃·普攻'],
  ['i_ga', '复活·容错'],
  ['i_msci', '解控·吸血'],
]);
