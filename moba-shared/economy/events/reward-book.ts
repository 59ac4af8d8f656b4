import type { ApiErrorName } from '#shared/account/error-codes';
import { DAY_MS, economyDayStart, economyWeek, economyWeekStart } from '#shared/economy/economy-day';
import type { RewardGrant } from '#shared/economy/reward-grants';

/** A round is a cycle of two weeks, after which the token event starts again. */
export const SPANS = ['day', 'week', 'round', 'ever'] as const;
export type Span = (typeof SPANS)[number];

export const ROUND_MS = 14 * DAY_MS;

/** How often something was done in each period, and the time when it was last done. */
export type Tally = Record<Span | 'at', number>;

export type Prize = RewardGrant | { type: 'title' | 'hero'; id: string };

/** Provides storage for a player's progress: the server for accounts, the device for guests. */
export interface BookKeeper {
  now: number;
  level: number;
  tallies: Map<string, Tally>;
  /** Progress that the demo on a device starts with, by goal or action; not used for accounts. */
  headStarts?: ReadonlyMap<string, number>;
  /** The key names the reward and its period. */
  pay(key: string, prizes: readonly Prize[]): void;
  refuse(reason: ApiErrorName): never;
}

export interface Claim {
  id: string;
  span: Span;
  prizes: readonly Prize[];
  /** How often the reward can be claimed in its period. */
  times?: number;
}

/** Records a player's actions and claimed rewards; all tasks, check-ins and events are derived from it. */
export class RewardBook {
  /** Whether the book must be stored again even if it was only read. */
  readonly isCorrected: boolean;

  constructor(readonly keeper: BookKeeper) {
    // What was done while the clock was ahead counts as done today, instead of every day until then.
    const early = [...keeper.tallies.values()].filter(({ at }) => at > keeper.now);
    for (const tally of early) tally.at = keeper.now;
    this.isCorrected = early.length > 0;
  }

  count(action: string, span: Span): number {
    return this.counted(action, span) + this.headStart(action);
  }

  headStart(id: string): number {
    return this.keeper.headStarts?.get(id) ?? 0;
  }

  add(action: string, amount = 1): void {
    const sums = Object.fromEntries(SPANS.map((span) => [span, this.counted(action, span) + amount]));
    this.keeper.tallies.set(action, { ...sums, at: this.keeper.now } as Tally);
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

  private counted(action: string, span: Span): number {
    const tally = this.keeper.tallies.get(action);
    return tally && tally.at >= spanStart(span, this.keeper.now) ? tally[span] : 0;
  }
}

export function spanStart(span: Span, now: number): number {
  if (span === 'ever') return 0;
  if (span === 'day') return economyDayStart(now);
  return economyWeekStart(now) - (span === 'round' ? ((economyWeek(now) % 2) * ROUND_MS) / 2 : 0);
}
