import { isReady } from '#core/bots/spells/loadout-slots';
import { holdsPioneerEye } from '#core/jungle/epic/siege-pioneer';
import type { InventoryItem } from '#core/model/items';
import type { Unit } from '#core/model/unit';
import { FIRST_ITEM_SLOT, TRINKET_SLOT } from '#core/model/unit-command';
import type { World } from '#core/model/world-api';

/** Items for placing wards and sweeping. Slots are those of "UseItem"; -1 if none is ready. */

/** Uses wards of the support item before those of the trinket. */
export function stealthWardSlot(world: World, hero: Unit): number {
  const index = hero.inventory.findIndex(
    (item) => (item?.itemId === 'i_sup1' || item?.itemId === 'i_sup2') && hasCharge(item),
  );
  if (index >= 0) return FIRST_ITEM_SLOT + index;
  const trinket = usableTrinket(world, hero);
  return trinket?.itemId === 't_yellow' && hasCharge(trinket) ? TRINKET_SLOT : -1;
}

function hasCharge(item: InventoryItem): boolean {
  return isReady(item) && (item.charges ?? 0) > 0;
}

export function hasReadyTrinket(world: World, hero: Unit, itemId: 't_red' | 't_blue'): boolean {
  const trinket = usableTrinket(world, hero);
  return trinket?.itemId === itemId && isReady(trinket);
}

/**
 * A pioneer eye replaces the trinket: using that slot for a ward would summon the pioneer far from any
 * turret.
 */
function usableTrinket({ timeSec }: World, hero: Unit): Unit['trinket'] {
  return holdsPioneerEye(hero, timeSec) ? null : hero.trinket;
}

export function placeWard(world: World, hero: Unit, slot: number, x: number, y: number): boolean {
  return world.applyUnitCommand(hero, { type: 'UseItem', slot, x, y }).ok;
}

export function sweep(world: World, hero: Unit): boolean {
  return world.applyUnitCommand(hero, { type: 'UseItem', slot: TRINKET_SLOT }).ok;
}
