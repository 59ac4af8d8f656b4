/*
 * Defines the shop: an open catalogue and product list, and purchases that need a session. Wares
 * are bought with a currency or exchanged for fragments, crystals have their own exchange, and
 * products are ordered as packs. Each purchase is settled once, so a request repeated after a lost
 * reply does not charge twice.
 */
import type { CrystalExchangeOffer } from '../economy/crystal-offers';
import type { CurrencyBalances, CurrencyId } from '../economy/currencies';
import type { Price, WareKind } from '../economy/hero-offers';
import type { RewardGrant } from '../economy/reward-grants';
import type { ShopPack } from '../economy/shop-packs';
import { allow, get, post, settledOnce } from './operation';

/** A hero without offers is free for everyone. */
export interface CatalogWare {
  id: string;
  offers: readonly Price[];
  fragmentCost?: number;
}

export interface CatalogSkin extends CatalogWare {
  heroId: string;
}

/**
 * `storeCatalog` replies with a `Partial` of this, so callers must cope with any of the lists
 * being absent.
 */
export interface StoreCatalog {
  heroes: readonly CatalogWare[];
  skins: readonly CatalogSkin[];
  weeklyFree: { heroIds: readonly string[] };
  crystalVault: readonly CrystalExchangeOffer[];
}

/** A pack as sold by the server, which may also unlock a rune. */
export interface ShopProduct extends Omit<ShopPack, 'grants'> {
  readonly grants: readonly (RewardGrant | { readonly type: 'rune'; readonly id: string })[];
}

/** Number of purchases in the current period of each product's limit. */
export type PurchaseCounts = Readonly<Record<string, { bought: number }>>;

/**
 * `createOrder` returns this without balances. As the status may be an intermediate one, receiving
 * an order does not prove that the goods have arrived.
 */
export interface ShopOrder {
  orderId: string;
  productId: string;
  priceAmount: number;
  priceCurrency: CurrencyId;
  /** "wallet" means in-game currency. */
  channel: string;
  /** "delivered", "refunded", or an intermediate state. */
  status: string;
  createdAt: string;
}

/**
 * `buy` names the currency because a ware can have several offers, while `exchangeStore` needs
 * just the kind and id.
 */
export const STORE_OPERATIONS = {
  storeCatalog: allow('open', get('/store/catalog').answers<Partial<StoreCatalog>>()),
  shopProducts: allow('open', get('/store/products').answers<{ products: readonly ShopProduct[] }>()),
  shopLimits: get('/store/limits').answers<{ limits: PurchaseCounts }>(),
  /** Newest first. */
  shopOrders: get('/store/orders').answers<{ orders: ShopOrder[] }>(),
  createOrder: settledOnce(
    post('/store/orders', (productId: string) => ({ productId })).answers<{ order: ShopOrder }>(),
  ),
  buy: settledOnce(
    post('/store/buy', (kind: WareKind, id: string, currency: CurrencyId) => ({
      kind,
      id,
      currency,
    })).answers<{
      balances: CurrencyBalances;
    }>(),
  ),
  exchangeStore: settledOnce(
    post('/store/fragments', (kind: WareKind, id: string) => ({ kind, id })).answers<{
      fragmentItemId: string;
      remainingFragments: number;
      balances: CurrencyBalances;
    }>(),
  ),
  exchangeCrystal: settledOnce(
    post('/store/crystals', (id: string) => ({ id })).answers<
      Pick<CrystalExchangeOffer, 'crystal' | 'kind' | 'targetId'> & {
        /**
         * What is left after the exchange, so the caller need not subtract the cost itself.
         */
        remainingCrystals: number;
        balances: CurrencyBalances;
      }
    >(),
  ),
};
