/*
 * Checks the painted icons against the catalogs that refer to them, and the functions that turn
 * ids into icon names. The set of painted paths is built once, when the module loads, and the
 * tests share it. A failure mostly shows the offending urls, glyphs or items, because the tests
 * compare a filtered list with an empty one.
 */
import { expect, test } from 'vitest';
import { MATERIAL_IDS, worldRecipesById } from '#adventure/world/catalog/economy';
import { ROLE_NAMES_ZH } from '#catalog/heroes/hero-record';
import { INSCRIPTION_CATALOG } from '#core/catalogs/inscription-catalog';
import { ITEM_CATALOG } from '#core/catalogs/item-catalog';
import { RUNE_KEYSTONES, RUNE_MINORS, RUNE_SHARD_OPTIONS, RUNE_TREES } from '#core/catalogs/rune-catalog';
import { SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import { BUFF_ICON_CATALOG } from '#core/catalogs/status-icons';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { CURRENCY_IDS } from '#shared/economy/currencies';
import { LANE_INFO } from '#shared/lanes/lane-roles';
import { FRIEND_GIFTS } from '#shared/social/friend-gifts';
import { RELATION_TYPES } from '#shared/social/relation-types';
import {
  type IconFolder,
  iconUrl,
  laneIconKey,
  resolveInventoryIconKind,
  resolveItemIconCategory,
} from '#ui/icons/icon-keys';
import { paintIcons } from './icon-set.ts';
import { ITEMS } from './tables/items.ts';
import { SKILLS } from './tables/skills.ts';

/**
 * The prefix turns a painted file's path into the form that iconUrl and the records use.
 */
const painted = new Set(paintIcons().map(({ path }) => `/assets/${path}`));
const ids = (records: readonly { id: string }[]) => records.map(({ id }) => id);

test('everything in the catalogs has a picture', () => {
  // Spreading 'PQWER' gives five letters, so each hero needs five pictures, such as its id
  // followed by _P.
  const names: [IconFolder, string[]][] = [
    ['skills', [...HERO_DATA_TABLE.keys()].flatMap((hero) => [...'PQWER'].map((slot) => `${hero}_${slot}`))],
    ['spells', [...SUMMONER_SPELLS.keys()]],
    ['items', ids(ITEM_CATALOG)],
    ['runes', ids([...RUNE_KEYSTONES, ...RUNE_MINORS])],
    ['runes', [...RUNE_TREES.keys()].map((tree) => `tree_${tree}`)],
    ['runes', RUNE_SHARD_OPTIONS.flat().map((shard) => `shard_${shard}`)],
    ['inscriptions', ids(INSCRIPTION_CATALOG)],
    ['bag', [...MATERIAL_IDS, ...worldRecipesById.keys()]],
    ['buffs', BUFF_ICON_CATALOG.map(({ key }) => key)],
    ['roles', Object.keys(ROLE_NAMES_ZH)],
    ['ui', CURRENCY_IDS.map((currency) => `currency_${currency}`)],
  ];
  // Lanes, gifts and relations carry a finished url in their records, so no folder or key is built
  // for them.
  const urls = [
    ...names.flatMap(([folder, keys]) => keys.map((key) => iconUrl(folder, key))),
    ...[...Object.values(LANE_INFO), ...FRIEND_GIFTS, ...RELATION_TYPES].map((record) => record.iconUrl),
  ];
  expect(urls.filter((url) => !painted.has(url))).toEqual([]);
});

test.each([
  ['items', ITEMS],
  ['skills', SKILLS],
])('no two %s have the same outline', (_, table) => {
  // indexOf finds the first use of a glyph, so what remains is each later repeat. Sharing a glyph
  // between the two tables is allowed.
  const glyphs = Object.values(table).map(([glyph]) => glyph);
  expect(glyphs.filter((glyph, index) => glyphs.indexOf(glyph) !== index)).toEqual([]);
});

test("an item's id tells the category that its catalog gives", () => {
  expect(ITEM_CATALOG.filter(({ id, category }) => resolveItemIconCategory(id) !== category)).toEqual([]);
});

// An id without a picture of its own, even an empty one, falls back to the chest. The kind must
// also have been painted.
test.each([
  ['sect_crest_4', 'sect_crest_4'],
  ['sect_crest_7', 'spirit_chest'],
  ['', 'spirit_chest'],
  ['skin_trial_7d', 'skin_trial_card'],
  ['double_stone_card', 'gold_double_card'],
  ['king_crystal', 'honor_crystal'],
])('the bag shows "%s" as %s', (itemId, kind) => {
  expect(resolveInventoryIconKind(itemId)).toBe(kind);
  expect(painted).toContain(iconUrl('bag', kind));
});

// Case does not matter, and 'topaz' gives the same key as 游走.
test('a lane is known by any of its names', () => {
  expect(['ADC', '发育路', 'Jg', '对抗路', 'mid', '游走', 'topaz'].map(laneIconKey).join()).toBe(
    'bot,bot,jungle,top,mid,sup,sup',
  );
});
