import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { CatalogSkin, CatalogWare, ShopProduct } from '#shared/account-api/store';
import { DAY_MS, economyWeek } from '#shared/economy/economy-day';
import {
  DEFAULT_HERO_OFFERS,
  HERO_FRAGMENT_COST,
  type Price,
  SKIN_RARITIES,
  STARTER_HERO_IDS,
  skinRarityOf,
  type WareKind,
} from '#shared/economy/hero-offers';
import { SHOP_PACKS } from '#shared/economy/shop-packs';

/** Matches also pay in diamonds, so heroes can be bought with them too. */
const HERO_OFFERS: readonly Price[] = [...DEFAULT_HERO_OFFERS, { currency: 'jade', amount: 688 }];
const FREE_HEROES_A_WEEK = 2;

export const HERO_WARES: readonly CatalogWare[] = [...HERO_DATA_TABLE.keys()].map((id) =>
  STARTER_HERO_IDS.includes(id)
    ? { id, offers: [] }
    : { id, offers: HERO_OFFERS, fragmentCost: HERO_FRAGMENT_COST },
);

/** Classic skins come with the hero, so only skins with a price are sold. */
export const SKIN_WARES: readonly CatalogSkin[] = [...HERO_DATA_TABLE].flatMap(([heroId, { skins = [] }]) =>
  skins.flatMap(({ id, tier, priceCoupon }) => {
    if (!priceCoupon) return [];
    const { fragmentCost } = SKIN_RARITIES[skinRarityOf(tier)];
    return { id, heroId, offers: [{ currency: 'coupon', amount: priceCoupon }], fragmentCost };
  }),
);

export const PRODUCTS: readonly ShopProduct[] = [
  ...SHOP_PACKS,
  {
    id: 'rune_attack_speed',
    name: '「攻速」符文碎片',
    desc: '永久解锁，可在灵纹工坊装配到任意命符页',
    category: 'item',
    price: { currency: 'spirit_stone', amount: 450 },
    grants: [{ type: 'rune', id: 'attack_speed' }],
    limit: { period: 'forever', count: 1 },
    onShelf: true,
  },
];

const TRIAL_MS = 3 * DAY_MS;

/** What a trial card unlocks, or undefined for other items. */
export function trialOf(itemId: string) {
  const [, kind, id = ''] = /^(hero|skin)_trial_(.+)$/.exec(itemId) ?? [];
  const isKnown = kind === 'hero' ? HERO_DATA_TABLE.has(id) : SKIN_WARES.some((skin) => skin.id === id);
  return isKnown ? { type: kind as WareKind, id, forMs: TRIAL_MS } : undefined;
}

/** The free heroes of a week. All heroes that are for sale take turns. */
export function weeklyFreeHeroIds(now: number): string[] {
  const sold = HERO_WARES.filter(({ offers }) => offers.length > 0);
  const first = economyWeek(now) * FREE_HEROES_A_WEEK;
  return Array.from({ length: FREE_HEROES_A_WEEK }, (_, turn) => sold[(first + turn) % sold.length]!.id);
}
