/*
 * Checks how a skin id finds its preset, that tints replace each other and can be undone, and that
 * the brightness lift treats textured and plain materials differently.
 */
import { Group, Mesh, MeshStandardMaterial, Texture } from 'three';
import { describe, expect, it } from 'vitest';
import {
  applyHeroMaterialLift,
  applySkinTint,
  ensureHeroSkinShader,
} from '#client/units/skins/hero-skin-material';
import { getSkinTintPreset, SKIN_TINT_PRESETS } from '#client/units/skins/skin-tint-presets';

/**
 * A body with one plain and one textured material, and a weapon whose steel starts with the same
 * values as the plain one.
 */
function hero() {
  const bare = new MeshStandardMaterial({ color: 0x336699, metalness: 0.7, roughness: 0.5 });
  const [textured, steel] = [new MeshStandardMaterial({ map: new Texture() }), bare.clone()];
  const weapon = Object.assign(new Group(), { name: 'weapon_x_r' }).add(new Mesh(undefined, steel));
  return { root: new Group().add(new Mesh(undefined, [bare, textured]), weapon), bare, textured, steel };
}

describe('hero skins', () => {
  // The row with `constructor` matters because every plain object inherits a property of that
  // name, which must not count as a preset.
  it.each([
    [' Lyra_FrostKing ', 'frostking'],
    ['wukong_jade', 'jade'],
    ['wukong_jade_classic', 'classic'],
    ['sun', 'sun'],
    ['lyra_constructor', 'classic'],
    [null, 'classic'],
  ])('%s wears %s', (skinId, preset) => expect(getSkinTintPreset(skinId)).toBe(SKIN_TINT_PRESETS[preset]));

  it('tint everything except weapons, and can be removed without a trace', () => {
    const { root, bare, textured, steel } = hero();
    applySkinTint(root, 'x_flame');
    applySkinTint(root, 'x_frostking');
    // Metalness 0.7 + 0.12 is capped at 0.78. Roughness 0.5 - 0.08 gives 0.42; had the flame tint
    // remained, it would be 0.38.
    expect([bare.metalness, bare.roughness, steel.color.getHex()]).toEqual([0.78, 0.42, 0x336699]);
    expect(bare.color.getHex()).not.toBe(0x336699);
    expect(ensureHeroSkinShader(textured).uSkinStrength.value).toBe(0.44);
    applySkinTint(root, null);
    expect([bare.metalness, bare.roughness, bare.color.getHex()]).toEqual([0.7, 0.5, 0x336699]);
    expect(ensureHeroSkinShader(textured).uSkinStrength.value).toBe(0);
  });

  it("lift textured surfaces by the hero's own scales, and only dull the others", () => {
    const { root, textured, steel } = hero();
    applyHeroMaterialLift(root, {
      heroId: 'HERO_pk_jianxian',
      darkLift: 1,
      maxMetalness: 0.4,
      envMapIntensity: 2,
    });
    const { uHeroDarkLift, uHeroAlbedoScale } = ensureHeroSkinShader(textured);
    expect([uHeroDarkLift.value, uHeroAlbedoScale.value]).toEqual([0.16, 0.84]);
    // Unlike the tint, the lift reaches weapons: 2 * 0.7 = 1.4. Empty `userData` proves that the
    // shader of a plain material was not extended.
    expect([steel.metalness, steel.envMapIntensity, steel.userData]).toEqual([0.4, 1.4, {}]);
  });
});
