/*
 * Checks the crowd control rules through their public functions, using bare objects with just
 * `alive` and `ccMask`. A table pins down what a unit may still do under single types, further
 * tests cover combinations, death and roots, and the last one compares the cleanse rules with
 * fixed lists. A deliberate change to the rule table therefore usually needs a matching change
 * here.
 */
import { describe, expect, test } from 'vitest';
import {
  CC_DEFINITIONS,
  CC_FLAGS,
  CC_MASK_DISABLING,
  type CcType,
  canAttack,
  canCast,
  canFlash,
  canMove,
  canSmite,
  canUseCleanseSpell,
  isHostileCc,
  isImmobilized,
} from '#core/model/crowd-control';

/**
 * Combines the bits as `rebuildCcMask` does: stun and silence give 1 | 32 = 33.
 */
const under = (...types: CcType[]) => ({
  alive: true,
  ccMask: types.reduce((mask, type) => mask | CC_FLAGS[type], 0),
});

describe('what crowd control forbids', () => {
  test.each<[CcType, string]>([
    // Letters: m move, a attack, c cast, d mobility skill, f flash, s smite, x cleanse spell.
    ['stun', 'sx'],
    ['root', 'acsx'],
    ['slow', 'macdfsx'],
    ['silence', 'mafsx'],
    ['disarm', 'mcdfsx'],
    ['polymorph', 'msx'],
    ['taunt', 'asx'],
    ['grounded', 'macsx'],
    ['airborne', 's'],
    ['suppression', ''],
    ['stasis', ''],
    ['untargetable', 'macdfsx'],
  ])('%s leaves "%s"', (type, allowed) => {
    const unit = under(type);
    const answers = {
      m: canMove(unit),
      a: canAttack(unit),
      c: canCast(unit),
      d: canCast(unit, true),
      f: canFlash(unit),
      s: canSmite(unit),
      x: canUseCleanseSpell(unit),
    };
    // Letters come out in the key order of `answers`, so the expected strings must keep the order
    // m, a, c, d, f, s, x.
    const letters = Object.entries(answers).flatMap(([letter, may]) => (may ? letter : []));
    expect(letters.join('')).toBe(allowed);
  });

  test('skills for emergencies work despite everything except displacement, suppression and stasis', () => {
    expect(canCast(under('stun', 'silence'), false, true)).toBe(true);
    expect(canCast(under('airborne'), false, true)).toBe(false);
    expect(canCast(under('suppression'), false, true)).toBe(false);
    expect(canCast(under('silence'), false, false, true)).toBe(true);
    // The exemption lifts only the silence bit; charm blocks casting by itself.
    expect(canCast(under('silence', 'charm'), false, false, true)).toBe(false);
  });

  test('the dead can do nothing', () => {
    // The mask is empty, so every refusal below must come from `alive` alone.
    const dead = { alive: false, ccMask: 0 };
    expect([canMove(dead), canAttack(dead), canCast(dead, false, true), canSmite(dead)]).not.toContain(true);
    expect(isImmobilized(dead)).toBe(true);
  });

  test('a root holds a unit without showing it as disabled', () => {
    expect(isImmobilized(under('root'))).toBe(true);
    // Root belongs to the immobilizing mask but not to the disabling one.
    expect(under('root').ccMask & CC_MASK_DISABLING).toBe(0);
  });
});

test('cleanses match what their descriptions promise', () => {
  const hostile = Object.values(CC_DEFINITIONS).filter((cc) => isHostileCc(cc.type));
  const kept = (rule: 'cleansableByCleanse' | 'cleansableByQss') =>
    hostile.filter((cc) => !cc[rule]).map((cc) => cc.type);
  // 8 hard, 3 displacement and 8 soft types; the 6 protection and sight types are left out.
  expect(hostile).toHaveLength(19);
  // The order follows the keys of `CC_FLAGS`, from which the definitions are built. Suppression is
  // the one type that only quicksilver removes.
  expect(kept('cleansableByCleanse')).toEqual(['airborne', 'knockback', 'pull', 'suppression']);
  expect(kept('cleansableByQss')).toEqual(['airborne', 'knockback', 'pull']);
});
