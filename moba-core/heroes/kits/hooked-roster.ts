/*
 * Pairs the data of each hooked hero with its kit in one table and answers lookups from it. The id
 * list is derived from that table when the module loads, and the build function searches the same
 * table, so every listed id can be built. Adding a hero takes one new pair and its two imports.
 */
import type { DefinedHero } from '#core/heroes/data/define-hero';
import { AERIA_FROST_ARCHER } from '#core/heroes/data/heroes/aeria-frost-archer';
import { AGIS } from '#core/heroes/data/heroes/agis';
import { KAZAR } from '#core/heroes/data/heroes/kazar';
import { KAZIM } from '#core/heroes/data/heroes/kazim';
import { LAN_ZEPHYR } from '#core/heroes/data/heroes/lan-zephyr';
import { LIBAI } from '#core/heroes/data/heroes/libai';
import { ORIK } from '#core/heroes/data/heroes/orik';
import { VALERIA_HEX_SHERIFF } from '#core/heroes/data/heroes/valeria-hex-sheriff';
import { VESPERA } from '#core/heroes/data/heroes/vespera';
import { WUKONG_JADE } from '#core/heroes/data/heroes/wukong-jade';
import { AERIA_FROST_ARCHER_KIT } from '#core/heroes/kits/aeria-frost-archer';
import { AGIS_KIT } from '#core/heroes/kits/agis';
import { buildHeroWithKit, type HeroKit } from '#core/heroes/kits/hero-kit';
import { KAZAR_KIT } from '#core/heroes/kits/kazar';
import { KAZIM_KIT } from '#core/heroes/kits/kazim';
import { LAN_ZEPHYR_KIT } from '#core/heroes/kits/lan-zephyr';
import { LIBAI_KIT } from '#core/heroes/kits/libai';
import { ORIK_KIT } from '#core/heroes/kits/orik';
import { VALERIA_HEX_SHERIFF_KIT } from '#core/heroes/kits/valeria-hex-sheriff';
import { VESPERA_KIT } from '#core/heroes/kits/vespera';
import { WUKONG_JADE_KIT } from '#core/heroes/kits/wukong-jade';
import type { HeroDefinition } from '#core/model/hero-definition';

/** Heroes that use the skills from their data, plus a passive and a few effects of their own. */
const HOOKED_HEROES: readonly (readonly [DefinedHero, HeroKit])[] = [
  [LIBAI, LIBAI_KIT],
  [AERIA_FROST_ARCHER, AERIA_FROST_ARCHER_KIT],
  [VALERIA_HEX_SHERIFF, VALERIA_HEX_SHERIFF_KIT],
  [AGIS, AGIS_KIT],
  [ORIK, ORIK_KIT],
  [KAZAR, KAZAR_KIT],
  [VESPERA, VESPERA_KIT],
  [KAZIM, KAZIM_KIT],
  [WUKONG_JADE, WUKONG_JADE_KIT],
  [LAN_ZEPHYR, LAN_ZEPHYR_KIT],
];

/**
 * Derived from the pairs, in the same order, so the ids need no upkeep of their own.
 */
export const HOOKED_ROSTER_IDS: readonly string[] = HOOKED_HEROES.map(([data]) => data.id);

/**
 * Throws on an unknown id instead of returning undefined, so callers should pass an id from
 * HOOKED_ROSTER_IDS. If two pairs shared an id, the first one would win.
 */
export function buildHookedHeroDef(heroId: string): HeroDefinition {
  const hero = HOOKED_HEROES.find(([data]) => data.id === heroId);
  if (!hero) throw new Error(`no hooked hero "${heroId}"`);
  // The pair is spread into the two arguments, so its order of data first and kit second matters.
  return buildHeroWithKit(...hero);
}
