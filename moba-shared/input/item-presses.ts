import { getItemByNumericId } from '#core/catalogs/item-catalog';
import { FIRST_ITEM_SLOT, TRINKET_SLOT } from '#core/model/unit-command';
import { isPioneerEyeHeld, type SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/** A second press this soon after the first was not meant for what it would find there. */
export const DOUBLE_PRESS_MS = 400;

/** Sees to it that a double press uses one potion or ward, not two. */
export class ItemPresses {
  private slot = -1;
  private untilMs = -Infinity;

  /** Whether a press on an item slot counts. `isUsedUp` tells whether a use costs what the slot holds. */
  counts(slot: number, isUsedUp: boolean, nowMs: number): boolean {
    if (slot === this.slot && nowMs < this.untilMs) return false;
    if (isUsedUp) {
      this.slot = slot;
      this.untilMs = nowMs + DOUBLE_PRESS_MS;
    }
    return true;
  }

  /** After a refusal, the next press counts again. */
  forget(): void {
    this.untilMs = -Infinity;
  }
}

/** Whether a use takes away what the slot holds: a potion, a bought ward, or the pioneer's eye before the trinket. */
export function isUsedUpBy(self: SelfHeroHudDetail | undefined, slot: number): boolean {
  if (slot === TRINKET_SLOT) return isPioneerEyeHeld(self);
  return getItemByNumericId(self?.items[slot - FIRST_ITEM_SLOT] ?? 0)?.category === 'consumable';
}
