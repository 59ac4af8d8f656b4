/*
 * Checks how a hero's look is found and derived: the fallback for unknown ids, the reuse of
 * derived profiles, and the reading of weapon names and colour texts.
 */
import { describe, expect, it } from 'vitest';
import {
  deriveWeaponKind,
  getHeroVisualProfile,
  parseProfileColor,
} from '#client/assets/hero-visual-profiles';

describe('hero visual profiles', () => {
  it('uses the first hero in place of an unknown one', () => {
    const first = getHeroVisualProfile('pk_jianxian');
    // "constructor" would be found on a plain object through its prototype, so it shows that
    // lookups see real entries only.
    for (const id of [null, '', 'nobody', 'constructor']) expect(getHeroVisualProfile(id)).toBe(first);
  });

  it("derives the looks from the hero's data, once", () => {
    const agis = getHeroVisualProfile('agis');
    expect(agis).toMatchObject({
      primary: 0x2d706e,
      vfxColor: 0x70e8f3,
      heightMeters: 1.93,
      weaponKind: 'claw',
    });
    expect(getHeroVisualProfile('agis')).toBe(agis);
  });

  it.each([
    ['fist', 'claw'],
    ['Crossbow', 'bow'],
    ['staff_blade', 'staff'],
    ['polearm', 'staff'],
    ['hammer', 'axe'],
    ['whip', 'fan'],
    ['', 'fan'],
  ] as const)('takes a weapon called "%s" for a %s', (style, kind) => {
    // "staff_blade" contains two known words, and the earlier entry wins. "whip" and the empty
    // text match nothing and get the fallback.
    expect(deriveWeaponKind(style, 'fan')).toBe(kind);
  });

  it('reads colour texts', () => {
    expect([parseProfileColor('#0a8', 1), parseProfileColor('red', 1), parseProfileColor(null, 1)]).toEqual([
      0x00aa88, 1, 1,
    ]);
  });
});
