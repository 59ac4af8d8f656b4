/*
 * Joins each hero's written texts with the data used in matches. The list below fixes which heroes
 * take part, and tabulateHeroes walks it, looks up the match data under the same id and hands both
 * to a callback. Callers thus get one row per hero, keyed by id.
 */
import type { HeroV1Meta } from '#catalog/heroes/hero-meta';
import { AERIA_FROST_ARCHER_META } from '#catalog/heroes/metadata/aeria-frost-archer';
import { AGIS_META } from '#catalog/heroes/metadata/agis';
import { KAZAR_META } from '#catalog/heroes/metadata/kazar';
import { KAZIM_META } from '#catalog/heroes/metadata/kazim';
import { LAN_ZEPHYR_META } from '#catalog/heroes/metadata/lan-zephyr';
import { LIBAI_META } from '#catalog/heroes/metadata/libai';
import { LYRA_META } from '#catalog/heroes/metadata/lyra';
import { ORIK_META } from '#catalog/heroes/metadata/orik';
import { PK_JIANXIAN_META } from '#catalog/heroes/metadata/pk-jianxian';
import { VAGNER_META } from '#catalog/heroes/metadata/vagner';
import { VALERIA_HEX_SHERIFF_META } from '#catalog/heroes/metadata/valeria-hex-sheriff';
import { VESPERA_META } from '#catalog/heroes/metadata/vespera';
import { WUKONG_JADE_META } from '#catalog/heroes/metadata/wukong-jade';
import type { HeroBuildData, HeroData, HeroSkinData } from '#core/heroes/data/hero-data';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { SkillKey } from '#core/model/basics';

/**
 * The order here becomes the iteration order of the maps that tabulateHeroes returns.
 */
export const HERO_V1_METADATA: readonly HeroV1Meta[] = [
  PK_JIANXIAN_META,
  VAGNER_META,
  LYRA_META,
  LIBAI_META,
  AERIA_FROST_ARCHER_META,
  VALERIA_HEX_SHERIFF_META,
  AGIS_META,
  ORIK_META,
  KAZAR_META,
  VESPERA_META,
  KAZIM_META,
  WUKONG_JADE_META,
  LAN_ZEPHYR_META,
];

/** Builds a map by hero id from each hero's texts and the data used in matches. */
export function tabulateHeroes<Row>(
  build: (meta: HeroV1Meta, data: WholeHeroData) => Row,
): ReadonlyMap<string, Row> {
  // The cast hides a failed lookup: an id absent from HERO_DATA_TABLE would reach build as
  // undefined, so a hero must be in that table before it is listed above. If two entries shared an
  // id, the later row would win.
  return new Map(
    HERO_V1_METADATA.map((meta) => [meta.id, build(meta, HERO_DATA_TABLE.get(meta.id) as WholeHeroData)]),
  );
}

/** Some fields are optional for the simulation, but heroes with metadata have all of them. */
export type WholeHeroData = Required<HeroData> & {
  /**
   * Required only reaches one level deep, so nested objects need their own. The tuple lets
   * skins[0] be read without a check.
   */
  readonly skins: readonly [Required<HeroSkinData>];
  readonly skills: Readonly<Record<SkillKey, { readonly description: string }>>;
  readonly recommendedBuild: Required<HeroBuildData>;
};
