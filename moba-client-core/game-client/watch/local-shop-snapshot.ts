/*
 * Copies the parts of a hero's HUD detail that purchases affect, so that two moments can be
 * compared. After take() has filled a snapshot, holdsTheSameAs() compares the inventory, and
 * hasDrunkElixir() looks for an elixir that left no trace there. The latter needs an older
 * snapshot and the pending orders.
 */
import type {
  PendingShopCommand,
  PendingShopCommands,
} from '#client/game-client/orders/pending-shop-commands';
import { isElixirBuff } from '#core/content/items/elixirs';
import { BAG_SLOTS, TRINKET_INDEX } from '#core/model/items';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

const CHEAPEST_ELIXIR = 300;

/**
 * Everything about a hero that a purchase can change, in one frame. The record is reused, so nothing is
 * allocated.
 */
export class LocalShopSnapshot {
  entityId: number | undefined;
  gold = 0;
  undoDepth = 0;
  inShopZone = false;
  elixirCount = 0;
  /** Numeric item ids; 0 for an empty slot. */
  readonly items: number[] = [];
  readonly enchants: (string | undefined)[] = [];
  readonly stacks: number[] = [];

  take(detail: SelfHeroHudDetail): void {
    const { items, itemSlotEnchants, itemSlotBadges, buffs } = detail;
    this.entityId = detail.entityId;
    this.gold = detail.gold;
    this.undoDepth = detail.undoDepth;
    this.inShopZone = detail.inShopZone;
    // The record is reused, so the count has to start again from 0.
    this.elixirCount = 0;
    if (buffs) for (const buff of buffs) if (isElixirBuff(buff)) this.elixirCount++;
    for (const slot of BAG_SLOTS) {
      const badge = itemSlotBadges?.[slot];
      this.items[slot] = items[slot] ?? 0;
      this.enchants[slot] = itemSlotEnchants?.[slot] ?? undefined;
      // An empty slot counts 0 and a filled one at least 1. Only a badge of stacks can raise that,
      // so a stack badge of 3 gives 3.
      this.stacks[slot] = items[slot] ? Math.max(1, badge?.kind === 'stacks' ? badge.value : 1) : 0;
    }
    this.items[TRINKET_INDEX] = items[TRINKET_INDEX] ?? 0;
  }

  /**
   * Compares only the inventory. Gold, undo depth and elixirs may differ, and the trinket is
   * compared by its id alone.
   */
  holdsTheSameAs({ items, enchants, stacks }: LocalShopSnapshot): boolean {
    for (const slot of BAG_SLOTS) {
      if (
        items[slot] !== this.items[slot] ||
        enchants[slot] !== this.enchants[slot] ||
        stacks[slot] !== this.stacks[slot]
      )
        return false;
    }
    return items[TRINKET_INDEX] === this.items[TRINKET_INDEX];
  }

  /** An elixir used when it is bought never appears in the inventory. */
  hasDrunkElixir(before: LocalShopSnapshot, pending: PendingShopCommands): boolean {
    // Gold falling from 850 to 350 is a sign, but other purchases cost as much. Therefore an
    // elixir order must also be pending.
    const hasSigns =
      this.elixirCount > before.elixirCount || Math.round(before.gold - this.gold) >= CHEAPEST_ELIXIR;
    return hasSigns && pending.list.some(isElixirOrder);
  }
}

export function isElixirOrder({ kind, itemId }: PendingShopCommand): boolean {
  return kind === 'buy' && itemId?.startsWith('c_el_') === true;
}
