/*
 * Checks that unknown modes fall back to classic rules and that no match can change another's.
 */
import { expect, it } from 'vitest';
import { getModeRules } from '#core/map/mode-rules';

// The last two ids are names that a plain object would find on its prototype.
it.each(['battle_10v10', '', 'constructor', '__proto__'])(
  'plays the unknown mode "%s" by classic rules',
  (id) => {
    expect(getModeRules(id)).toEqual({ ...getModeRules('classic_5v5'), id });
  },
);

it('gives every match rules of its own', () => {
  getModeRules('aram').bannedSpells.push('s_flash');
  // Classic has no override, so this would otherwise reach the array that 'urf' inherits.
  getModeRules('classic_5v5').bannedSpells.push('s_flash');
  expect(getModeRules('aram').bannedSpells).toEqual(['s_smite', 's_tp']);
  expect(getModeRules('urf').bannedSpells).toEqual([]);
});

it('lets no minion wave come while the ring closes', () => {
  expect(getModeRules('royale')).toMatchObject({
    firstWaveSec: Number.POSITIVE_INFINITY,
    fountainBarrierDurationSec: 0,
    startingLevel: 3,
    mapVariant: 'classic_5v5',
  });
});
