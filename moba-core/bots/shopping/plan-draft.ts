import { itemBuildsInto, StarterItemIds } from '#core/bots/shopping/item-choice';
import { getItemDef } from '#core/catalogs/item-catalog';
import { holdsItem } from '#core/combat/unit-loadout';
import type { Unit } from '#core/model/unit';

/** A build plan while it is being adapted to the enemy. */
export class PlanDraft {
  readonly swappedItems = new Set<string>();
  private readonly replaced = new Set<number>();

  constructor(
    private readonly hero: Unit,
    readonly items: string[],
    private slotsLeft: number,
  ) {}

  isReplaced(index: number): boolean {
    return this.replaced.has(index);
  }

  /** Replaces the item at a position, unless the hero has already started to buy it. */
  place(index: number, itemId: string | undefined): void {
    const { items } = this;
    if (this.slotsLeft <= 0 || !itemId || !getItemDef(itemId) || items.includes(itemId)) return;
    const displaced = items[index];
    if (displaced === undefined || this.isCovered(index)) return;
    // Only one item of a group can be bought, so another one of the same group is removed from the plan.
    const rival = this.findRival(itemId, index);
    if (rival >= 0 && this.isCovered(rival)) return;
    if (rival >= 0) items[rival] = displaced;
    items[index] = itemId;
    this.swappedItems.add(itemId);
    this.replaced.add(index);
    this.slotsLeft--;
  }

  /** Moves an item forward to the position, or adds it there. */
  promote(index: number, itemId: string): void {
    const { items } = this;
    if (!getItemDef(itemId) || index >= items.length) return;
    const isTaken = this.isReplaced(index) || this.isCovered(index);
    const at = items.indexOf(itemId);
    if (at < 0) {
      if (!isTaken) this.place(index, itemId);
      else if (index === 3 || index === 4) this.place(index + 1, itemId);
    } else if (at > index && !isTaken) {
      items[at] = items[index]!;
      items[index] = itemId;
      this.swappedItems.add(itemId);
      this.replaced.add(index);
    }
  }

  /** Replaces an item that is no longer suitable. */
  exchange(itemId: string, betterId: string): void {
    const at = this.items.indexOf(itemId);
    if (at < 0 || this.items.includes(betterId) || this.findRival(betterId, at) >= 0) return;
    this.items[at] = betterId;
    this.swappedItems.add(betterId);
  }

  /** Whether the hero owns the item at the position, or a part of it. */
  private isCovered(index: number): boolean {
    const itemId = this.items[index];
    if (itemId === undefined) return false;
    const { inventory } = this.hero;
    if (getItemDef(itemId)?.limitGroup === 'boots' && ownsFinishedBoots(this.hero)) return true;
    if (holdsItem(this.hero, itemId)) return true;
    return inventory.some(
      (held) =>
        held &&
        held.itemId !== 'i_boots' &&
        !StarterItemIds.has(held.itemId) &&
        itemBuildsInto(held.itemId, itemId),
    );
  }

  private findRival(itemId: string, except: number): number {
    const group = getItemDef(itemId)?.limitGroup;
    if (!group) return -1;
    return this.items.findIndex((other, at) => at !== except && getItemDef(other)?.limitGroup === group);
  }
}

export function ownsFinishedBoots({ inventory }: Unit): boolean {
  return inventory.some((held) => held && (getItemDef(held.itemId)?.bootTier ?? 0) >= 2);
}
