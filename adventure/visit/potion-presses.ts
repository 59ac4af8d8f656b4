import { getItemDef } from '#core/catalogs/item-catalog';
import { DOUBLE_PRESS_MS } from '#shared/input/item-presses';

/** Sees to it that a double press on a potion drinks one, not two. */
export class PotionPresses {
  private slot = -1;
  private untilMs = -Infinity;

  /** Whether a press on an inventory slot counts. */
  counts(slot: number, items: readonly (string | null)[], nowMs: number): boolean {
    if (getItemDef(items[slot] ?? '')?.category !== 'consumable') return true;
    if (slot === this.slot && nowMs < this.untilMs) return false;
    this.slot = slot;
    this.untilMs = nowMs + DOUBLE_PRESS_MS;
    return true;
  }
}
