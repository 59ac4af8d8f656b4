import { setBalances } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { OWNED_CHOICE_FRAGMENTS } from '#shared/account-api/collection';
import type { GiftCodeRedemption, OnlineGiftClaim, Payment } from '#shared/account-api/rewards';
import { formatRewardLabel, type RewardGrant } from '#shared/economy/reward-grants';
import { isChinese, say } from '#ui/language/i18n';
import { claimOnlineGift, redeemLocalGiftCode } from './device-gifts';
import { changeDeviceWallet } from './device-wallet';

/* These functions ask the server if the player is signed in, and use the data of the device otherwise. */

export async function redeemCode(code: string): Promise<GiftCodeRedemption> {
  if (apiClient.loggedIn) return shownInWallet(await apiClient.redeemGiftCode(code));
  return changeDeviceWallet((balances) => redeemLocalGiftCode(code, balances));
}

export async function claimOnlineTier(tierId: string): Promise<OnlineGiftClaim> {
  if (apiClient.loggedIn) return shownInWallet(await apiClient.claimOnlineReward(tierId));
  return changeDeviceWallet((balances) => claimOnlineGift(tierId, balances));
}

function shownInWallet<Reply extends Payment>(reply: Reply): Reply {
  setBalances(reply.balances);
  return reply;
}

export function formatRewardList(rewards: readonly RewardGrant[], joint = ' · '): string {
  return rewards.map((grant) => withCondition(grant.type, formatRewardLabel(grant, isChinese()))).join(joint);
}

/** The device has a wallet but no bag, so without an account only currencies arrive. */
export function withCondition(kind: RewardGrant['type'] | 'hero', label: string): string {
  return kind === 'currency' ? label : accountOnly(label);
}

/** Marks what a player without an account cannot get, as long as nobody is signed in. */
export function accountOnly(label: string): string {
  return apiClient.loggedIn ? label : say(`${label}（需登录）`, `${label} (account only)`);
}

/** Whoever owns every hero can only turn a choice pack into fragments. */
export function choicePackWarning(itemIds: string[], ownedHeroes: ReadonlySet<string>): string | undefined {
  const isHollow = itemIds.includes('hero_choice_pack') && UI_HEROES.every(({ id }) => ownedHeroes.has(id));
  if (!isHollow) return undefined;
  return say(
    `已集齐英雄，自选礼包仅得英雄碎片×${OWNED_CHOICE_FRAGMENTS}`,
    `You own every hero: a choice pack gives ${OWNED_CHOICE_FRAGMENTS} fragments`,
  );
}
