/*
 * Frees a bag slot for the next planned purchase by trying one sacrifice after another, and stops
 * at the first that succeeds. Each attempt looks up a slot in the hero's inventory and hands the
 * world a command, so success means that the world accepted it, not that the bag was counted
 * again. The pass carries the hero, the plan and the progress that the attempts share.
 */
import { countFreeSlots, type ShoppingPass } from '#core/bots/behaviours/economy/shopping-pass';
import { itemBuildsInto, StarterItemIds } from '#core/bots/behaviours/toolkit/item-choice';
import { getItemDef } from '#core/content/catalogs/item-catalog';
import { FIRST_ITEM_SLOT } from '#core/model/unit-command';

/** Room in a full bag. */

const WARD_SALE_GOLD = 600;
const SINGLE_ITEM_SEC = 660;

/** Empties a slot for the planned item at the position; what the hero needs least goes first. */
export function makeRoom(pass: ShoppingPass, position: number): boolean {
  // A restricted pass or a bag with room ends here, before anything is used up.
  const { hero, restricted } = pass;
  if (restricted || countFreeSlots(hero) > 0) return false;
  // The order matters: `||` stops at the first success, so a starter item goes only when the other
  // three fail.
  return drinkPotion(pass) || sellLeftover(pass, position) || sellWards(pass) || sellStarter(pass, position);
}

function drinkPotion({ world, hero }: ShoppingPass): boolean {
  const slot = hero.inventory.findIndex((held) => held?.itemId === 'c_hp' || held?.itemId === 'c_mp');
  // A dead hero skips the potion and goes on to the sales.
  if (slot < 0 || !hero.alive) return false;
  // Using an item counts slots from `FIRST_ITEM_SLOT`, while selling takes the bare inventory
  // index.
  return world.applyUnitCommand(hero, { type: 'UseItem', slot: FIRST_ITEM_SLOT + slot }).ok;
}

const LEFTOVER_COST = 2000;

/** A cheap item that no longer leads anywhere. */
function sellLeftover(pass: ShoppingPass, position: number): boolean {
  const { hero, plan, targetCount } = pass;
  // Items before the position don't protect their parts; only what is still to be bought does.
  const ahead = plan.items.slice(position, targetCount);
  return sell(
    pass,
    hero.inventory.findIndex((held) => {
      const item = held && getItemDef(held.itemId);
      // An item of exactly 2000 gold is kept.
      if (!item || item.category === 'consumable' || item.cost >= LEFTOVER_COST) return false;
      if (item.limitGroup === 'boots' || StarterItemIds.has(item.id)) return false;
      if (item.id === 'i_sup1' || item.id === 'i_sup2') return false;
      return !ahead.some((planned) => planned === item.id || itemBuildsInto(item.id, planned));
    }),
  );
}

function sellWards(pass: ShoppingPass): boolean {
  const { hero } = pass;
  if (hero.gold < WARD_SALE_GOLD) return false;
  const slot = hero.inventory.findIndex((held) => held?.itemId === 'c_vward');
  // The shop takes them back one by one.
  while (slot >= 0 && hero.inventory[slot]) if (!sell(pass, slot)) return false;
  // Without wards the index is -1, the loop never runs and the next attempt gets its turn.
  return slot >= 0;
}

function sellStarter(pass: ShoppingPass, position: number): boolean {
  const { world, hero, plan, completed } = pass;
  // At 659 seconds two completed items are needed, from 660 on one is enough.
  if (completed < (world.timeSec >= SINGLE_ITEM_SEC ? 1 : 2)) return false;
  const wanted = plan.items[position]!;
  return sell(
    pass,
    hero.inventory.findIndex(
      (held) => held && StarterItemIds.has(held.itemId) && !itemBuildsInto(held.itemId, wanted),
    ),
  );
}

function sell({ world, hero }: ShoppingPass, invSlot: number): boolean {
  return invSlot >= 0 && world.applyUnitCommand(hero, { type: 'Sell', invSlot }).ok;
}
