import { heroCardImageUrl, isV1Hero } from '#catalog/heroes/hero-art';
import { HERO_DISPLAY_RECORDS } from '#catalog/heroes/hero-display';
import { FALLBACK_HERO_ID, type UiHeroRecord, type UiHeroSkin } from '#catalog/heroes/hero-record';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { HERO_TEMPLATE_IDS } from '#core/heroes/guest-heroes/guest-heroes';

/** Not read from the roster itself, which would bring every kit and the simulation with it. */
const ROSTER_IDS = new Set([...HERO_DATA_TABLE.keys(), ...HERO_TEMPLATE_IDS]);

/** Every hero, in the order of the roster. One that has no texts yet borrows those of the fallback hero. */
export const UI_HEROES: readonly UiHeroRecord[] = [...ROSTER_IDS].map((id) => ({
  id,
  isV1: isV1Hero(id),
  portraitUrl: heroCardImageUrl(id),
  ...(HERO_DISPLAY_RECORDS.get(id) ?? HERO_DISPLAY_RECORDS.get(FALLBACK_HERO_ID)!),
}));

export const UI_HERO_BY_ID: ReadonlyMap<string, UiHeroRecord> = new Map(
  UI_HEROES.map((hero) => [hero.id, hero]),
);

/** Never fails: an empty or unknown id gives the fallback hero. */
export function getUiHero(heroId?: string | null): UiHeroRecord {
  return UI_HERO_BY_ID.get(heroId ?? '') ?? UI_HERO_BY_ID.get(FALLBACK_HERO_ID)!;
}

/** The id itself if the catalog holds it, else that of the fallback hero. */
export function resolveUiHeroId(heroId?: string | null): string {
  return getUiHero(heroId).id;
}

export function getLegacyHeroId(heroId?: string | null): string {
  return getUiHero(heroId).legacyHeroId;
}

/** The hero's skin of that id, else its classic one. */
export function getUiSkin(heroId: string, skinId?: string | null): UiHeroSkin {
  const { skins } = getUiHero(heroId);
  return skins.find(({ id }) => id === skinId) ?? skins[0];
}
