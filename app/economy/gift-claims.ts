import { apiClient } from '#app/account/api-client';
import type { GiftCodeRedemption, OnlineGiftClaim } from '#shared/account-api/rewards';
import { claimOnlineGift, redeemLocalGiftCode } from './device-gifts';
import { changeDeviceWallet } from './device-wallet';

/* These functions ask the server if the player is signed in, and use the data of the device otherwise. */

export async function redeemCode(code: string): Promise<GiftCodeRedemption> {
  if (apiClient.loggedIn) return apiClient.redeemGiftCode(code);
  return changeDeviceWallet((balances) => redeemLocalGiftCode(code, balances));
}

export async function claimOnlineTier(tierId: string): Promise<OnlineGiftClaim> {
  if (apiClient.loggedIn) return apiClient.claimOnlineReward(tierId);
  return changeDeviceWallet((balances) => claimOnlineGift(tierId, balances));
}
