import { setBalances } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { readStored, wholeOr, writeStored } from '#app/settings/stored-record';
import type { CurrencyBalances } from '#shared/economy/currencies';
import { fieldsOf } from '#shared/platform/outside-fields';

/* What is earned and spent without a server. It belongs to the device, and never meets an account's balances. */

const WALLET_KEY = 'vantor_rift_device_wallet_v1';

export function loadDeviceWallet(): Required<CurrencyBalances> {
  const { spirit_stone, jade, coupon } = fieldsOf(readStored(WALLET_KEY));
  return {
    spirit_stone: wholeOr(spirit_stone, 12800),
    jade: wholeOr(jade, 480),
    coupon: wholeOr(coupon, 1680),
  };
}

/**
 * The one way in which it changes: the operation gets the balances of this moment, and those that it answers are kept
 * and shown. `changeDeviceWallet((balances) => ({ balances: addGrants(balances, rewards) }))`.
 */
export function changeDeviceWallet<Reply extends { balances: CurrencyBalances }>(
  operation: (balances: Required<CurrencyBalances>) => Reply,
): Reply {
  const reply = operation(loadDeviceWallet());
  writeStored(WALLET_KEY, reply.balances);
  showDeviceWallet();
  return reply;
}

/** Puts it into the profile, unless that is an account's. */
export function showDeviceWallet(): void {
  if (!apiClient.loggedIn) setBalances(loadDeviceWallet());
}
