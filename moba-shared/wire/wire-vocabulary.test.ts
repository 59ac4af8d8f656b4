import { expect, it } from 'vitest';
import { ITEM_CATALOG } from '#core/content/catalogs/item-catalog';
import { BUFF_ICON_CATALOG } from '#core/content/catalogs/status-icons';
import { fnv1a32 } from '#core/kernel/hashing';
import * as idTables from '#shared/wire/id-tables';
import { DRAGON_WIRE_IDS, MONSTER_WIRE_IDS } from '#shared/wire/template-ids';
import { MONSTER_TEMPLATE_VISUALS } from '#shared/wire/template-visuals';
import * as wireEnums from '#shared/wire/wire-enums';

/**
 * Game servers and stored replays use these numbers. If this test fails, correct the change, not the test:
 * new numbers may only be added at the end.
 */
it('never changes a number that others share', () => {
  const casts = Array.from({ length: 256 }, (_, wireId) => idTables.castIdFromWire(wireId));
  expect({
    enums: fingerprint(tablesOf(wireEnums)),
    idTables: fingerprint(tablesOf(idTables)),
    casts: fingerprint(casts),
    items: fingerprint(ITEM_CATALOG.slice(0, 104).map(({ id }) => id)),
    buffs: fingerprint(BUFF_ICON_CATALOG.slice(0, 119).map(({ iconId, key }) => [iconId, key])),
  }).toEqual({
    enums: '416c3175',
    idTables: '466043bc',
    casts: 'b39d7bf1',
    items: '13844602',
    buffs: '4618830e',
  });
});

it('shows each monster as itself', () => {
  const { dragon: _anyDragon, ...others } = MONSTER_WIRE_IDS;
  const numbers = Object.values({ ...others, ...DRAGON_WIRE_IDS });
  expect(new Set(numbers).size).toBe(numbers.length);
  expect(numbers.filter((number) => !MONSTER_TEMPLATE_VISUALS[number])).toEqual([]);
});

function tablesOf(module: object): unknown {
  return Object.entries(module).filter(([, value]) => typeof value !== 'function');
}

function fingerprint(table: unknown): string {
  const text = JSON.stringify(table, (_, value) => (value instanceof Map ? [...value] : value));
  return fnv1a32(text).toString(16);
}
