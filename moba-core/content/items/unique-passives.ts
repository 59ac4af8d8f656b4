import { collectUniquePassives } from '#core/combat/stat-sources';
import { getItemDef } from '#core/content/catalogs/item-catalog';
import type { Unit } from '#core/model/unit';

/**
 * The unique item passives that are in force on the unit. While its stats are clean this is the set
 * of the last recomputation; callers must not change it. Else it is `scratch`, by default a set of its
 * own: hooks nest, and an outer one may still be reading.
 */
export function resolveActiveUniquePassives(
  unit: Unit,
  scratch: Set<string> = new Set(),
): ReadonlySet<string> {
  if (!unit.dirtyStats && unit.activeUniquePassives) return unit.activeUniquePassives;
  collectUniquePassives(unit.inventory, scratch);
  return scratch;
}

/** How many held items carry a stacking passive. */
export function countItemPassive(unit: Unit, passiveId: string): number {
  let count = 0;
  const { inventory } = unit;
  for (let i = 0; i < inventory.length; i++) {
    const slot = inventory[i];
    if (slot && getItemDef(slot.itemId)?.passives?.includes(passiveId)) count++;
  }
  return count;
}
