/*
 * Pins down the catalogs that turn ids into names, icons and asset ids, together with the number
 * formats and the rules for inscription pages. Several cases look up toString or constructor,
 * which plain objects inherit, so a lookup by bare property would find something where the catalog
 * has nothing. Expected texts and totals are written out in full, so a change to the catalog data
 * can fail here as well as a change to the code.
 */
import { expect, test } from 'vitest';
import { getBuffDisplayName, getItemPassiveName, getRuneName } from '#core/catalogs/content-names';
import { INSCRIPTION_CATALOG } from '#core/catalogs/inscription-catalog';
import {
  buildInscriptionColorSlots,
  computeInscriptionPageStats,
  createEmptyInscriptionPage,
  DEFAULT_INSCRIPTION_PAGE,
  describeInscriptionPage,
  formatInscriptionStatValue,
  groupInscriptionPage,
  sanitizeInscriptionPage,
  summarizeInscriptionPage,
  validateInscriptionPage,
} from '#core/catalogs/inscription-page';
import {
  getMinionSkinPalette,
  loadMinionSkinChoice,
  minionTypeFromSubtype,
  normalizeMinionSkinId,
  resolveMinionAssetIds,
} from '#core/catalogs/minion-skins';
import { formatNum, formatPercent } from '#core/catalogs/number-format';
import { BUFF_ICON_CATALOG, buffKeyToIconId, getBuffIcon } from '#core/catalogs/status-icons';

// A value that rounds to zero must lose its minus sign, and infinity and NaN are written as 0. The
// number 1.005 is held in binary slightly below its decimal value, so two digits give 1 and not
// 1.01.
test.each<[number, number, string]>([
  [1.25, 1, '1.3'],
  [-1.25, 1, '-1.3'],
  [2, 1, '2'],
  [-0.04, 1, '0'],
  [1.005, 2, '1'],
  [3.4321, 0, '3'],
  [Number.POSITIVE_INFINITY, 1, '0'],
  [Number.NaN, 1, '0'],
])('%d with %d digits is written %s', (value, digits, text) => {
  expect(formatNum(value, digits)).toBe(text);
});

test('names are found, and made from the id where there is none', () => {
  expect(formatPercent(0.125)).toBe('12.5%');
  expect(getBuffDisplayName('i_gw_debuff')).toBe('装备·重伤减疗');
  // The key buff_red has no name of its own and borrows that of red_buff.
  expect(getBuffDisplayName('buff_red')).toBe(getBuffDisplayName('red_buff'));
  expect(getBuffDisplayName('toString')).toBe('Buff·toString');
  expect([getRuneName('r_x'), getItemPassiveName('p_x')]).toEqual(['r_x', 'p_x']);
});

test('status icons keep their numbers, which the wire carries', () => {
  const ids = BUFF_ICON_CATALOG.map((entry) => entry.iconId);
  expect(new Set(ids).size).toBe(ids.length);
  // These numbers must stay without an icon; a new entry that took one of them would fail here.
  for (const reserved of [68, 69, 70, 71, 72, 73, 74, 75, 97, 99, 100])
    expect(getBuffIcon(reserved)).toBeUndefined();
  expect(getBuffIcon(77)).toMatchObject({ key: 'baron_minion_aura', nameZh: '魔主强化', color: '#a855f7' });
  // The key has to be missing altogether, not present with the value undefined.
  expect(getBuffIcon(77)).not.toHaveProperty('maxDurationSec');
});

// A numeric tail does not hide the base key, so red_burn_17 still shows 54. A key that merely
// begins like a known one, such as s_ignite_ts_17, gets no icon.
test.each<[string, number | undefined]>([
  ['red_burn', 54],
  ['red_burn_17', 54],
  ['s_ignite_dot', 26],
  ['s_ignite_17', 26],
  ['s_ignite_ts_17', undefined],
  ['yufu_q_regen', 44],
  ['constructor', undefined],
])('the buff %s shows icon %s', (key, iconId) => {
  expect(buffKeyToIconId(key)).toBe(iconId);
});

test('a page of inscriptions is summed, summarised and described', () => {
  // Exact equality works because the totals are rounded; a raw sum of many fractions could be off
  // in the last digits.
  expect(computeInscriptionPageStats(DEFAULT_INSCRIPTION_PAGE)).toEqual({
    ad: 27,
    armorPenFlat: 16,
    msPct: 0.08,
  });
  expect(computeInscriptionPageStats(undefined)).toEqual({});
  expect(describeInscriptionPage(DEFAULT_INSCRIPTION_PAGE)).toBe('10破煞 · 10踏影 · 10锐隼');
  expect(describeInscriptionPage(DEFAULT_INSCRIPTION_PAGE, false)).toMatch(/^10[A-Z]/);
  expect(describeInscriptionPage(createEmptyInscriptionPage(), false)).toBe('Empty Matrix');

  // The first entry is blue and is skipped. Six at the default level 5 fill six slots, and only
  // four of the nine at level 3 still fit, which gives the ×10 and Lv.3-5 below.
  const red = buildInscriptionColorSlots('red', [
    ['ins_b_taying', 3],
    ['ins_r_chiyue', 6],
    ['ins_r_chiyue', 9, 3],
  ]);
  const page = { ...createEmptyInscriptionPage(), red };
  expect(summarizeInscriptionPage(page)).toEqual([
    { label: '铭文·赤月×10(Lv.3-5)', stats: { as: 0.1344, crit: 0.042 } },
  ]);
  expect(groupInscriptionPage(page).red).toMatchObject([{ count: 10, minLevel: 3, maxLevel: 5 }]);
  expect(formatInscriptionStatValue('as', 0.096)).toBe('+9.6%');
  expect(formatInscriptionStatValue('hp', 12)).toBe('+12');
});

test('stored pages are checked slot by slot', () => {
  const slot = { id: 'ins_r_posha', level: 5 };
  const reasonOf = (red: unknown) => validateInscriptionPage({ red, blue: [], green: [] } as never);
  expect(reasonOf([slot, null])).toEqual({ valid: true });
  // One more than the ten slots of a colour; the length is refused before any slot is looked at.
  expect(reasonOf(new Array(11))).toMatchObject({ reason: 'inscription_red_length_invalid' });
  expect(reasonOf([{ ...slot, id: 'toString' }])).toMatchObject({ reason: 'inscription_unknown_toString' });
  // Validation does not convert the text '3', whereas sanitizing below turns it into the number 3.
  expect(reasonOf([{ ...slot, level: '3' }])).toMatchObject({ reason: 'inscription_level_invalid_3' });

  // Only the first red slot survives, without its extra member. The others fail because 2.5 is not
  // whole, 7 is not an object and the last id is not text. The blue value is no list, so that
  // colour comes out empty.
  const stored = {
    red: [{ ...slot, level: '3', extra: 1 }, { ...slot, level: 2.5 }, 7, { id: {}, level: 5 }],
    blue: 'x',
  };
  const page = sanitizeInscriptionPage(stored);
  expect(page.red.filter(Boolean)).toEqual([{ id: 'ins_r_posha', level: 3 }]);
  for (const nothing of [null, 7, []])
    expect(sanitizeInscriptionPage(nothing)).toEqual(createEmptyInscriptionPage());
  expect(INSCRIPTION_CATALOG).toHaveLength(24);
});

test('minion skins fall back to the default set', () => {
  expect([' Skin2 ', '3', 'skin4', '', undefined].map(normalizeMinionSkinId)).toEqual([
    'hextech_infernal',
    'astral_bloodmoon',
    'default',
    'default',
    'default',
  ]);
  expect(loadMinionSkinChoice()).toBe('default');
  // Both calls must return the same object: '2' and 'skin2' mean one set, and neutral shares the
  // palette of blue.
  expect(getMinionSkinPalette('skin2', 'neutral')).toBe(getMinionSkinPalette('2', 'blue'));
  expect(resolveMinionAssetIds('cannon', 'red', 'skin2')).toEqual({
    baseAssetId: 'minion_cannon_red',
    skinAssetId: 'minion_cannon_red_skin2',
    isAlternateSkin: true,
  });
  // The unknown subtype 9 falls back to melee, the same as 0.
  expect([0, 2, 8, 9].map(minionTypeFromSubtype)).toEqual(['melee', 'cannon', 'warlord', 'melee']);
});
