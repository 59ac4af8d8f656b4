import { getItemDef } from '#core/catalogs/item-catalog';
import { collectUniquePassives } from '#core/combat/stat-sources';
import type { Unit } from '#core/model/unit';

/**
 * The unique item passives in effect on the unit. While the stats are up to date this is the set from the
 * last recomputation, which callers must not change. Otherwise `scratch` is filled; by default that is a
 * new set, because nested hooks may still be reading the outer one.
 */
export function resolveActiveUniquePassives(
  unit: Unit,
  scratch: Set<string> = new Set(),
): ReadonlySet<string> {
  if (!unit.dirtyStats && unit.activeUniquePassives) return unit.activeUniquePassives;
  collectUniquePassives(unit.inventory, scratch);
  return scratch;
}

/** How many held items have this stacking passive. */
export function countItemPassive(unit: Unit, passiveId: string): number {
  let count = 0;
  const { inventory } = unit;
  for (let i = 0; i < inventory.length; i++) {
    const slot = inventory[i];
    if (slot && getItemDef(slot.itemId)?.passives?.includes(passiveId)) count++;
  }
  return count;
}
