/*
 * Sells currency packs without an account, with the wallet and the purchase counts stored on the
 * device. `buyOnDevice` checks the contents, the limit and the balance, then records the purchase
 * and changes the wallet. Counts belong to a limit period, and `countBought` applies that rule for
 * buying and for display alike.
 */
import { changeDeviceWallet, loadDeviceWallet } from '#app/economy/device-wallet';
import { readStored, wholeOr, writeStored } from '#app/settings/stored-record';
import type { PurchaseCounts, ShopProduct } from '#shared/account-api/store';
import type { CurrencyBalances } from '#shared/economy/currencies';
import { addGrants, type CurrencyGrant } from '#shared/economy/reward-grants';
import { limitPeriodStart } from '#shared/economy/shop-packs';
import { fieldsOf } from '#shared/text/outside-values';

const PURCHASES_KEY = 'vantor_rift_device_purchases_v1';

export type DevicePurchase =
  { ok: true; balances: CurrencyBalances } | { ok: false; reason: 'needs_account' | 'sold_out' | 'short' };

/** The device has no bag, so only products that contain nothing but currencies can be bought. */
export function isSoldOnDevice(
  product: ShopProduct,
): product is ShopProduct & { grants: readonly CurrencyGrant[] } {
  // As a type guard this also narrows the grants, which lets `buyOnDevice` pass them to
  // `addGrants`.
  return product.grants.every((grant) => grant.type === 'currency');
}

export function buyOnDevice(product: ShopProduct): DevicePurchase {
  const { id, price, limit } = product;
  const bought = countBought(product);
  if (!isSoldOnDevice(product)) return { ok: false, reason: 'needs_account' };
  if (limit && bought >= limit.count) return { ok: false, reason: 'sold_out' };
  if (loadDeviceWallet()[price.currency] < price.amount) return { ok: false, reason: 'short' };
  // Stores the start of the period along with the count. With 2 bought in an earlier period,
  // `countBought` gives 0 and this writes 1.
  const count = { since: limitPeriodStart(limit, Date.now()), bought: bought + 1 };
  // The old record is spread first so that the counts of other products are kept.
  writeStored(PURCHASES_KEY, { ...fieldsOf(readStored(PURCHASES_KEY)), [id]: count });
  // The price is taken off before the grants are added, so a pack that pays out its own price
  // currency adds to the reduced balance.
  return changeDeviceWallet((wallet) => ({
    ok: true as const,
    balances: addGrants(
      { ...wallet, [price.currency]: wallet[price.currency] - price.amount },
      product.grants,
    ),
  }));
}

export function countDevicePurchases(products: readonly ShopProduct[]): PurchaseCounts {
  return Object.fromEntries(products.map((product) => [product.id, { bought: countBought(product) }]));
}

function countBought({ id, limit }: ShopProduct): number {
  const { since, bought } = fieldsOf(fieldsOf(readStored(PURCHASES_KEY))[id]);
  // A count from another period is ignored, so no cleanup is needed when a new one begins. A
  // missing or unreadable entry counts as 0.
  return since === limitPeriodStart(limit, Date.now()) ? wholeOr(bought, 0) : 0;
}
