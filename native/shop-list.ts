/*
 * Works out which items of a hero's build come next, what they cost now and whether they can be
 * bought at once. `buildHostShopList` does the work from the hero's detail, and `ShopListCache`
 * keeps the latest result so that frames without a relevant change reuse it.
 */
import { getItemDef, getItemNumericId } from '#core/catalogs/item-catalog';
import { computeItemPurchaseCost, inventoryFromNumericIds } from '#core/content/items/purchase-cost';
import { isForSaleTo, withAffordableStep } from '#core/content/items/purchase-rules';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';
import type { HostHeroDetail, HostShopEntry } from '#native/host-frame';
import { translate } from '#shared/text/translate';
import { buyerOf } from '#shared/view/buyer';
import { bagOf } from '#shared/view/net-worth';
import { firstItemOf } from '#shared/view/recommended-purchases';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

const LISTED = 6;

/** The next items of the hero's build with their current price. */
export interface HostShopList extends Pick<HostHeroDetail, 'items' | 'shop' | 'inShopZone'> {
  /** Changes when the list may have changed. */
  key: string;
  shopItems: readonly HostShopEntry[];
}

export class ShopListCache {
  private latest: HostShopList | undefined;

  /**
   * Returns the same object as long as the key stays equal, so callers must not change it.
   */
  getCachedHostShopList(detail: SelfHeroHudDetail, spells: readonly string[]): HostShopList {
    const { heroId, gold, inShopZone, items, hasSoldQuestItem, isSupport } = detail;
    const held = items.slice(0, INVENTORY_SLOT_COUNT).join(',');
    const traits = [hasSoldQuestItem, isSupport, ...spells];
    // Gold is rounded down, so a rise from 500.2 to 500.9 keeps the list while reaching 501
    // rebuilds it.
    const key = [heroId, Math.floor(gold), inShopZone ? 1 : 0, held, ...traits].join('|');
    if (this.latest?.key !== key) this.latest = { key, ...buildHostShopList(detail, spells) };
    return this.latest;
  }
}

export function buildHostShopList(
  detail: SelfHeroHudDetail,
  spells: readonly string[],
): Omit<HostShopList, 'key'> {
  const { heroId, gold, inShopZone } = detail;
  const inventory = inventoryFromNumericIds(detail.items);
  const hasRoom = inventory.includes(null);
  const buyer = buyerOf(detail, spells);
  // The opening item depends on the buyer and the bag, so it takes the place of the first entry in
  // the fixed build order.
  const build = [...firstItemOf(heroId, buyer, inventory), ...getBotHeroProfile(heroId).buildOrder.slice(1)];
  const wanted = build.flatMap((itemId) => {
    const item = getItemDef(itemId);
    const isHeld = inventory.some((held) => held?.itemId === itemId);
    return item && !isHeld && isForSaleTo(item, buyer, inventory) ? item : [];
  });
  // Cut to length last, so that an affordable step added to the list counts towards the limit.
  const listed = withAffordableStep(wanted, { gold, buyer, inventory }).slice(0, LISTED);
  const shopItems = listed.map(({ id, name }): HostShopEntry => {
    const { cost, consumedSlots } = computeItemPurchaseCost({ inventory }, id);
    // A full bag does not rule out a purchase that uses up held parts, because these free a slot:
    // boots among six items can still become better boots.
    const canBuy = inShopZone && cost <= gold && (hasRoom || consumedSlots.length > 0);
    return { id: getItemNumericId(id), itemId: id, name: translate(name), cost, canBuy };
  });
  // The button takes the first entry that can be bought now, which may stand below dearer ones.
  const next = shopItems.find(({ canBuy }) => canBuy);
  return {
    items: bagOf(detail.items).map(({ name }) => translate(name)),
    shop: next ? { id: next.id, itemId: next.itemId, name: next.name, cost: next.cost } : null,
    shopItems,
    inShopZone,
  };
}
