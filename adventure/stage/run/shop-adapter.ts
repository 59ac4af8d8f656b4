import type { ShopOrder } from '#adventure/stage/run/input-trace';
import type { StageRun } from '#adventure/stage/run/stage-run';
import type { ItemQuote } from '#core/sessions/pve-combat-session';

/** Hides from the shop whether it stands in the open world or in a stage. */
export interface ShopAdapter {
  items: readonly (string | null)[];
  itemStacks: readonly number[];
  /** What each slot sells for; 0 if nothing. */
  itemRefunds: readonly number[];
  gold: number;
  canUndo: boolean;
  shopZone: boolean;
  message?: string;
  /** Opens further settings of the hero's build. */
  extra?: () => void;
  /** Only set together with the next function. */
  recommend?: () => void;
  upgrade?: () => void;
  quote(itemId: string): ItemQuote;
  trade(order: ShopOrder): void;
}

/** A trade is part of the run's recorded input, so `trade` hands it to the next step. */
export function createStageShopAdapter(run: StageRun, trade: ShopAdapter['trade']): ShopAdapter {
  const { items, gold, canUndo, inShopZone, shopMessageZh } = run.player;
  return {
    items,
    itemStacks: run.itemStacks,
    itemRefunds: run.itemRefunds,
    gold,
    canUndo,
    trade,
    shopZone: inShopZone,
    message: shopMessageZh,
    quote: (itemId) => run.quoteItem(itemId),
  };
}
