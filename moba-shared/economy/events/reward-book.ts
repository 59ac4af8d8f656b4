import type { ApiErrorName } from '#shared/account/error-codes';
import { DAY_MS, economyDayStart, economyWeek, economyWeekStart } from '#shared/economy/economy-day';
import type { RewardGrant } from '#shared/economy/reward-grants';

/** A round is the two weeks that the token event runs before it begins anew. */
export const SPANS = ['day', 'week', 'round', 'ever'] as const;
export type Span = (typeof SPANS)[number];

export const ROUND_MS = 14 * DAY_MS;

/** How often a thing was done, in each span that held the time `at` which it was last done. */
export type Tally = Record<Span | 'at', number>;

export type Prize = RewardGrant | { type: 'title' | 'hero'; id: string };

/** Whoever keeps a book: the server for an account, or the device for itself. */
export interface BookKeeper {
  now: number;
  level: number;
  tallies: Map<string, Tally>;
  /** What the device's demonstration takes for done, by goal or by deed. An account has none. */
  headStarts?: ReadonlyMap<string, number>;
  /** No key comes twice. */
  pay(key: string, prizes: readonly Prize[]): void;
  refuse(reason: ApiErrorName): never;
}

export interface Claim {
  id: string;
  span: Span;
  prizes: readonly Prize[];
  /** How often it can be had in its span. */
  times?: number;
}

/** What a player has done and has been paid for. Tasks, check-ins and events are all read from it. */
export class RewardBook {
  constructor(readonly keeper: BookKeeper) {}

  count(deed: string, span: Span): number {
    return this.counted(deed, span) + this.headStart(deed);
  }

  headStart(id: string): number {
    return this.keeper.headStarts?.get(id) ?? 0;
  }

  add(deed: string, amount = 1): void {
    const sums = Object.fromEntries(SPANS.map((span) => [span, this.counted(deed, span) + amount]));
    this.keeper.tallies.set(deed, { ...sums, at: this.keeper.now } as Tally);
  }

  timesClaimed(id: string, span: Span): number {
    return this.counted(`claim:${id}`, span);
  }

  claim({ id, span, prizes, times = 1 }: Claim): void {
    const before = this.timesClaimed(id, span);
    if (before >= times) this.keeper.refuse('TASK_CLAIMED');
    this.keeper.pay(`${id}:${spanStart(span, this.keeper.now)}:${before}`, prizes);
    this.add(`claim:${id}`);
  }

  private counted(deed: string, span: Span): number {
    const tally = this.keeper.tallies.get(deed);
    return tally && tally.at >= spanStart(span, this.keeper.now) ? tally[span] : 0;
  }
}

export function spanStart(span: Span, now: number): number {
  if (span === 'ever') return 0;
  if (span === 'day') return economyDayStart(now);
  return economyWeekStart(now) - (span === 'round' ? ((economyWeek(now) % 2) * ROUND_MS) / 2 : 0);
}
