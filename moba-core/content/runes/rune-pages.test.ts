/*
 * Tests the validation of rune pages and the share codes that carry them. Faulty pages are built
 * by overriding parts of a valid preset, and faulty codes by altering an encoded preset or by
 * encoding a body by hand. Validation must name the reason for a failure, while decoding answers
 * any bad code with null.
 */
import { expect, test } from 'vitest';
import { DEFAULT_RUNE_PAGE, RUNE_KEYSTONES, RUNE_MINORS, RUNE_TREES } from '#core/catalogs/rune-catalog';
import { RUNE_PAGE_PRESETS } from '#core/catalogs/rune-presets';
import { decodeRunePageShareCode, encodeRunePageShareCode } from '#core/content/runes/rune-share-code';
import { validateRunePage } from '#core/content/runes/rune-validation';
import type { RunePage } from '#core/model/runes';

const preset = RUNE_PAGE_PRESETS[0]!.runePage;

test('every preset and the default page may be played, and every tree can be a first one', () => {
  for (const page of [DEFAULT_RUNE_PAGE, ...RUNE_PAGE_PRESETS.map((entry) => entry.runePage)]) {
    expect(validateRunePage(page)).toEqual({ valid: true });
  }
  // A tree can come first only if it has a keystone of its own and three minors to fill the
  // primary row.
  for (const tree of RUNE_TREES.keys()) {
    expect(RUNE_KEYSTONES.some((rune) => rune.tree === tree)).toBe(true);
    expect(RUNE_MINORS.filter((rune) => rune.tree === tree).length).toBeGreaterThanOrEqual(3);
  }
});

// Each change is laid over the preset. `constructor` is a property that plain objects inherit, so
// a careless lookup would find it. The text 'ab' has the length of two minors without being a
// list. The same three minors in two orders give different reasons, because the first bad entry
// decides.
test.each<[Partial<RunePage>, string]>([
  [{ keystone: 'r_k_grasp', primaryMinors: [] }, 'keystone_tree_mismatch'],
  [{ keystone: 'constructor' }, 'keystone_tree_mismatch'],
  [{ primaryTree: undefined, keystone: 'unknown' }, 'keystone_tree_mismatch'],
  [{ secondaryTree: 'pojun' }, 'secondary_same_as_primary'],
  [{ primaryMinors: ['r_m_coup'] }, 'invalid_primary_minors_len'],
  [{ secondaryMinors: 'ab' as never }, 'invalid_secondary_minors_len'],
  [{ primaryMinors: ['r_m_coup', 'r_m_coup', 'r_m_bone'] }, 'duplicate_primary_minor'],
  [{ primaryMinors: ['r_m_coup', 'r_m_bone', 'r_m_coup'] }, 'primary_minor_mismatch'],
  [{ shards: ['hp', 'armor', 'hp'] }, 'invalid_shards'],
  [{ shards: ['as', 'cdr', 'hp'] }, 'invalid_shards'],
  [
    { inscriptions: { red: new Array(11).fill(null), blue: [], green: [] } },
    'inscription_red_length_invalid',
  ],
])('%j fails with %s', (change, reason) => {
  expect(validateRunePage({ ...preset, ...change })).toEqual({ valid: false, reason });
});

test('a shared page comes back as it was', () => {
  for (const { runePage, nameZh } of RUNE_PAGE_PRESETS) {
    const code = encodeRunePageShareCode(runePage, nameZh);
    expect(code).toMatch(/^MW1:[\w-]+$/);
    // Blanks and line breaks around a pasted code must not matter.
    expect(decodeRunePageShareCode(`  ${code}\n`)).toEqual({ name: nameZh, runePage });
  }
  const code = encodeRunePageShareCode(DEFAULT_RUNE_PAGE, '  ');
  // A name of blanks only is left out instead of coming back empty.
  expect(decodeRunePageShareCode(code)).not.toHaveProperty('name');
  const longName = decodeRunePageShareCode(
    encodeRunePageShareCode(preset, '我的超长符文页名称一二三四五六七八九十'),
  );
  // The name has 19 characters and is cut to 16.
  expect(longName?.name).toHaveLength(16);
});

// `craft` can be called in this table because function declarations are hoisted. The last case is
// valid JSON but holds no object, so parsing alone does not reject it.
test.each([
  ['no code', 'hello'],
  ['another prefix', encodeRunePageShareCode(preset, '').replace('MW1', 'mw1')],
  ['a cut code', encodeRunePageShareCode(preset, '').slice(0, -9)],
  ['characters of no code', 'MW1:{}'],
  ['another version', craft({ v: 2 })],
  ['a missing keystone', craft({ k: '' })],
  ['a record for a keystone', craft({ k: { toString: 1 } })],
  ['a record among the minors', craft({ pm: ['r_m_coup', {}, 'r_m_legend'] })],
  ['too many minors', craft({ pm: ['a', 'b', 'c', 'd'] })],
  ['a text for the inscriptions', craft({ r: 'ins_r_posha' })],
  ['more inscriptions than slots', craft({ b: [['ins_b_taying', 5, 1e9]] })],
  ['an inscription without a name', craft({ g: [[{}, 5, 1]] })],
  ['nothing', `MW1:${Buffer.from('null').toString('base64url')}`],
])('%s is no shared page', (_name, code) => {
  expect(decodeRunePageShareCode(code)).toBeNull();
});

/** A share code as somebody might write it by hand. */
function craft(change: object): string {
  // Fields in `change` replace these, so a case differs from this body only in the field it names.
  const body = {
    v: 1,
    p: 'pojun',
    k: 'r_k_conq',
    pm: ['r_m_coup', 'r_m_legend', 'r_m_triumph'],
    s: 'panshi',
    sm: ['r_m_bone', 'r_m_grow'],
    sh: ['as', 'armor', 'hp'],
    ...change,
  };
  return `MW1:${Buffer.from(JSON.stringify(body)).toString('base64url')}`;
}
