/*
 * Sells shop products for wallet currency and keeps the order history. `placeOrder` runs its
 * checks, moves money and goods in one ledger call, and then records the order. The rows of
 * `shop_orders` are also what purchase limits are counted from, so a sale without a row would not
 * count towards its limit.
 */
import type { PurchaseCounts, ShopOrder, ShopProduct } from '#shared/account-api/store';
import type { CurrencyId } from '#shared/economy/currencies';
import { DAY_MS, economyDayStart } from '#shared/economy/economy-day';
import { MAX_ACCOUNT_LEVEL } from '#shared/economy/progression';
import { limitPeriodStart } from '#shared/economy/shop-packs';
import { levelOf } from '../accounts/accounts';
import { refuse } from '../frame/refusal';
import { dateText } from '../frame/server';
import type { Call } from '../frame/subject';
import { ownsForGood } from '../wallet/holdings';
import { applyLedger } from '../wallet/ledger';
import { PRODUCTS, trialOf } from './catalog';

/**
 * The index suits `countBought`, which fixes account and product and takes a range of `at`.
 */
export const ORDER_TABLES = `
  CREATE TABLE shop_orders (
    id INTEGER PRIMARY KEY,
    account_id TEXT NOT NULL REFERENCES accounts,
    product_id TEXT NOT NULL,
    currency TEXT NOT NULL,
    amount INTEGER NOT NULL,
    at INTEGER NOT NULL
  );
  CREATE INDEX shop_orders_of_account ON shop_orders (account_id, product_id, at);
`;

interface OrderRow {
  id: number;
  product_id: string;
  currency: CurrencyId;
  /**
   * Price and currency are copied from the product at the time of sale, so a later change in the
   * catalog doesn't alter old orders.
   */
  amount: number;
  at: number;
}

const MOST_ORDERS_LISTED = 50;

/** Paid with the wallet's currency, so the goods are delivered immediately. */
export function placeOrder(call: Call, productId: string): ShopOrder {
  const { server, accountId } = call;
  const product = PRODUCTS.find(({ id }) => id === productId) ?? refuse('PRODUCT_NOT_FOUND');
  const { price, limit, grants } = product;
  if (!product.onShelf) refuse('PRODUCT_OFF_SHELF');
  // Orders already placed are counted, hence `>=`: with a limit of 1 the first purchase sees 0 and
  // passes, the second sees 1 and is refused.
  if (limit && countBought(call, product) >= limit.count) refuse('PURCHASE_LIMIT', { limit: limit.count });
  if (productId === 'exp_double_1d' && levelOf(server, accountId) === MAX_ACCOUNT_LEVEL)
    refuse('PURCHASE_LIMIT', { limit: { zh: '账号已满级', en: 'you are at the highest level' } });
  // Only trial cards can count as owned here. For any other grant, such as a rune, the result is
  // falsy.
  const isOwned = (grant: ShopProduct['grants'][number]) => {
    const trial = grant.type === 'item' && trialOf(grant.id);
    return trial && ownsForGood(server, accountId, trial);
  };
  // Refuses only if every grant is a trial of something the account owns for good. A pack with one
  // other item in it can still be bought.
  if (grants.every(isOwned)) refuse('ALREADY_OWNED');
  // Comes before the insert, so if the ledger throws, no order is recorded.
  applyLedger(server, {
    accountId,
    reason: `store:${productId}`,
    spend: [{ type: 'currency', ...price }],
    grant: grants,
  });
  const sql = 'INSERT INTO shop_orders VALUES (NULL, ?, ?, ?, ?, ?)';
  server.db.run(sql, accountId, productId, price.currency, price.amount, server.clock.now());
  // Nothing is awaited since the insert, so the account's newest order is the one just placed.
  // Reading it back gives it the same form as in the list.
  return listOrders(call, 1)[0]!;
}

export function listOrders({ server, accountId }: Call, most = MOST_ORDERS_LISTED): ShopOrder[] {
  const sql = 'SELECT * FROM shop_orders WHERE account_id = ? ORDER BY id DESC LIMIT ?';
  // Row 42 becomes VR00000042. Channel and status are constants because payment and delivery are
  // over by the time a row exists.
  return server.db.all<OrderRow>(sql, accountId, most).map((row) => ({
    orderId: `VR${String(row.id).padStart(8, '0')}`,
    productId: row.product_id,
    priceAmount: row.amount,
    priceCurrency: row.currency,
    channel: 'wallet',
    status: 'delivered',
    createdAt: dateText(row.at),
  }));
}

export function countPurchases(call: Call): PurchaseCounts {
  // Products without a limit are left out of the result rather than listed with 0.
  const limited = PRODUCTS.filter(({ limit }) => limit);
  return Object.fromEntries(limited.map((product) => [product.id, { bought: countBought(call, product) }]));
}

function countBought({ server, accountId }: Call, { id, limit }: ShopProduct): number {
  const now = server.clock.now();
  // The range includes its start and excludes its end, so an order placed exactly when a day
  // begins belongs to the new day alone. A start of 0 counts everything, with no upper bound by
  // day.
  const since = limitPeriodStart(limit, now);
  // The clock may have been ahead: what was bought on a later day only counts on that day.
  const until = since > 0 ? economyDayStart(now) + DAY_MS : Number.MAX_SAFE_INTEGER;
  const sql = `SELECT COUNT(*) AS bought FROM shop_orders
               WHERE account_id = ? AND product_id = ? AND at >= ? AND at < ?`;
  return server.db.get<{ bought: number }>(sql, accountId, id, since, until)!.bought;
}
