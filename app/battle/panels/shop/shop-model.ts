import { create } from 'zustand';
import { useBattle } from '#app/battle/battle-model';
import type { ShopQuery } from '#app/battle/panels/shop/item-groups';
import { checkItemPurchase, type Shopper, shopperOf } from '#app/battle/panels/shop/purchase-check';
import { SHOP_LIST_LAYOUTS, type ShopListLayout } from '#app/battle/panels/shop/shop-tables';
import { getItemNumericId } from '#core/catalogs/item-catalog';
import type { ItemDefinition } from '#core/model/items';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import { WireCommandType } from '#shared/wire/wire-enums';

const LAYOUT_KEY = 'vantor_shop_list_layout_v1';

interface ShopState extends ShopQuery {
  layout: ShopListLayout;
  selectedId: string | undefined;
  selectedSlot: number | undefined;
}

/** The state of the shop. All but the selection is kept while the window is closed, but only for one battle. */
export const useShop = create<ShopState>(freshShop);

useBattle.subscribe((now, before) => now.session !== before.session && useShop.setState(freshShop()));

function freshShop(): ShopState {
  return {
    search: '',
    tab: 'recommended',
    tags: [],
    pinnedId: undefined,
    layout: readShopListLayout(),
    selectedId: undefined,
    selectedSlot: undefined,
  };
}

export function selectItem(selectedId: string, selectedSlot?: number): void {
  useShop.setState({ selectedId, selectedSlot });
}

/** What was bought last time is not what is needed next. */
export function forgetSelection(): void {
  useShop.setState({ selectedId: undefined, selectedSlot: undefined });
}

export function togglePin(itemId: string): void {
  useShop.setState(({ pinnedId }) => ({ pinnedId: pinnedId === itemId ? undefined : itemId }));
}

/** A search looks through everything, whatever its tags. Choosing a tag ends it, as choosing a category does. */
export function toggleTag(tag: string): void {
  useShop.setState(({ search, tags }) => {
    const others = tags.filter((other) => other !== tag);
    return { search: '', tags: search.trim() || !tags.includes(tag) ? [...others, tag] : others };
  });
}

export function chooseLayout(layout: ShopListLayout): void {
  useShop.setState({ layout });
  try {
    localStorage.setItem(LAYOUT_KEY, layout);
  } catch {
    // Without storage, the choice is only kept for this battle.
  }
}

function readShopListLayout(): ShopListLayout {
  try {
    const stored = localStorage.getItem(LAYOUT_KEY);
    return SHOP_LIST_LAYOUTS.find(({ id }) => id === stored)?.id ?? 'cards';
  } catch {
    return 'cards';
  }
}

export function localShopper(self: SelfHeroHudDetail): Shopper {
  const { launch, hud } = useBattle.getState();
  const surroundings = { modeId: launch?.modeId ?? '', royaleZone: hud?.royaleZone };
  return shopperOf(self, launch?.spells ?? [], surroundings);
}

/**
 * Purchases that are certain to fail are refused immediately; the match decides about all others. While the line is
 * slow, nothing that is wanted once is ordered again.
 */
export function attemptPurchase(item: ItemDefinition, isWantedOnce = Boolean(item.from?.length)): void {
  const { hud, session } = useBattle.getState();
  if (!hud?.self || !session) return;
  if (isWantedOnce && session.client.commands.pendingShop.isBuying(item.id)) return;
  const { ok, errorZh, errorEn } = checkItemPurchase(item, localShopper(hud.self), hud.self.gold);
  if (ok) session.client.sendCommand({ type: WireCommandType.Buy, itemId: getItemNumericId(item.id) });
  else session.client.commands.refusals.emitShopErrorFeedback(errorZh, errorEn, item.id);
}
