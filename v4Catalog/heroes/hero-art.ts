import { nativeRosterHeroNames } from '#core/catalogs/native-roster';
import { HERO_TEMPLATE_IDS } from '#core/heroes/guest-heroes/guest-heroes';

// Contains only ids and addresses, so that a window showing a portrait does not load all texts of the hero.

/** The heroes with card and portrait art, in the order of the roster. */
export const V1_HERO_IDS: ReadonlySet<string> = new Set([
  ...nativeRosterHeroNames.keys(),
  ...HERO_TEMPLATE_IDS,
]);

export function isV1Hero(heroId: string): boolean {
  return V1_HERO_IDS.has(heroId);
}

export function heroCardImageUrl(heroId: string): string | null {
  return isV1Hero(heroId) ? `/assets/cards/${heroId}.webp` : null;
}

export function heroPortraitUrl(heroId: string): string | null {
  return isV1Hero(heroId) ? `/assets/portraits/${heroId}.png` : null;
}

export function heroSplashUrl(heroId: string): string {
  return `/assets/ui/hero_splash_${heroId}.jpg`;
}
