import type { CurrencyId } from '#shared/economy/currencies';

export type WareKind = 'hero' | 'skin';

/** One way to pay for a hero or skin. */
export interface Price {
  readonly currency: CurrencyId;
  readonly amount: number;
}

/** Owned by every account, so that players have a choice in drafts. The others are sold in the store. */
export const STARTER_HERO_IDS: readonly string[] = [
  'pk_jianxian',
  'vagner',
  'lyra',
  'libai',
  'aeria_frost_archer',
  'valeria_hex_sheriff',
  'agis',
  'orik',
];

export const DEFAULT_HERO_OFFERS: readonly Price[] = [
  { currency: 'spirit_stone', amount: 4800 },
  { currency: 'coupon', amount: 588 },
];

export const FRAGMENT_ITEM_IDS = { hero: 'hero_fragment', skin: 'skin_fragment' } as const;
export const HERO_FRAGMENT_COST = 58;

export const SKIN_RARITIES = {
  rare: { tierZh: '勇者', fragmentCost: 28 },
  epic: { tierZh: '史诗', fragmentCost: 88 },
  legendary: { tierZh: '传说', fragmentCost: 168 },
} as const;

export type SkinRarity = keyof typeof SKIN_RARITIES;

export function skinRarityOf(tierZh: string | undefined): SkinRarity {
  return (['legendary', 'epic'] as const).find((rarity) => SKIN_RARITIES[rarity].tierZh === tierZh) ?? 'rare';
}
