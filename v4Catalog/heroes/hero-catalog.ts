import { heroCardImageUrl, isV1Hero } from '#catalog/heroes/hero-art';
import { HERO_DISPLAY_RECORDS } from '#catalog/heroes/hero-display';
import { FALLBACK_HERO_ID, type UiHeroRecord, type UiHeroSkin } from '#catalog/heroes/hero-record';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { HERO_TEMPLATE_IDS } from '#core/heroes/guest-heroes/guest-heroes';

/** The ids are not taken from the roster itself, because that would load the whole simulation. */
const ROSTER_IDS = new Set([...HERO_DATA_TABLE.keys(), ...HERO_TEMPLATE_IDS]);

/** All heroes in the order of the roster. Heroes without texts use those of the fallback hero. */
export const UI_HEROES: readonly UiHeroRecord[] = [...ROSTER_IDS].map((id) => ({
  id,
  isV1: isV1Hero(id),
  portraitUrl: heroCardImageUrl(id),
  ...(HERO_DISPLAY_RECORDS.get(id) ?? HERO_DISPLAY_RECORDS.get(FALLBACK_HERO_ID)!),
}));

export const UI_HERO_BY_ID: ReadonlyMap<string, UiHeroRecord> = new Map(
  UI_HEROES.map((hero) => [hero.id, hero]),
);

/** Returns the fallback hero if the id is empty or unknown. */
export function getUiHero(heroId?: string | null): UiHeroRecord {
  return UI_HERO_BY_ID.get(heroId ?? '') ?? UI_HERO_BY_ID.get(FALLBACK_HERO_ID)!;
}

/** Returns the id of the fallback hero if the id is empty or unknown. */
export function resolveUiHeroId(heroId?: string | null): string {
  return getUiHero(heroId).id;
}

export function getLegacyHeroId(heroId?: string | null): string {
  return getUiHero(heroId).legacyHeroId;
}

/** Returns the hero's classic skin if there is no skin with this id. */
export function getUiSkin(heroId: string, skinId?: string | null): UiHeroSkin {
  const { skins } = getUiHero(heroId);
  return skins.find(({ id }) => id === skinId) ?? skins[0];
}
