import { GUEST_WEAPON_KITS } from '#client/units/weapons/guest-heroes/guest-weapon-kits';
import {
  buildGreatswordKit,
  buildSwordPagodaKit,
  buildWindSabreKit,
} from '#client/units/weapons/kits/blade-kits';
import { buildForgeHammerKit, buildSandMaceKit } from '#client/units/weapons/kits/hammer-kits';
import {
  buildGoldBandStaffKit,
  buildMirrorStaffKit,
  buildSpearOrbKit,
  buildStarLoomKit,
  buildSteleStaffKit,
} from '#client/units/weapons/kits/polearm-kits';
import { buildFrostBowKit, buildThunderGunKit } from '#client/units/weapons/kits/ranged-kits';
import type { WeaponKitBuilder } from '#client/units/weapons/weapon-kit';

/** The weapons of each hero. Heroes without an entry fight with bare hands. */
export const HERO_WEAPON_KITS: ReadonlyMap<string, WeaponKitBuilder> = new Map([
  ['pk_jianxian', buildGreatswordKit],
  ['vagner', buildSpearOrbKit],
  ['lyra', buildStarLoomKit],
  ['libai', buildSwordPagodaKit],
  ['aeria_frost_archer', buildFrostBowKit],
  ['valeria_hex_sheriff', buildThunderGunKit],
  ['orik', buildForgeHammerKit],
  ['kazar', buildSteleStaffKit],
  ['vespera', buildMirrorStaffKit],
  ['kazim', buildSandMaceKit],
  ['wukong_jade', buildGoldBandStaffKit],
  ['lan_zephyr', buildWindSabreKit],
  ...GUEST_WEAPON_KITS,
]);
