/*
 * Adapts `NativeHeroVfx` to the hero look interface: attacks and skills are passed on to one
 * shared instance, which is also the controller.
 */
import { ULTIMATE_SLOT } from '#client/effects/heroes/hero-ability';
import type { HeroDeed, HeroLookMaker } from '#client/effects/heroes/hero-look';
import { NativeHeroVfx } from '#client/guest-heroes/native-hero-vfx';

export const createPaletteLook: HeroLookMaker = (parent, quality) => {
  const native = new NativeHeroVfx(parent, quality);
  // Slots below `ULTIMATE_SLOT` appear at `from`, the others at `to`.
  const showSkill = (slot: number, { from, to, yaw, heroId }: HeroDeed): void =>
    native.spawnSkill(slot, slot < ULTIMATE_SLOT ? from : to, yaw, heroId);
  return {
    controller: native,
    attack: ({ from, yaw, heroId, isCrit }) =>
      native.spawnBasicAttack(from, yaw, heroId, isCrit ? 'crit' : 'normal'),
    cast: ({ slot }, deed) => showSkill(slot, deed),
    showSkill,
  };
};
