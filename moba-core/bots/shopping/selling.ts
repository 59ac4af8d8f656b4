import { itemBuildsInto, StarterItemIds } from '#core/bots/shopping/item-choice';
import { countFreeSlots, type ShoppingPass } from '#core/bots/shopping/shopping-pass';
import { getItemDef } from '#core/catalogs/item-catalog';
import { FIRST_ITEM_SLOT } from '#core/model/unit-command';

/** Makes room in a full bag. */

const WARD_SALE_GOLD = 600;
const SINGLE_ITEM_SEC = 660;

/**
 * Frees a slot for the planned item at the position by removing the least useful item. A potion is only drunk
 * for something affordable. Otherwise it would be bought again, drunk again, and so on.
 */
export function makeRoom(pass: ShoppingPass, position: number, isAffordable: boolean): boolean {
  const { hero, restricted } = pass;
  if (restricted || countFreeSlots(hero) > 0) return false;
  if (isAffordable && drinkPotion(pass)) return true;
  return sellLeftover(pass, position) || sellWards(pass) || sellStarter(pass, position);
}

function drinkPotion({ world, hero }: ShoppingPass): boolean {
  const slot = hero.inventory.findIndex((held) => held?.itemId === 'c_hp' || held?.itemId === 'c_mp');
  if (slot < 0 || !hero.alive) return false;
  return world.applyUnitCommand(hero, { type: 'UseItem', slot: FIRST_ITEM_SLOT + slot }).ok;
}

const LEFTOVER_COST = 2000;

/** Sells a cheap item that is not part of any planned one. */
function sellLeftover(pass: ShoppingPass, position: number): boolean {
  const { hero, plan, targetCount } = pass;
  const ahead = plan.items.slice(position, targetCount);
  return sell(
    pass,
    hero.inventory.findIndex((held) => {
      const item = held && getItemDef(held.itemId);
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
  // The shop takes back only one at a time.
  while (slot >= 0 && hero.inventory[slot]) if (!sell(pass, slot)) return false;
  return slot >= 0;
}

function sellStarter(pass: ShoppingPass, position: number): boolean {
  const { world, hero, plan, completed } = pass;
  if (completed < (world.timeSec >= SINGLE_ITEM_SEC ? 1 : 2)) return false;
  const wanted = plan.items[position]!;
  return sell(
    pass,
    hero.inventory.findIndex((held) => held && isStarterBeside(held.itemId, wanted)),
  );
}

function isStarterBeside(itemId: string, wantedId: string): boolean {
  return StarterItemIds.has(itemId) && !itemBuildsInto(itemId, wantedId);
}

function sell(pass: ShoppingPass, invSlot: number): boolean {
  const { world, hero } = pass;
  return invSlot >= 0 && world.applyUnitCommand(hero, { type: 'Sell', invSlot }).ok;
}
