/*
 * Checks which net worth is assumed for heroes whose items give no usable information.
 */
import { expect, test } from 'vitest';
import { getItemDef, getItemNumericId } from '#core/catalogs/item-catalog';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { netWorthAmong } from '#shared/view/net-worth';

test('neither an unseen enemy nor an empty bag counts as poor', () => {
  const heroWith = (items: string[], visible = true) =>
    ({
      team: visible ? 'blue' : 'red',
      visible,
      gold: 0,
      items: items.map(getItemNumericId),
    }) as InterpolatedUnit;
  const heroes = [heroWith(['i_boots']), heroWith([]), heroWith([], false)];
  const boots = getItemDef('i_boots')!.cost;
  // Only the boots count: averaging in the empty bag would give half their cost instead.
  expect(heroes.map(netWorthAmong(heroes))).toEqual([boots, boots, boots]);
});
