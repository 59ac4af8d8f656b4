/*
 * Keeps one stored record with the start of the day's online time, the claimed tiers and the
 * redeemed codes, and answers reads and claims from it. Each exported function loads the record
 * first, which is also what starts a new day. A claim checks the record, saves its mark and
 * returns the rewards with the resulting balances. Those balances are not stored here; a caller
 * has to do it, as changeDeviceWallet does with a reply of this shape.
 */
import { readStored, wholeOr, writeStored } from '#app/settings/stored-record';
import type { GiftCodeRedemption, OnlineGiftClaim } from '#shared/account-api/rewards';
import type { CurrencyBalances } from '#shared/economy/currencies';
import { economyDayKey } from '#shared/economy/economy-day';
import { findGiftCode } from '#shared/economy/gift-codes';
import { type OnlineGiftDay, type OnlineGiftTiers, onlineGiftTiersOf } from '#shared/economy/online-gifts';
import { addGrants } from '#shared/economy/reward-grants';
import { fieldsOf } from '#shared/text/outside-values';

/*
 * Online gifts and gift codes for players without an account. Results and errors are the same as those of the
 * server.
 */

const GIFTS_KEY = 'vantor_rift_local_online_cdk_v1';

interface OnlineGiftState extends OnlineGiftDay {
  /** Not reset at the start of a day. */
  redeemedCodes: readonly string[];
}

export function getOnlineGiftTiers(now = Date.now()): OnlineGiftTiers {
  return onlineGiftTiersOf(loadOnlineGiftState(now), now);
}

export function claimOnlineGift(
  tierId: string,
  balances: CurrencyBalances,
  now = Date.now(),
): OnlineGiftClaim {
  const state = loadOnlineGiftState(now);
  const tier = onlineGiftTiersOf(state, now).tiers.find(({ id }) => id === tierId);
  // The order decides the message: a claimed tier is reported as claimed, whatever its minutes.
  if (!tier) throw new Error('奖励档位不存在');
  if (tier.claimed) throw new Error('今日已领取该在线奖励');
  if (!tier.reached) throw new Error(`还需在线 ${tier.remainingMinutes} 分钟`);
  // Must come before getOnlineGiftTiers below, which reads the record again and would otherwise
  // return the tier as unclaimed.
  saveOnlineGiftState({ ...state, claimedOnlineIds: [...state.claimedOnlineIds, tierId] });
  const { rewards } = tier;
  return { rewards, onlineRewards: getOnlineGiftTiers(now), balances: addGrants(balances, rewards) };
}

export function getRedeemedGiftCodes(): readonly string[] {
  return loadOnlineGiftState(Date.now()).redeemedCodes;
}

export function redeemLocalGiftCode(
  typed: string,
  balances: CurrencyBalances,
  now = Date.now(),
): GiftCodeRedemption {
  const entry = findGiftCode(typed);
  if (!entry) throw new Error('礼包码无效或已过期，请检查拼写');
  const { code, titleZh, titleEn, rewards } = entry;
  const state = loadOnlineGiftState(now);
  // Compares the code of the table, not the typed text, so two spellings that find the same entry
  // count as one code.
  if (state.redeemedCodes.includes(code)) throw new Error('你已经领取过该礼包码奖励');
  const redeemedCodes = [...state.redeemedCodes, code];
  saveOnlineGiftState({ ...state, redeemedCodes });
  return { code, titleZh, titleEn, rewards, redeemedCodes, balances: addGrants(balances, rewards) };
}

/** The online time of a day is counted from the first call on that day. */
function loadOnlineGiftState(now: number): OnlineGiftState {
  const dayKey = economyDayKey(now);
  const stored = fieldsOf(readStored(GIFTS_KEY));
  // A record of another day counts as empty, while redeemedCodes below is still taken from the old
  // one.
  const today = stored.dayKey === dayKey ? stored : {};
  const state = {
    dayKey,
    sessionStartAt: wholeOr(today.sessionStartAt, now),
    claimedOnlineIds: textsOf(today.claimedOnlineIds),
    redeemedCodes: textsOf(stored.redeemedCodes),
  };
  // Differs if the start was missing, unusable or of another day. Without this write each call
  // would count from its own time, and no online time would add up.
  if (state.sessionStartAt !== today.sessionStartAt) saveOnlineGiftState(state);
  return state;
}

function saveOnlineGiftState(state: OnlineGiftState): void {
  writeStored(GIFTS_KEY, state);
}

function textsOf(value: unknown): string[] {
  return Array.isArray(value) ? value.map(String) : [];
}
