import {
  paletteOfTheme,
  parseHexColorWithFallback,
} from '#client/effects/heroes/guest-heroes/effect-palettes';
import type { HeroEffectRow } from '#client/effects/heroes/hero-effect-profiles';
import { CATALOG_HEROES, HERO_TEMPLATES } from '#core/heroes/guest-heroes/guest-heroes';

const MORPHOLOGY_BY_THEME: ReadonlyMap<string | undefined, string> = new Map([
  ['crimson_flame', 'flame'],
  ['celestial_gold', 'gold'],
  ['golden_earth', 'gold'],
  ['frost_mist', 'frost'],
  ['jade_river', 'frost'],
  ['emerald_wind', 'hurricane'],
  ['shadow_void', 'bone'],
]);

/** Uses the colours of the heroes' themes, unless the catalog defines its own. */
export const GUEST_EFFECT_ROWS: readonly HeroEffectRow[] = [
  ...HERO_TEMPLATES.map(({ id, vfxTheme }) => themedRow({ id, vfxTheme })),
  ...CATALOG_HEROES.map(themedRow),
];

function themedRow(hero: {
  id: string;
  vfxTheme?: string;
  primaryColor?: string;
  secondaryColor?: string;
}): HeroEffectRow {
  const { primaryHex, secondaryHex } = paletteOfTheme(hero.vfxTheme);
  // Black cannot be the colour of a light, so it is replaced.
  const color = parseHexColorWithFallback(hero.primaryColor, 0) || primaryHex;
  const secondaryColor = parseHexColorWithFallback(hero.secondaryColor, 0) || secondaryHex;
  return [hero.id, color, secondaryColor, MORPHOLOGY_BY_THEME.get(hero.vfxTheme) ?? 'thunder', 24, 0.44, 3.2];
}
