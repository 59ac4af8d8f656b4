/*
 * Runs a seven-day check-in calendar on top of a player's RewardBook. No calendar is stored:
 * readCheckIn derives the position, the streak and the state of each day from tallies, and checkIn
 * adds to them. It has to read first, because the position and a break in the streak depend on the
 * tallies that it then changes.
 */
import { DAY_MS, economyDayKey, economyDayStart } from '#shared/economy/economy-day';
import { coupons, gold, item, jade, type RewardGrant } from '#shared/economy/reward-grants';
import type { RewardBook } from './reward-book';
import { gainActivity } from './task-board';

export interface CheckInDay {
  day: number;
  kind: RewardGrant['type'];
  /** Id of a currency or an item. */
  id: string;
  amount: number;
  name: string;
  claimed: boolean;
  isToday: boolean;
}

export interface CheckInState {
  todayKey: string;
  checkedInToday: boolean;
  /** Number of check-ins in the current round of seven. */
  checkedInDays: number;
  streak: number;
  nextDay: number;
  days: CheckInDay[];
}

export const CHECK_IN_ACTIVITY = 30;

/**
 * The position in the calendar is the total of check-ins modulo this length, so adding or removing
 * a day moves players to another position. The name repeats the grant as text; both must change
 * together.
 */
const CHECK_IN_REWARDS: readonly (readonly [RewardGrant, name: string])[] = [
  [gold(300), '金币×300'],
  [jade(50), '钻石×50'],
  [item('hero_fragment', 6), '英雄碎片×6'],
  [item('skin_fragment', 6), '皮肤碎片×6'],
  [coupons(30), '活动点券×30'],
  [item('gold_double', 1), '双倍金币卡×1'],
  [item('hero_choice_pack', 1), '英雄自选礼包×1'],
];

/** A missed day resets the streak, but not the position in the calendar. */
export function readCheckIn(book: RewardBook): CheckInState {
  const { now, tallies } = book.keeper;
  const checkedInToday = book.timesClaimed('check_in', 'day') > 0;
  // Today's check-in is taken out so that the calendar stays on the same day after claiming. After
  // the seventh check-in this is (7 - 1) % 7 = 6 and all seven days are claimed; the next day it
  // is 7 % 7 = 0 and a new round begins.
  const today = (book.count('check_in', 'ever') - Number(checkedInToday)) % CHECK_IN_REWARDS.length;
  const checkedInDays = today + Number(checkedInToday);
  // Broken if the last check-in was before the start of yesterday. Without a recorded check-in the
  // fallback is now, so a streak from a head start remains.
  const isBroken = (tallies.get('check_in')?.at ?? now) < economyDayStart(now) - DAY_MS;
  return {
    todayKey: economyDayKey(now),
    checkedInToday,
    checkedInDays,
    streak: isBroken ? 0 : book.count('streak', 'ever'),
    nextDay: (checkedInDays % CHECK_IN_REWARDS.length) + 1,
    days: CHECK_IN_REWARDS.map(([grant, name], index) => ({
      day: index + 1,
      kind: grant.type,
      id: grant.type === 'item' ? grant.id : grant.currency,
      amount: grant.amount,
      name,
      claimed: index < checkedInDays,
      isToday: index === today,
    })),
  };
}

/** Returns the day whose reward was paid. */
export function checkIn(book: RewardBook): CheckInDay {
  const { days, streak } = readCheckIn(book);
  const today = days.findIndex(({ isToday }) => isToday);
  // Refuses a second check-in on the same day before anything below is counted.
  book.claim({ id: 'check_in', span: 'day', prizes: [CHECK_IN_REWARDS[today]![0]] });
  book.add('check_in');
  // A tally can only be added to, so the difference sets it: a broken streak of 5 gets 0 + 1 - 5 =
  // -4 and becomes 1.
  book.add('streak', streak + 1 - book.count('streak', 'ever'));
  gainActivity(book, CHECK_IN_ACTIVITY, 'day');
  return days[today]!;
}
