/*
 * Answers questions about items for the rest of the shopping code: which one to start with,
 * whether one is part of another, and how many finished ones a bag holds. The functions keep no
 * state between calls.
 */
import { getItemDef } from '#core/catalogs/item-catalog';
import { hasSmite } from '#core/content/items/shop';
import { laneStarterOf } from '#core/heroes/profiles/bot-hero-profiles';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Items that count as starting items. */
export const StarterItemIds: ReadonlySet<string> = new Set([
  'i_doran_blade',
  'i_doran_ring',
  'i_doran_shield',
  'i_dark_seal',
  'i_long',
  'i_amp',
  'i_cloth',
  'i_jg',
]);

export function pickStarterItem({ map }: World, hero: Unit, role: SeatRole): string {
  if (map.camps.length > 0) {
    if (role === 'jungle' && hasSmite(hero)) return 'i_jg';
    if (role === 'support' && !hasSmite(hero) && !hero.soldQuestItemLocked) return 'i_sup1';
  }
  return laneStarterOf(hero.heroId ?? '');
}

/** Whether the component is part of the item, directly or through another component. */
export function itemBuildsInto(componentId: string, itemId: string): boolean {
  // Walks down the recipe, so recipes must not contain a cycle. An unknown item has no parts, and
  // an item does not build into itself.
  const parts = getItemDef(itemId)?.from ?? [];
  return parts.some((part) => part === componentId || itemBuildsInto(componentId, part));
}

export function countCompletedItems({ inventory }: Unit): number {
  let count = 0;
  for (const held of inventory) {
    const item = held && getItemDef(held.itemId);
    // `i_sup2` is named because it counts whatever its category.
    if (item && (item.category === 'legendary' || item.bootTier === 2 || item.id === 'i_sup2')) count++;
  }
  return count;
}
