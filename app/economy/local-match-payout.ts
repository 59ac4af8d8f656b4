/*
 * Works out what a match played on this device pays and remembers the day's totals in one stored
 * record. A payout loads that record, computes the amounts from it, writes the raised totals back
 * and returns new balances. Gold from playing, the first win and the MVP or SVP bonus each have
 * their own daily limit. Loading and saving are synchronous, so one payout finishes its update
 * before another on the page starts.
 */
import { readStored, wholeOr, writeStored } from '#app/settings/stored-record';
import type { CurrencyBalances } from '#shared/economy/currencies';
import { economyDayKey } from '#shared/economy/economy-day';
import { MATCH_BONUS_CONFIG } from '#shared/economy/match-bonus';
import { PROGRESSION_CONFIG } from '#shared/economy/progression';
import { addGrants, gold, jade } from '#shared/economy/reward-grants';
import { fieldsOf } from '#shared/text/outside-values';

/**
 * Under another key the stored counts would no longer be found, and the daily limits would start
 * again from zero.
 */
const ECONOMY_KEY = 'vantor_rift_local_match_econ_v1';

/** What matches on this device have paid during one day. */
interface LocalMatchEconomy {
  dayKey: string;
  /** Does not include the bonus for the first win, which does not count towards the daily limit. */
  dailyGoldClaimed: number;
  firstWinClaimed: boolean;
  mvpJadeCountToday: number;
}

export interface LocalMatchOutcome {
  isTraining?: boolean;
  isSpectate?: boolean;
  win?: boolean;
  /** Best player of the winning team (MVP) or of the losing team (SVP). */
  isMvp?: boolean;
  isSvp?: boolean;
}

const NO_PAYOUT = {
  gold: 0,
  baseGold: 0,
  firstWinGold: 0,
  jade: 0,
  firstWinJade: 0,
  mvpJade: 0,
  firstWinTriggered: false,
  mvpTriggered: false,
};

export type LocalMatchPayout = Readonly<typeof NO_PAYOUT>;

/**
 * Calculates the reward for a match and counts it towards the daily limits. The caller must store the
 * returned balances.
 */
export function applyLocalMatchPayout(
  outcome: LocalMatchOutcome,
  balances: CurrencyBalances,
  now = Date.now(),
): { payout: LocalMatchPayout; balances: CurrencyBalances } {
  // Leaves before the record is touched, so such a match cannot use up the first win or any limit.
  if (outcome.isTraining || outcome.isSpectate) return { payout: NO_PAYOUT, balances: { ...balances } };
  const today = loadLocalMatchEconomy(now);
  // The payout must be computed from the totals before this match, because the save below adds the
  // match to them.
  const payout = payoutOf(outcome, today);
  saveLocalMatchEconomy({
    dayKey: today.dayKey,
    dailyGoldClaimed: today.dailyGoldClaimed + payout.baseGold,
    firstWinClaimed: today.firstWinClaimed || payout.firstWinTriggered,
    mvpJadeCountToday: today.mvpJadeCountToday + Number(payout.mvpTriggered),
  });
  return { payout, balances: addGrants(balances, [gold(payout.gold), jade(payout.jade)]) };
}

function payoutOf(
  { win = false, isMvp = false, isSvp = false }: LocalMatchOutcome,
  today: LocalMatchEconomy,
): LocalMatchPayout {
  const { base, winBonus, dailyCap } = PROGRESSION_CONFIG.matchReward;
  const bonus = MATCH_BONUS_CONFIG;
  const earned = base + (win ? winBonus : 0);
  // Pays only what is left of the cap: with a cap of 1,000, 950 claimed and 150 earned, it is 50.
  // Math.max keeps the result at 0 if the stored total is already above the cap.
  const baseGold = Math.max(0, Math.min(earned, dailyCap - today.dailyGoldClaimed));
  const firstWinTriggered = win && !today.firstWinClaimed;
  const mvpTriggered = (isMvp || isSvp) && today.mvpJadeCountToday < bonus.mvpDailyLimit;
  const { firstWinGold, firstWinJade } = firstWinTriggered ? bonus : NO_PAYOUT;
  // MVP and SVP share one daily count, and MVP decides the amount if both flags are set.
  const mvpJade = mvpTriggered ? bonus[isMvp ? 'mvpJade' : 'svpJade'] : 0;
  return {
    gold: baseGold + firstWinGold,
    baseGold,
    firstWinGold,
    jade: firstWinJade + mvpJade,
    firstWinJade,
    mvpJade,
    firstWinTriggered,
    mvpTriggered,
  };
}

function loadLocalMatchEconomy(now: number): LocalMatchEconomy {
  const dayKey = economyDayKey(now);
  const stored = fieldsOf(readStored(ECONOMY_KEY));
  // A record from another day is read as empty, which is how the limits reset without a timer.
  const today = stored.dayKey === dayKey ? stored : {};
  return {
    dayKey,
    dailyGoldClaimed: wholeOr(today.dailyGoldClaimed, 0),
    firstWinClaimed: Boolean(today.firstWinClaimed),
    mvpJadeCountToday: wholeOr(today.mvpJadeCountToday, 0),
  };
}

function saveLocalMatchEconomy(record: LocalMatchEconomy): void {
  writeStored(ECONOMY_KEY, record);
}
