/*
 * Checks which control is inferred from a description, a duration field or the slot, with the kind
 * fixed to a ground area.
 */
import { expect, test } from 'vitest';
import { inferSkillCc } from '#adventure/world/heroes/skill-derivation';

// The first description names a knockback and a stun, and the earlier sign wins. The root lasts
// the table's 1.25 seconds, not the field's 2.
test.each([
  [{ description: '击退并眩晕' }, { cc: 'knockback', ccDurationSec: 0.65 }],
  [{ rootDuration: 2 }, { cc: 'root', ccDurationSec: 1.25 }],
  [{ slot: 'R' }, { cc: 'stun', ccDurationSec: 1 }],
  [{}, { cc: 'none', ccDurationSec: 0 }],
] as const)('the control of a ground skill with %j is inferred', (data, expected) => {
  const plain = { slot: 'E', name: '', cooldown: 1, manaCost: 0, damage: 0, adRatio: 0, apRatio: 0 } as const;
  expect(inferSkillCc({ ...plain, ...data }, 'aoe_ground')).toEqual(expected);
});
