/*
 * Passes the player's trades, presets and spell choices to the world, which decides whether they
 * are allowed. The outcome goes through `keepIf`, which plays the sound, publishes and saves only
 * after a success, and lets the caller explain a refusal. Saving a preset goes its own way,
 * without the sound.
 */
import { confirmChange, keepChange } from '#adventure/open-world/actions/changes';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { getItemDef } from '#core/catalogs/item-catalog';
import { withSpell } from '#shared/lobby/mode-spells';
import { translate } from '#shared/text/translate';
import { formatNumber, plural } from '#ui/language/amounts';

/* Changes to the hero's build. Items can only be traded at the region's spawn point. */

export function buyEquipment(open: OpenWorld, itemId: string): void {
  keepIf(open, open.world.buyMobaEquipment(itemId).ok);
}

export function sellEquipment(open: OpenWorld, slot: number): void {
  // The name has to be read before the sale, while the item is still in its slot. Without a
  // definition the name is empty, and without an English name the Chinese one is used.
  const { name = '', nameEn = name } = getItemDef(open.world.player.items[slot] ?? '') ?? {};
  const { ok, refund } = open.world.sellMobaEquipment(slot);
  // On phones, nothing else tells that a press sells.
  if (keepIf(open, ok))
    open.notice(
      `已出售${name} +${refund}G，可撤销`,
      `Sold ${nameEn} for ${formatNumber(refund)}G. Undo brings it back.`,
    );
  else if (open.world.isInShopZone()) open.notice('该物品不可出售', "This can't be sold");
  else open.notice('回到补给圈内方可出售', 'Sell inside the circle where heroes arrive');
}

export function undoTrade(open: OpenWorld): void {
  keepIf(open, open.world.undoMobaEquipment().ok);
}

export function applyPreset(open: OpenWorld, index: number): void {
  // A purchase may be partial: anything bought counts as success, even if a refusal stopped the
  // rest. With nothing bought, no refusal means that nothing was missing, and otherwise the reason
  // is told.
  const { bought, spent, refusal } = open.world.applyPresetSmartBuy(index);
  if (keepIf(open, bought.length > 0))
    open.notice(
      `⚡ 智能购入 ${bought.length} 件装备 (-${spent}G)`,
      `Smart-bought ${plural(bought.length, 'item')}`,
    );
  else if (!refusal) open.notice('方案中的装备已齐', 'You have all of these items');
  else if (refusal.reason === 'not_enough_gold')
    open.notice('当前金币不足以购买方案中的下件散件/成装', 'Not enough gold for next preset item');
  else open.notice(refusal.reasonZh, translate(refusal.reasonZh));
}

/** Saves the hero's items as a preset. */
export function keepPreset(open: OpenWorld, index: number): void {
  if (!open.world.saveCustomPreset(index)) {
    open.notice('行囊为空，请先购置装备', 'Your bag is empty: buy an item first');
    return;
  }
  keepChange(open);
  open.notice('方案已存为当前装备', 'The preset now holds your items');
}

export function chooseSpell(open: OpenWorld, slot: number, spellId: string): void {
  const { world } = open;
  // `withSpell` supplies the full set of spells with the chosen one in `slot`, as the world judges
  // the spells together, not one by one.
  if (!keepIf(open, world.setSummonerSpells(...withSpell(world.player.spells, slot, spellId))))
    open.notice('当前装备不容此仙术', "Your items don't go with this spell");
}

/**
 * Hands `isDone` back unchanged, so that callers can keep a change and choose their notice in one
 * condition.
 */
function keepIf(open: OpenWorld, isDone: boolean): boolean {
  if (isDone) confirmChange(open);
  return isDone;
}
