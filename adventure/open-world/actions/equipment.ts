import type { OpenWorld } from '#adventure/open-world/open-world';
import type { ShopAdapter } from '#adventure/stage/arena/stage-shop.tsx';
import type { ShopOrder } from '#adventure/stage/run/input-trace';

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
    presets: world.getActiveHeroChar().presets.map(({ name }) => name),
    onApplyPreset: (index) => applyPreset(open, index),
  };
}

function applyPreset(open: OpenWorld, index: number): void {
  const { bought, spent } = open.world.applyPresetSmartBuy(index);
  if (bought.length === 0) {
    open.notice('当前金币不足以购买方案中的下件散件/成装', 'Not enough gold for next preset item');
    return;
  }
  keepTrade(open);
  open.notice(`⚡ 智能购入 ${bought.length} 件装备 (-${spent}G)`, `Smart-bought ${bought.length} items`);
}

function trade(open: OpenWorld, { buyItemId, sellItemSlot, undoPurchase }: ShopOrder): void {
  const { world } = open;
  const isDone =
    (buyItemId !== undefined && world.buyMobaEquipment(buyItemId).ok) ||
    (sellItemSlot !== undefined && world.sellMobaEquipment(sellItemSlot).ok) ||
    (undoPurchase === true && world.undoMobaEquipment().ok);
  if (isDone) keepTrade(open);
}

function keepTrade(open: OpenWorld): void {
  open.audio?.playBuy();
  open.link.syncBuild();
  open.publish();
  open.save();
}
