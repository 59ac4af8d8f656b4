import { useAccount } from '#app/account/account-model';
import { ApiError } from '#app/account/api-error';
import { payOnDevice } from '#app/economy/device-wallet';
import { readStored, writeStored } from '#app/settings/stored-record';
import { economyDayKey } from '#shared/economy/economy-day';
import { HERO_PARTY_EVENT } from '#shared/economy/events/event-tables';
import { RewardBook, SPANS, type Tally } from '#shared/economy/events/reward-book';
import { PROGRESSION_CONFIG } from '#shared/economy/progression';
import { fieldsOf } from '#shared/text/outside-values';

/*
 * A demonstration of tasks and events for players without an account. The server's rules are applied to claims
 * stored on the device, matches do not count, and only currencies are paid.
 */

const BOOK_KEY = 'vantor_rift_device_reward_book_v1';
const EXTRAS_KEY = 'vantor_rift_events_extra_v1';

const DEMONSTRATION: ReadonlyMap<string, number> = new Map(
  Object.entries({
    d_play_1: 1,
    g_first_match: 1,
    daily_activity: 60,
    weekly_activity: 180,
    hp_daily_match: 1,
    hp_acc_win3: 2,
    [HERO_PARTY_EVENT.tokenId]: 160,
    check_in: 1,
    streak: 1,
  }),
);

/** Still counted in books of older versions. */
const MATCH_EVENTS: ReadonlySet<string> = new Set(PROGRESSION_CONFIG.tasks.map(({ event }) => event));

/** For reading only; changes are made with `writeInDeviceBook`. */
export function openDeviceBook(): RewardBook {
  const book = new RewardBook({
    now: Date.now(),
    level: useAccount.getState().profile.level,
    tallies: new Map(
      Object.entries(fieldsOf(readStored(BOOK_KEY))).filter(
        (entry): entry is [string, Tally] => isTally(entry[1]) && !MATCH_EVENTS.has(entry[0]),
      ),
    ),
    headStarts: DEMONSTRATION,
    pay(_key, prizes) {
      payOnDevice(prizes.filter((prize) => prize.type === 'currency'));
    },
    refuse(reason) {
      throw ApiError.named(reason, 0);
    },
  });
  if (book.isCorrected) store(book);
  return book;
}

export function writeInDeviceBook<Result>(write: (book: RewardBook) => Result): Result {
  const book = openDeviceBook();
  const result = write(book);
  store(book);
  return result;
}

function store({ keeper }: RewardBook): void {
  writeStored(BOOK_KEY, Object.fromEntries(keeper.tallies));
}

/** Votes of the current day. */
export function loadDeviceVotes(): string[] {
  const { dayKey, votedSkinIds } = fieldsOf(readStored(EXTRAS_KEY));
  return dayKey === economyDayKey() && Array.isArray(votedSkinIds) ? votedSkinIds.map(String) : [];
}

export function saveDeviceVotes(votedSkinIds: readonly string[]): void {
  writeStored(EXTRAS_KEY, { votedSkinIds, dayKey: economyDayKey() });
}

function isTally(value: unknown): boolean {
  return [...SPANS, 'at'].every((field) => Number.isSafeInteger(fieldsOf(value)[field]));
}
