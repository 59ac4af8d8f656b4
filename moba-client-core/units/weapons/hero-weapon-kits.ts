import {
  buildGreatswordKit,
  buildShardSwordKit,
  buildSwordPagodaKit,
  buildTwinDaggerKit,
  buildTwinFanKit,
  buildWindSabreKit,
} from '#client/units/weapons/kits/blade-kits';
import {
  buildForgeHammerKit,
  buildHammerCannonKit,
  buildSandMaceKit,
} from '#client/units/weapons/kits/hammer-kits';
import {
  buildCrescentSpadeKit,
  buildFireSpearRingKit,
  buildGoldBandStaffKit,
  buildHalberdKit,
  buildMirrorStaffKit,
  buildNineToothRakeKit,
  buildSpearOrbKit,
  buildStarLoomKit,
  buildSteleStaffKit,
  buildTridentKit,
} from '#client/units/weapons/kits/polearm-kits';
import {
  buildFrostBowKit,
  buildLongbowKit,
  buildThunderGunKit,
} from '#client/units/weapons/kits/ranged-kits';
import type { WeaponKitBuilder } from '#client/units/weapons/weapon-kit';

/** What each hero holds. A hero without a row fights with bare hands. */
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
  // Figures of legend outside the roster, armed as soon as the catalog has a model for them.
  ['houyi', buildLongbowKit],
  ['qitian', buildGoldBandStaffKit],
  ['nezha', buildFireSpearRingKit],
  ['bajie', buildNineToothRakeKit],
  ['niumo', buildHalberdKit],
  ['yangjian', buildTridentKit],
  ['tangseng', buildCrescentSpadeKit],
  ['shenji', buildHammerCannonKit],
  ['qinglian', buildShardSwordKit],
  ['vezore', buildTwinDaggerKit],
  ['huanji', buildTwinFanKit],
]);
