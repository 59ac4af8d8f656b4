/*
 * Turns a hero id into the colours and particle styles that its effects are drawn with. A fixed
 * table of themes is the base. A catalog hero starts from its theme, puts its own colours over it
 * and is cached under its id; other ids are matched to a theme by id or family. The gold theme
 * catches whatever is left, so callers get a palette even for an unknown id.
 */
import { HeroParticleStyle } from '#client/effects/heroes/point-particle';
import { getCatalogHero, HERO_TEMPLATE_VISUALS } from '#core/heroes/guest-heroes/guest-heroes';

/** The colours of a hero without its own effects. */
export interface NativeHeroVfxPalette {
  id: string;
  labelZh: string;
  coreHex: number;
  primaryHex: number;
  secondaryHex: number;
  deepHex: number;
  goldHex: number;
  waveStyle: HeroParticleStyle;
  sparkStyle: HeroParticleStyle;
}

const { Ember, Spark, Shard, Star, Petal } = HeroParticleStyle;

const THEMES = [
  ['celestial_gold', '九霄天光 · 帝尊金芒', 0xfffbeb, 0xd97706, 0xfacc15, 0x451a03, 0xfef08a, Spark, Star],
  ['crimson_flame', '赤焰战魂 · 破阵烈火', 0xfff7ed, 0xea580c, 0xdc2626, 0x450a0a, 0xfde047, Shard, Spark],
  ['emerald_wind', '青绿罡风 · 灵木翠澜', 0xecfdf5, 0x059669, 0x34d399, 0x022c22, 0xd9f99d, Petal, Spark],
  ['frost_mist', '玄冰烟波 · 沧溟寒霜', 0xf0f9ff, 0x0284c7, 0x38bdf8, 0x082f49, 0xbae6fd, Shard, Star],
  ['golden_earth', '镇岳玄黄 · 磐石金罡', 0xfefce8, 0xb45309, 0xf59e0b, 0x451a03, 0xfef3c7, Shard, Ember],
  ['jade_river', '灵泉碧涛 · 琉璃清波', 0xecfeff, 0x0d9488, 0x2dd4bf, 0x042f2e, 0xa5f3fc, Petal, Spark],
  ['lotus_rose', '霞绯灵莲 · 罗刹仙岚', 0xfff1f2, 0xe11d48, 0xf472b6, 0x4c0519, 0xfbcfe8, Petal, Star],
  ['shadow_void', '幽冥玄影 · 紫渊噬魂', 0xf5f3ff, 0x7c3aed, 0xa855f7, 0x1e0538, 0xddd6fe, Shard, Star],
] as const;

export const NATIVE_HERO_VFX_PALETTES: ReadonlyMap<string, NativeHeroVfxPalette> = new Map(
  THEMES.map(([id, labelZh, coreHex, primaryHex, secondaryHex, deepHex, goldHex, waveStyle, sparkStyle]) => [
    id,
    { id, labelZh, coreHex, primaryHex, secondaryHex, deepHex, goldHex, waveStyle, sparkStyle },
  ]),
);

/** Themes for heroes that the catalog lacks, by their id or the part of it before the first "_". */
export const NATIVE_HERO_VFX_ALIASES: ReadonlyMap<string, string> = new Map();

export function hasNativeHeroVfxAlias(heroId: string | undefined): boolean {
  return !!heroId && byIdOrFamily(NATIVE_HERO_VFX_ALIASES, heroId) !== undefined;
}

/**
 * An absent or unknown theme gives 'celestial_gold', so that row must stay in THEMES: the `!`
 * relies on it.
 */
export function paletteOfTheme(theme: string | undefined): NativeHeroVfxPalette {
  return NATIVE_HERO_VFX_PALETTES.get(theme ?? '') ?? NATIVE_HERO_VFX_PALETTES.get('celestial_gold')!;
}

/**
 * Holds only palettes built for catalog heroes. Later calls share the same object, so callers must
 * not change it.
 */
const derivedPalettes = new Map<string, NativeHeroVfxPalette>();

/** Also accepts the id of a theme. */
export function resolveNativeHeroVfxPalette(heroId = ''): NativeHeroVfxPalette {
  // Themes are looked up first, so a theme id wins over a hero id that is spelled the same.
  const known = NATIVE_HERO_VFX_PALETTES.get(heroId) ?? derivedPalettes.get(heroId);
  if (known) return known;
  const hero = getCatalogHero(heroId);
  if (!hero) {
    return paletteOfTheme(
      byIdOrFamily(NATIVE_HERO_VFX_ALIASES, heroId) ?? byIdOrFamily(HERO_TEMPLATE_VISUALS, heroId)?.vfxTheme,
    );
  }
  const base = paletteOfTheme(hero.vfxTheme);
  // Parsed ahead of the object because deepHex is derived from it: the dark shade follows the
  // hero's own colour, not the theme's.
  const primaryHex = parseHexColorWithFallback(hero.primaryColor, base.primaryHex);
  const palette = {
    ...base,
    labelZh: `${hero.nameZh} · 原生特效`,
    primaryHex,
    secondaryHex: parseHexColorWithFallback(hero.secondaryColor, base.secondaryHex),
    deepHex: scaleColorChannels(primaryHex, 0.24),
  };
  derivedPalettes.set(heroId, palette);
  return palette;
}

/**
 * Undefined, empty or non-hex text parses to NaN and gives the fallback, while a real 0 (black) is
 * kept.
 */
export function parseHexColorWithFallback(text: string | undefined, fallback: number): number {
  const hex = Number.parseInt(text?.replace(/^#/, '') ?? '', 16);
  return Number.isNaN(hex) ? fallback : hex;
}

/**
 * Scales each 8-bit channel by itself. 0xd97706 at 0.24 gives 52, 29 and 1, which is 0x341d01. The
 * factor must lie between 0 and 1, or a channel would spill into its neighbour.
 */
export function scaleColorChannels(hex: number, factor = 0.28): number {
  const channel = (shift: number) => Math.round(((hex >> shift) & 0xff) * factor) << shift;
  return channel(16) | channel(8) | channel(0);
}

/**
 * The exact id wins over the family: 'vezore_red' is tried whole and then as 'vezore'.
 */
function byIdOrFamily<Row>(table: ReadonlyMap<string, Row>, heroId: string): Row | undefined {
  return table.get(heroId) ?? table.get(heroId.split('_')[0]!);
}
