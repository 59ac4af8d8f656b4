import { getItemByNumericId } from '#core/content/catalogs/item-catalog';
import type { PlayTeam } from '#core/model/basics';
import { INVENTORY_SLOT_COUNT, type ItemDefinition } from '#core/model/items';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** Gold (if known to the viewer) plus the value of all items the hero carries. */
export function netWorthOf({ gold, items }: Pick<InterpolatedUnit, 'gold' | 'items'>): number {
  return bagOf(items).reduce((sum, { cost }) => sum + cost, Math.round(gold));
}

/** What players see of a match, and so their film of it, lacks their enemies' purses: then only items are compared. */
export function computeTeamNetWorth(heroes: readonly InterpolatedUnit[]): {
  blueGold: number;
  redGold: number;
} {
  const hidesPurses = (side: PlayTeam) => {
    const purses = heroes.flatMap(({ team, gold }) => (team === side ? gold : []));
    return purses.length > 0 && purses.every((gold) => gold === 0);
  };
  const knowsPurses = !hidesPurses('blue') && !hidesPurses('red');
  const worth = { blueGold: 0, redGold: 0 };
  for (const { team, gold, items } of heroes)
    if (team !== 'neutral') worth[`${team}Gold`] += netWorthOf({ gold: knowsPurses ? gold : 0, items });
  return worth;
}

export function bagOf(numericIds: readonly number[]): ItemDefinition[] {
  return numericIds.slice(0, INVENTORY_SLOT_COUNT).flatMap((id) => getItemByNumericId(id) ?? []);
}
