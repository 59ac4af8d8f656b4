/*
 * Checks the economy that is kept on the device: payouts after matches, online gifts, gift codes
 * and the wallet. Times are passed in for most calls, so limits per day can be tested without
 * waiting. Storage is a map that is emptied before each test, which makes every test start as a
 * new player.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { useAccount } from '#app/account/account-model';
import { economyDayKey, economyWeekStart } from '#shared/economy/economy-day';
import { claimOnlineGift, getOnlineGiftTiers, redeemLocalGiftCode } from './device-gifts';
import { loadDeviceWallet } from './device-wallet';
import { claimOnlineTier, redeemCode } from './gift-claims';
import { applyLocalMatchPayout, type LocalMatchOutcome } from './local-match-payout';

/**
 * Noon in UTC is 20:00 in UTC+8. `NEXT_DAY` is 05:00 on 2 March there, the very moment at which a
 * new day begins.
 */
const NOON = Date.parse('2026-03-01T12:00:00Z');
const NEXT_DAY = Date.parse('2026-03-01T21:00:00Z');
const stored = new Map<string, string>();
vi.stubGlobal('localStorage', { getItem: stored.get.bind(stored), setItem: stored.set.bind(stored) });
beforeEach(() => stored.clear());

const pay = (outcome: LocalMatchOutcome, now = NOON) => applyLocalMatchPayout(outcome, {}, now).payout;

test('days start at 05:00 in UTC+8, and weeks on Monday', () => {
  expect([NEXT_DAY - 1, NEXT_DAY].map(economyDayKey)).toEqual(['d:2026-03-01', 'd:2026-03-02']);
  // 1 March 2026 is a Sunday, so one millisecond earlier still belongs to the week that began on
  // Monday, 23 February at 05:00 local time.
  expect([NEXT_DAY - 1, NEXT_DAY].map(economyWeekStart)).toEqual([
    Date.parse('2026-02-22T21:00:00Z'),
    NEXT_DAY,
  ]);
});

test('match gold stops at the cap of the day, and the first win is paid on top', () => {
  // These matches bring the day's gold to 40 below the cap, so the next one is paid in part and
  // the one after it not at all.
  for (let match = 0; match < 37; match++) pay({});
  expect([pay({}), pay({})]).toMatchObject([{ gold: 40 }, { gold: 0 }]);
  expect(pay({ win: true })).toMatchObject({ gold: 200, jade: 20 });
  expect(pay({ win: true })).toMatchObject({ gold: 0, jade: 0 });
  // The new day brings back both parts: 200 for the first win and 150 for the match.
  expect(pay({ win: true }, NEXT_DAY).gold).toBe(350);
});

test('three best-player bonuses a day, and none for watching or training', () => {
  const outcomes = [
    { isMvp: true, isSpectate: true },
    { isMvp: true, isTraining: true },
    { isMvp: true },
    { isSvp: true },
    { isMvp: true },
    { isMvp: true },
  ];
  // The bonus for the best player of the losing side also counts towards the three, so the last
  // match gets nothing.
  expect(outcomes.map((outcome) => pay(outcome).jade)).toEqual([0, 0, 15, 8, 15, 0]);
});

test('online gifts are given for time and once a day; a code works once', () => {
  // The clock starts at 5 minutes, so ten minutes later the gift for 15 is just due and the one
  // for 30 still lacks 15.
  const later = NOON + 10 * 60_000;
  expect(getOnlineGiftTiers(NOON).elapsedMinutes).toBe(5);
  expect(claimOnlineGift('online_15m', { jade: 1 }, later).balances).toEqual({ jade: 26 });
  expect(() => claimOnlineGift('online_15m', {}, later)).toThrow('今日已领取');
  expect(() => claimOnlineGift('online_30m', {}, later)).toThrow('还需在线 15 分钟');
  // Spaces and lower case do not matter when a code is entered.
  expect(redeemLocalGiftCode(' wendao ', {}, NOON).balances).toEqual({ jade: 100 });
  // Gifts start again with the new day, again at 5 minutes, but a used code stays used.
  expect(getOnlineGiftTiers(NEXT_DAY).tiers[1]).toMatchObject({ claimed: false, remainingMinutes: 10 });
  expect(() => redeemLocalGiftCode('WENDAO', {}, NEXT_DAY)).toThrow('已经领取过');
});

test('the wallet repairs a damaged record, and shows everything that is claimed at once', async () => {
  stored.set('vantor_rift_device_wallet_v1', '{"spirit_stone":10,"jade":-5,"coupon":"x"}');
  // The second use of the code is expected to fail, so the test waits for all three without
  // stopping at a rejection.
  await Promise.allSettled([redeemCode('QIONGSHA'), redeemCode('QIONGSHA'), claimOnlineTier('online_5m')]);
  // The valid 10 is kept, while the negative jade is replaced by 480 before 88 is added. Each
  // reward counts exactly once, although the claims overlap.
  expect(loadDeviceWallet()).toEqual({ spirit_stone: 10 + 888 + 150, jade: 480 + 88, coupon: 1680 });
  expect(useAccount.getState().profile.blueEssence).toBe(1048);
});
