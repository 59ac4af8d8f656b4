import { getItemByNumericId } from '#core/content/catalogs/item-catalog';
import { INVENTORY_SLOT_COUNT, type ItemDefinition } from '#core/model/items';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** Gold (if known to the viewer) plus the value of all items the hero carries. */
export function netWorthOf({ gold, items }: Pick<InterpolatedUnit, 'gold' | 'items'>): number {
  return bagOf(items).reduce((sum, { cost }) => sum + cost, Math.round(gold));
}

export function computeTeamNetWorth(heroes: readonly InterpolatedUnit[]): {
  blueGold: number;
  redGold: number;
} {
  const worth = { blueGold: 0, redGold: 0 };
  for (const hero of heroes) if (hero.team !== 'neutral') worth[`${hero.team}Gold`] += netWorthOf(hero);
  return worth;
}

export function bagOf(numericIds: readonly number[]): ItemDefinition[] {
  return numericIds.slice(0, INVENTORY_SLOT_COUNT).flatMap((id) => getItemByNumericId(id) ?? []);
}
