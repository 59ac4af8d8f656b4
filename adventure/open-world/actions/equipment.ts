import type { OpenWorld } from '#adventure/open-world/open-world';
import type { ShopOrder } from '#adventure/stage/arena/arena-controls';
import type { ShopAdapter } from '#adventure/stage/arena/stage-shop.tsx';

/** The item shop of a match, where heroes arrive. */
export function createWorldShopAdapter(open: OpenWorld): ShopAdapter {
  const { world } = open;
  const { heroId, items, gold } = world.player;
  return {
    ...{ heroId, items, gold },
    canUndo: world.canUndoMobaEquipment(),
    shopZone: world.isInShopZone(),
    message: '',
    quote(itemId) {
      const { ok, cost, reasonZh } = world.quoteMobaEquipment(itemId);
      return { canBuy: ok, cost, reasonZh };
    },
    trade: (order) => trade(open, order),
  };
}

function trade(open: OpenWorld, { buyItemId, sellItemSlot, undoPurchase }: ShopOrder): void {
  const { world } = open;
  const isDone =
    (buyItemId !== undefined && world.buyMobaEquipment(buyItemId).ok) ||
    (sellItemSlot !== undefined && world.sellMobaEquipment(sellItemSlot).ok) ||
    (undoPurchase === true && world.undoMobaEquipment().ok);
  if (!isDone) return;
  open.audio?.playBuy();
  open.link.syncBuild();
  open.publish();
  open.save();
}
