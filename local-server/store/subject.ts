/*
 * Connects the store to the server: it pairs each store operation with the shape its input must
 * have and the function that answers it. Purchases and orders are handed on to their own modules,
 * while the catalog and product lists are answered here. `STORE` bundles these handlers with the
 * order tables and a start step that tells the lobby which heroes are free.
 */
import * as v from 'valibot';
import type { STORE_OPERATIONS } from '#shared/account-api/store';
import { CRYSTAL_EXCHANGE_OFFERS } from '#shared/economy/crystal-offers';
import { CURRENCY_IDS } from '#shared/economy/currencies';
import { ID, NOTHING } from '../frame/shapes';
import type { Handlers, Subject } from '../frame/subject';
import { serveLobby } from '../lobby/neighbours';
import { HERO_WARES, PRODUCTS, SKIN_WARES, weeklyFreeHeroIds } from './catalog';
import { countPurchases, listOrders, ORDER_TABLES, placeOrder } from './orders';
import { buyWare, exchangeCrystal, exchangeFragments } from './purchases';

/**
 * Shared by `buy` and `exchangeStore`. `findWare` looks up every kind but `hero` among the skins,
 * so it relies on this list of two.
 */
const WARE = { kind: v.picklist(['hero', 'skin']), id: ID };

const handlers: Handlers<typeof STORE_OPERATIONS> = {
  storeCatalog: {
    shape: NOTHING,
    // The free heroes are worked out from the server's clock at each request, so they change with
    // the week without a restart.
    answer: ({ server }) => ({
      heroes: HERO_WARES,
      skins: SKIN_WARES,
      weeklyFree: { heroIds: weeklyFreeHeroIds(server.clock.now()) },
      crystalVault: CRYSTAL_EXCHANGE_OFFERS,
    }),
  },
  shopProducts: { shape: NOTHING, answer: () => ({ products: PRODUCTS.filter(({ onShelf }) => onShelf) }) },
  shopLimits: { shape: NOTHING, answer: (call) => ({ limits: countPurchases(call) }) },
  shopOrders: { shape: NOTHING, answer: (call) => ({ orders: listOrders(call) }) },
  createOrder: {
    shape: v.object({ productId: ID }),
    answer: (call, { productId }) => ({ order: placeOrder(call, productId) }),
  },
  buy: { shape: v.object({ ...WARE, currency: v.picklist(CURRENCY_IDS) }), answer: buyWare },
  exchangeStore: { shape: v.object(WARE), answer: exchangeFragments },
  exchangeCrystal: { shape: v.object({ id: ID }), answer: exchangeCrystal },
};

/**
 * `satisfies` checks the object but keeps the exact names of its handlers, which a `Subject`
 * annotation would widen. The list of all subjects needs them to find operations without a
 * handler.
 */
export const STORE = {
  name: 'store',
  migrations: [ORDER_TABLES],
  handlers,
  start: (server) => serveLobby(server, { freeHeroes: () => weeklyFreeHeroIds(server.clock.now()) }),
} satisfies Subject;
