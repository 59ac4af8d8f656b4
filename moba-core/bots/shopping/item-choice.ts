import { getItemDef } from '#core/catalogs/item-catalog';
import { questItemFor } from '#core/content/items/purchase-rules';
import { buyerTraitsOf } from '#core/content/items/shop';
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
  const hasQuests = map.camps.length > 0;
  const questItem = hasQuests && questItemFor({ ...buyerTraitsOf(hero), isSupport: role === 'support' });
  return questItem || laneStarterOf(hero.heroId ?? '');
}

/** Whether the component is part of the item, directly or through another component. */
export function itemBuildsInto(componentId: string, itemId: string): boolean {
  const parts = getItemDef(itemId)?.from ?? [];
  return parts.some((part) => part === componentId || itemBuildsInto(componentId, part));
}

export function countCompletedItems({ inventory }: Unit): number {
  let count = 0;
  for (const held of inventory) {
    const item = held && getItemDef(held.itemId);
    if (item && (item.category === 'legendary' || item.bootTier === 2 || item.id === 'i_sup2')) count++;
  }
  return count;
}
