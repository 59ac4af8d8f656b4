/*
 * Checks the dust arithmetic, the refusals, the fitting of pages and the reading of stored data.
 * The tests share one default inventory and can run in any order only because the functions return
 * new records instead of changing it.
 */
import { expect, test } from 'vitest';
import { buildInscriptionPage, DEFAULT_INSCRIPTION_PAGE } from '#core/catalogs/inscription-page';
import {
  applyInscriptionInventoryToPage,
  createDefaultInscriptionInventory,
  getOwnedInscriptionLevel,
  INSCRIPTION_START_DUST,
  resetInscriptionCopies,
  sanitizeInscriptionInventory,
  upgradeInscriptionCopies,
  upgradeInscriptionsForPage,
} from '#core/content/inscriptions/inscription-inventory';

const inventory = createDefaultInscriptionInventory();
/**
 * Starts with copies at 5, 5, 5, 3, 3, 3, 1, 1, 1, 1, so finished, partly raised and untouched
 * copies are all covered.
 */
const STARTED = 'ins_r_yanhuo';

test('a started inscription is raised and reset for what its copies hold', () => {
  const upgrade = (mode: 'step' | 'max_one' | 'max_all') =>
    upgradeInscriptionCopies(inventory, 20000, STARTED, mode);
  // The best unfinished copy is at level 3, and 3 to 4 costs 400.
  expect(upgrade('step')).toMatchObject({ spent: 400, upgradedCount: 1, dust: 19600 });
  expect(upgrade('max_one')).toMatchObject({ spent: 1400, upgradedCount: 1 });
  // Three copies from level 3 at 1400 and four from level 1 at 1600: 4200 + 6400 = 10600.
  const all = upgrade('max_all');
  expect(all).toMatchObject({ ok: true, spent: 10600, upgradedCount: 7 });

  expect(resetInscriptionCopies(inventory, 0, STARTED, 'one')).toMatchObject({
    refunded: 1600,
    resetCount: 1,
  });
  // Three copies at 1600 and three at 200; level 1 refunds nothing.
  expect(resetInscriptionCopies(inventory, 0, STARTED, 'all')).toMatchObject({
    refunded: 5400,
    resetCount: 6,
  });
  // The calls above must have left the shared inventory as it was.
  expect(inventory[STARTED]).toEqual([5, 5, 5, 3, 3, 3, 1, 1, 1, 1]);
  if (!all.ok) return;
  expect(upgradeInscriptionCopies(all.inventory, 0, STARTED, 'step')).toMatchObject({
    reason: 'already_max',
  });
  // Upgrading and resetting returns exactly what was paid.
  const reset = resetInscriptionCopies(all.inventory, all.dust, STARTED, 'all');
  expect(reset).toMatchObject({ dust: 20000 + 5400 });
});

test('a refusal names the whole price', () => {
  // One dust short of the price.
  expect(upgradeInscriptionCopies(inventory, 10599, STARTED, 'max_all')).toEqual({
    ok: false,
    reason: 'insufficient_dust',
    needed: 10600,
  });
  expect(resetInscriptionCopies(inventory, 0, 'ins_r_taiqing', 'all')).toEqual({
    ok: false,
    reason: 'already_lv1',
  });
});

test('a page is raised as a whole', () => {
  expect(upgradeInscriptionsForPage(DEFAULT_INSCRIPTION_PAGE, inventory, 0)).toMatchObject({
    reason: 'already_max',
  });
  const page = buildInscriptionPage([['ins_r_chengfeng', 10, 1]], [], []);
  const result = upgradeInscriptionsForPage(page, inventory, INSCRIPTION_START_DUST);
  // Ten copies at 1600 take 16000 of the 32000.
  expect(result).toMatchObject({ ok: true, dust: 16000, upgradedCount: 10 });
  if (result.ok) expect(result.matrix.red[9]).toEqual({ id: 'ins_r_chengfeng', level: 5 });
});

test('slots take the best copies first', () => {
  const page = buildInscriptionPage([[STARTED, 7]], [], []);
  const levels = applyInscriptionInventoryToPage(page, inventory).red.map((slot) => slot?.level);
  expect(levels).toEqual([5, 5, 5, 3, 3, 3, 1, undefined, undefined, undefined]);
  // Index 12 lies past the tenth copy, so the worst one counts.
  expect(getOwnedInscriptionLevel(inventory, STARTED, 12)).toBe(1);
});

test('a stored inventory is read entry by entry', () => {
  const stored = { [STARTED]: ['4', 0, 6, 2.5, null, 2, 1, 1, 1, 1, 5, 5], ins_x: [5], ins_r_posha: 'all' };
  const read = sanitizeInscriptionInventory(stored);
  // Invalid entries become 1, the two fives past the tenth place are dropped, and the rest is
  // sorted.
  expect(read[STARTED]).toEqual([4, 2, 1, 1, 1, 1, 1, 1, 1, 1]);
  expect(read).not.toHaveProperty('ins_x');
  expect(read.ins_r_posha).toEqual(new Array(10).fill(5));
  expect(sanitizeInscriptionInventory(null)).toEqual(inventory);
});
