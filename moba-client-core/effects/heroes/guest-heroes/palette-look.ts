/*
 * Decides whether a hero belongs to the guests and, if so, supplies a look that forwards its
 * attacks and skills to a NativeHeroVfx. Other heroes get undefined.
 */
import { hasNativeHeroVfxAlias } from '#client/effects/heroes/guest-heroes/effect-palettes';
import { NativeHeroVfx } from '#client/effects/heroes/guest-heroes/native-hero-vfx';
import type { HeroAction, HeroLookMaker } from '#client/effects/heroes/hero-look';
import { isCatalogHeroId, isTemplateHeroId } from '#core/heroes/guest-heroes/guest-heroes';
import { ULTIMATE_SLOT } from '#core/model/unit-command';

export function guestLookMakerOf(heroId: string): HeroLookMaker | undefined {
  const isGuest = isTemplateHeroId(heroId) || isCatalogHeroId(heroId) || hasNativeHeroVfxAlias(heroId);
  return isGuest ? createPaletteLook : undefined;
}

/**
 * Each call creates its own effects and particle pool under the given parent.
 */
const createPaletteLook: HeroLookMaker = (parent, quality) => {
  const native = new NativeHeroVfx(parent, quality);
  // Slots below the ultimate appear at the start of the action, the rest at its target.
  const showSkill = (slot: number, { from, to, yaw, heroId }: HeroAction): void =>
    native.spawnSkill(slot, slot < ULTIMATE_SLOT ? from : to, yaw, heroId);
  return {
    controller: native,
    attack: ({ from, yaw, heroId, isCrit }) =>
      native.spawnBasicAttack(from, yaw, heroId, isCrit ? 'crit' : 'normal'),
    cast: ({ slot }, action) => showSkill(slot, action),
    showSkill,
  };
};
