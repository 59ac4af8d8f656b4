/*
 * Collects the hero records into one map by id. The order in which they are written is the display
 * order and must match the default roster.
 */
import type { HeroData } from '#core/heroes/data/hero-data';
import { AERIA_FROST_ARCHER } from '#core/heroes/data/heroes/aeria-frost-archer';
import { AGIS } from '#core/heroes/data/heroes/agis';
import { KAZAR } from '#core/heroes/data/heroes/kazar';
import { KAZIM } from '#core/heroes/data/heroes/kazim';
import { LAN_ZEPHYR } from '#core/heroes/data/heroes/lan-zephyr';
import { LIBAI } from '#core/heroes/data/heroes/libai';
import { LYRA } from '#core/heroes/data/heroes/lyra';
import { ORIK } from '#core/heroes/data/heroes/orik';
import { PK_JIANXIAN } from '#core/heroes/data/heroes/pk-jianxian';
import { VAGNER } from '#core/heroes/data/heroes/vagner';
import { VALERIA_HEX_SHERIFF } from '#core/heroes/data/heroes/valeria-hex-sheriff';
import { VESPERA } from '#core/heroes/data/heroes/vespera';
import { WUKONG_JADE } from '#core/heroes/data/heroes/wukong-jade';

/** Every hero described as data, in display order. The first one is the fallback of other modes. */
const HEROES = {
  pk_jianxian: PK_JIANXIAN,
  vagner: VAGNER,
  lyra: LYRA,
  libai: LIBAI,
  aeria_frost_archer: AERIA_FROST_ARCHER,
  valeria_hex_sheriff: VALERIA_HEX_SHERIFF,
  agis: AGIS,
  orik: ORIK,
  kazar: KAZAR,
  vespera: VESPERA,
  kazim: KAZIM,
  wukong_jade: WUKONG_JADE,
  lan_zephyr: LAN_ZEPHYR,
} satisfies Record<string, HeroData>;

/**
 * `satisfies` checks the records without widening the keys, so this is a union of the exact ids
 * and not just `string`.
 */
export type HeroId = keyof typeof HEROES;

/**
 * Lookups go by the keys above, not by the `id` inside a record, so the two have to agree.
 * `Object.entries` keeps the written order because no key looks like an integer.
 */
export const HERO_DATA_TABLE: ReadonlyMap<string, HeroData> = new Map(Object.entries(HEROES));
