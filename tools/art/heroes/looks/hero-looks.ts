/*
 * Gathers the looks of the other modules into one map, keyed by hero id.
 */
import { KAZAR, LYRA, VAGNER, VESPERA } from './casters';
import { AGIS, KAZIM, ORIK } from './guardians';
import type { Look } from './look';
import { AERIA, VALERIA } from './shooters';
import { JIANXIAN, LAN_ZEPHYR, LIBAI, WUKONG } from './swordsmen';

/**
 * Ids may differ from the constants, as `wukong_jade` does. An unlisted id yields undefined, and a
 * repeated one would replace the earlier look.
 */
export const LOOKS: ReadonlyMap<string, Look> = new Map([
  ['pk_jianxian', JIANXIAN],
  ['libai', LIBAI],
  ['lan_zephyr', LAN_ZEPHYR],
  ['wukong_jade', WUKONG],
  ['agis', AGIS],
  ['kazim', KAZIM],
  ['orik', ORIK],
  ['kazar', KAZAR],
  ['lyra', LYRA],
  ['vagner', VAGNER],
  ['vespera', VESPERA],
  ['aeria_frost_archer', AERIA],
  ['valeria_hex_sheriff', VALERIA],
]);
