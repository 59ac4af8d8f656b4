/*
 * Protects the numbers shared over the network: the recorded ones must still exist unchanged, and
 * the monster ids must be distinct and have a visual. Tables of different forms are first
 * flattened into "key=value" rows, so that they can be compared as text.
 */
import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { BUFF_ICON_CATALOG } from '#core/catalogs/status-icons';
import * as idTables from '#shared/wire/id-tables';
import { DRAGON_WIRE_IDS, MONSTER_WIRE_IDS } from '#shared/wire/template-ids';
import { MONSTER_TEMPLATE_VISUALS } from '#shared/wire/template-visuals';
import * as wireEnums from '#shared/wire/wire-enums';

/**
 * Game servers and stored replays use the numbers in `known-numbers.txt`. If this test fails, correct the
 * change, not the list. New numbers are welcome, and join the list once they are released.
 */
it('never changes a number that others share', () => {
  const tables: Record<string, unknown> = {
    ...wireEnums,
    ...idTables,
    casts: Array.from({ length: 256 }, (_, wireId) => idTables.castIdFromWire(wireId)),
    buffs: new Map(BUFF_ICON_CATALOG.map(({ iconId, key }) => [iconId, key])),
  };
  const known = readFileSync(new URL('./known-numbers.txt', import.meta.url), 'utf8')
    .trim()
    .split('\n');
  // Compares in one direction only, so added rows pass, while a renamed key is reported like a
  // changed number.
  const changed = known.flatMap((line) => {
    // A line "WireTeam Blue=0 Red=1" gives the table's name and two rows.
    const [name, ...rows] = line.split(' ');
    const current = new Set(rowsOf(tables[name!]));
    return rows.filter((row) => !current.has(row)).map((row) => `${name} ${row}`);
  });
  expect(changed).toEqual([]);
});

it('shows each monster as itself', () => {
  const { dragon: _anyDragon, ...others } = MONSTER_WIRE_IDS;
  const numbers = Object.values({ ...others, ...DRAGON_WIRE_IDS });
  expect(new Set(numbers).size).toBe(numbers.length);
  expect(numbers.filter((number) => !MONSTER_TEMPLATE_VISUALS[number])).toEqual([]);
});

function rowsOf(table: unknown): string[] {
  // A plain constant is its own row, "2" for `HELLO_VERSION`; a table that no longer exists yields
  // "undefined", so its recorded rows are reported.
  if (typeof table !== 'object' || !table) return [String(table)];
  const rows = table instanceof Map ? [...table] : Object.entries(table);
  return rows.map(([key, value]) => `${key}=${value}`);
}
