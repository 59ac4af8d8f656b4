import { setBalances } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { readStored, wholeOr, writeStored } from '#app/settings/stored-record';
import type { CurrencyBalances } from '#shared/economy/currencies';
import { addGrants, type RewardGrant } from '#shared/economy/reward-grants';
import { fieldsOf } from '#shared/text/outside-values';

/*
 * The currencies of a player without an account. They belong to the device and are never mixed with those of
 * an account.
 */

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
 * All changes of the wallet go through here. The operation receives the current balances and returns the new
 * ones, which are stored and shown.
 */
export function changeDeviceWallet<Reply extends { balances: CurrencyBalances }>(
  operation: (balances: Required<CurrencyBalances>) => Reply,
): Reply {
  const reply = operation(loadDeviceWallet());
  writeStored(WALLET_KEY, reply.balances);
  showDeviceWallet();
  return reply;
}

/** Only currencies are paid, because the device has no bag. */
export function payOnDevice(rewards: readonly RewardGrant[]): void {
  changeDeviceWallet((balances) => ({ balances: addGrants(balances, rewards) }));
}

/** Shows the balances in the profile, unless an account is signed in. */
export function showDeviceWallet(): void {
  if (!apiClient.loggedIn) setBalances(loadDeviceWallet());
}
