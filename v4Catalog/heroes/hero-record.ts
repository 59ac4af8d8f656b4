import type { HeroRole } from '#core/heroes/data/hero-classes';
import { DEFAULT_HERO_ID } from '#core/model/hero-definition';
import type { RunePage } from '#core/model/runes';

/** The hero shown for unknown ids. */
export const FALLBACK_HERO_ID = DEFAULT_HERO_ID;

export { type HeroRole, ROLE_NAMES_ZH, roleOfClass } from '#core/heroes/data/hero-classes';

export const FACTION_NAMES_EN: ReadonlyMap<string, string> = new Map([
  ['沧江烟波渡', 'Emerald River Guild'],
  ['天阙皇朝', 'Celestial Imperial Court'],
  ['锦衣玄司', 'Embroidered Shadow Bureau'],
  ['玄穹剑宗', 'Azure Vault Sword Sect'],
  ['朔漠铁骑', 'Northern Steppe Iron Horde'],
  ['赤锋盟', 'Crimson Tide Brotherhood'],
  ['玄墨铁盟', 'Mohist Iron Guild'],
  ['幽霜秘境', 'Frostveil Sanctum'],
]);

/** Data about a hero for the screens. */
export interface UiHeroRecord extends HeroDisplay {
  readonly id: string;
  /** Whether there is a card and a portrait picture of the hero. */
  readonly isV1: boolean;
  /** Address of the card picture. */
  readonly portraitUrl: string | null;
}

export interface HeroDisplay {
  readonly splashUrl: string;
  /** The hero that these texts belong to. Only differs from the hero itself if it has no texts of its own. */
  readonly legacyHeroId: string;
  readonly nameZh: string;
  readonly nameEn: string;
  readonly titleZh: string;
  readonly titleEn: string;
  readonly role: HeroRole;
  readonly race: string;
  readonly speciesZh: string;
  readonly factionZh: string;
  readonly lanesZh: string;
  readonly lanesEn: string;
  /** From 1 (easiest) to 3. */
  readonly difficulty: number;
  readonly accentColor: string;
  readonly secondaryColor: string;
  readonly loreZh: string;
  readonly loreEn: string;
  readonly comboZh: string;
  readonly comboEn: string;
  readonly ratings: UiHeroRatings;
  readonly passiveDescZh: string;
  readonly passiveDescEn: string;
  /** In the order Q, W, E, R. */
  readonly skillDescsZh: readonly string[];
  readonly skillDescsEn: readonly string[];
  readonly recommendedItems: readonly string[];
  readonly recommendedRune: RunePage;
  /** The classic skin comes first. */
  readonly skins: readonly [UiHeroSkin, ...UiHeroSkin[]];
}

/** Whole numbers from 0 to 10. */
export type UiHeroRatings = Readonly<Record<'attack' | 'magic' | 'defense' | 'control', number>>;

export type SkinTier = 'classic' | 'epic' | 'legendary' | 'collector';

export interface UiHeroSkin {
  readonly id: string;
  readonly nameZh: string;
  readonly nameEn: string;
  readonly tier: SkinTier;
  readonly priceCoupons: number;
  readonly accent: string;
}
