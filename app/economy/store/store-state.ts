import { balancesOf } from '#app/account/account-model';
import type { AccountProfile } from '#app/account/account-profile';
import { apiClient } from '#app/account/api-client';
import type { RewardsView } from '#app/economy/rewards/currency-wallet-panel.tsx';
import type { HeroRole } from '#catalog/heroes/hero-record';
import type {
  CatalogSkin,
  CatalogWare,
  PurchaseCounts,
  ShopOrder,
  ShopProduct,
} from '#shared/account-api/store';
import { CRYSTAL_EXCHANGE_OFFERS, type CrystalExchangeOffer } from '#shared/economy/crystal-offers';
import type { CurrencyBalances, CurrencyId } from '#shared/economy/currencies';
import type { WareKind } from '#shared/economy/hero-offers';
import type { RewardGrant } from '#shared/economy/reward-grants';
import { SHOP_PACKS } from '#shared/economy/shop-packs';

export const STORE_TABS = ['home', 'goods', 'exchange', 'welfare'] as const;
export type StoreTab = (typeof STORE_TABS)[number];
export type StoreRail = 'hot' | 'new' | 'sale' | 'return';

/** The open part of the store with its filters. */
export interface StorePlace {
  tab: StoreTab;
  rail: StoreRail;
  goods: 'featured' | WareKind | ShopProduct['category'];
  exchange: WareKind | CrystalExchangeOffer['crystal'];
  role: 'all' | HeroRole;
  priceFilter: 'all' | CurrencyId;
  search: string;
  rewards: RewardsView;
  /** The currency whose ways of earning it are shown. */
  currencyFocus: CurrencyId;
}

/** What the player gets, and what it costs. */
export interface Bargain {
  name: string;
  cost: RewardGrant;
}

/** Asked before a bargain is paid for. */
export interface PurchaseQuestion extends Bargain {
  left: number;
  answer: (isAgreed: boolean) => void;
}

export interface StoreState extends StorePlace {
  wallet: CurrencyBalances;
  /** Only heroes that the player owns permanently, not those on trial. */
  ownedHeroIds: ReadonlySet<string>;
  ownedSkinIds: ReadonlySet<string>;
  itemCounts: ReadonlyMap<string, number>;
  limits: PurchaseCounts;
  /** Undefined until they have been loaded, null if that failed. */
  orders: readonly ShopOrder[] | null | undefined;

  serverHeroes: readonly CatalogWare[];
  serverSkins: readonly CatalogSkin[];
  weeklyFree: ReadonlySet<string>;
  crystalOffers: readonly CrystalExchangeOffer[];
  products: readonly ShopProduct[];
  /** Whether the player can be paid for videos, which not every server offers. */
  hasVideos: boolean;

  question: PurchaseQuestion | undefined;
  busyActionId: string | undefined;
  /** The currency that was missing for the last refused purchase. */
  shortage: CurrencyId | undefined;
}

/** Shown until the server has answered, and while there is no server. */
export function openingStoreState(
  profile: AccountProfile,
  { tab = 'home', goods = 'featured', currencyFocus }: Partial<StorePlace>,
): StoreState {
  return {
    tab,
    goods,
    rewards: currencyFocus ? 'earn' : 'ads',
    currencyFocus: currencyFocus ?? 'spirit_stone',
    rail: 'hot',
    exchange: 'skin',
    role: 'all',
    priceFilter: 'all',
    search: '',
    wallet: balancesOf(profile),
    ownedHeroIds: new Set(profile.ownedHeroes),
    ownedSkinIds: new Set(),
    itemCounts: new Map(profile.items.map(({ itemId, quantity }) => [itemId, quantity])),
    limits: {},
    orders: apiClient.loggedIn ? undefined : [],
    serverHeroes: [],
    serverSkins: [],
    weeklyFree: new Set(),
    crystalOffers: CRYSTAL_EXCHANGE_OFFERS,
    products: SHOP_PACKS.filter(({ onShelf }) => onShelf),
    hasVideos: false,
    question: undefined,
    busyActionId: undefined,
    shortage: undefined,
  };
}

/** Opens a category and removes filters that could hide its products. */
export function toGoods(goods: StorePlace['goods'], search = ''): Partial<StorePlace> {
  return { tab: 'goods', goods, search, role: 'all' };
}

export function toVideos(): Partial<StorePlace> {
  return { tab: 'welfare', rewards: 'ads' };
}
