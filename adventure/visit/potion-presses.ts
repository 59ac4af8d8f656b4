import { getItemDef } from '#core/catalogs/item-catalog';
import { ItemPresses } from '#shared/input/item-presses';

/** Sees to it that a double press on a potion drinks one, not two. */
export class PotionPresses {
  private readonly presses = new ItemPresses();

  /** Whether a press on an inventory slot counts. */
  counts(slot: number, items: readonly (string | null)[], nowMs: number): boolean {
    const isUsedUp = getItemDef(items[slot] ?? '')?.category === 'consumable';
    return this.presses.counts(slot, isUsedUp, nowMs);
  }
}
