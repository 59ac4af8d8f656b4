/*
 * Keeps a short list of unanswered shop orders, so that an answer can be matched to what was
 * asked. `remember` translates an order into a wish and appends it with its number and time. The
 * take methods remove the entry they return, so it is handed out once, and `dropSentBefore`
 * discards stale ones. Orders must be remembered in the sequence of sending, because the code
 * relies on the oldest being first.
 */
import { getItemByNumericId, getItemDef, getItemNumericId } from '#core/catalogs/item-catalog';
import { WARD_ITEMS } from '#core/model/unit-command';
import { priceForHero } from '#shared/view/recommended-purchases';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import type { WireOrder } from '#shared/wire/command-record';
import { WireCommandType } from '#shared/wire/wire-enums';

const MOST_PENDING = 16;

export interface PendingShopCommand extends Sending, ShopWish {}

interface Sending {
  seq: number;
  sentAtMs: number;
}

interface ShopWish {
  kind: 'buy' | 'sell' | 'undo' | 'swap';
  itemId?: string;
  itemNumId?: number;
  expectedCost?: number;
  invSlot?: number;
  slotA?: number;
  slotB?: number;
}

/**
 * Shop orders that the match has not answered yet. They are kept because a refusal contains only the number
 * of the order.
 */
export class PendingShopCommands {
  /** Oldest first. */
  readonly list: PendingShopCommand[] = [];

  /** Returns whether it was a shop order. `hero` is the state of the hero at that time. */
  remember(order: WireOrder, hero: SelfHeroHudDetail | undefined, sending: Sending): boolean {
    const wish = wishOf(order, hero);
    // `push` returns the new length, so a seventeenth entry pushes out the oldest.
    if (wish && this.list.push({ ...wish, ...sending }) > MOST_PENDING) this.list.shift();
    return wish !== undefined;
  }

  take(seq: number): PendingShopCommand | undefined {
    return this.takeOldest((pending) => pending.seq === seq);
  }

  /**
   * Without an item, the oldest order of that kind is taken.
   */
  takePendingShop(kind: ShopWish['kind'], itemId?: string): PendingShopCommand | undefined {
    return this.takeOldest((pending) => pending.kind === kind && (!itemId || pending.itemId === itemId));
  }

  isBuying(itemId: string): boolean {
    return this.list.some((pending) => pending.kind === 'buy' && pending.itemId === itemId);
  }

  dropSentBefore(timeMs: number): void {
    // Stops at the first entry that is recent enough, which is correct only while the list is
    // sorted by time. An entry sent exactly at `timeMs` stays.
    while (this.list[0] && this.list[0].sentAtMs < timeMs) this.list.shift();
  }

  private takeOldest(matches: (pending: PendingShopCommand) => boolean): PendingShopCommand | undefined {
    const index = this.list.findIndex(matches);
    return index < 0 ? undefined : this.list.splice(index, 1)[0];
  }
}

function wishOf(order: WireOrder, hero: SelfHeroHudDetail | undefined): ShopWish | undefined {
  switch (order.type) {
    case WireCommandType.Buy: {
      const item = getItemByNumericId(order.itemId);
      // The price for this hero can differ from the list price, which serves if the hero is
      // unknown. An unknown item counts as 0.
      const expectedCost = item && hero ? priceForHero(item, hero) : (item?.cost ?? 0);
      return { kind: 'buy', itemId: item?.id, itemNumId: order.itemId, expectedCost };
    }
    case WireCommandType.BuyWard: {
      const itemId = WARD_ITEMS[order.wardKind] ?? '';
      const expectedCost = getItemDef(itemId)?.cost ?? 0;
      return { kind: 'buy', itemId, itemNumId: getItemNumericId(itemId), expectedCost };
    }
    case WireCommandType.Sell: {
      // The order names just the slot, so the item is looked up now, before the bag changes.
      const itemNumId = hero?.items[order.invSlot] ?? 0;
      return { kind: 'sell', itemId: getItemByNumericId(itemNumId)?.id, itemNumId, invSlot: order.invSlot };
    }
    case WireCommandType.Undo:
      return { kind: 'undo' };
    case WireCommandType.SwapItem:
      return { kind: 'swap', slotA: order.slotA, slotB: order.slotB };
    // Tells `remember` that this is no shop order.
    default:
      return undefined;
  }
}
