import { getItemByNumericId } from '#core/catalogs/item-catalog';
import type { PlayTeam } from '#core/model/basics';
import { INVENTORY_SLOT_COUNT, type ItemDefinition } from '#core/model/items';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** Gold (if known to the viewer) plus the value of all items the hero carries. */
function netWorthOf({ gold, items }: Pick<InterpolatedUnit, 'gold' | 'items'>): number {
  return bagOf(items).reduce((sum, { cost }) => sum + cost, Math.round(gold));
}

/** Players do not know how much gold their enemies carry, and neither do their own replays. */
export function knowsGoldOf(heroes: readonly InterpolatedUnit[]): boolean {
  const hidesGold = (side: PlayTeam) => {
    const ofSide = heroes.filter(({ team }) => team === side);
    return ofSide.length > 0 && ofSide.every(({ gold }) => gold === 0);
  };
  return !hidesGold('blue') && !hidesGold('red');
}

/**
 * Returns a measure of wealth that treats all these heroes alike. If the gold of one team is unknown, only the
 * items count, and whoever is not known to have any yet is taken for average, because nobody leaves the fountain
 * with nothing.
 */
export function netWorthAmong(heroes: readonly InterpolatedUnit[]): (hero: InterpolatedUnit) => number {
  const knowsGold = knowsGoldOf(heroes);
  const worthOf = ({ gold, items }: InterpolatedUnit) => netWorthOf({ gold: knowsGold ? gold : 0, items });
  const isKnown = ({ visible, items }: InterpolatedUnit) => (knowsGold && visible) || bagOf(items).length > 0;
  const known = heroes.filter(isKnown);
  const average = Math.round(known.reduce((sum, hero) => sum + worthOf(hero), 0) / Math.max(1, known.length));
  return (hero) => (isKnown(hero) ? worthOf(hero) : average);
}

export function computeTeamNetWorth(heroes: readonly InterpolatedUnit[]): {
  blueGold: number;
  redGold: number;
} {
  const worthOf = netWorthAmong(heroes);
  const worth = { blueGold: 0, redGold: 0 };
  for (const hero of heroes) if (hero.team !== 'neutral') worth[`${hero.team}Gold`] += worthOf(hero);
  return worth;
}

export function bagOf(numericIds: readonly number[]): ItemDefinition[] {
  return numericIds.slice(0, INVENTORY_SLOT_COUNT).flatMap((id) => getItemByNumericId(id) ?? []);
}
