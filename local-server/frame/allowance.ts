import { refuse } from './refusal';
import type { Server } from './server';

/** Limits how often something may be done: a number of times at once, refilled at a rate per second. */
export class Allowance {
  private spent = 0;
  private lastAt = 0;

  constructor(
    private readonly burst: number,
    private readonly perSecond: number,
  ) {}

  /** Returns whether this much more is allowed. */
  spend(now: number, amount = 1): boolean {
    if (this.waitSec(now, amount) > 0) return false;
    this.spent = this.spentAt(now) + amount;
    this.lastAt = now;
    return true;
  }

  waitSec(now: number, amount: number): number {
    return Math.max(0, (this.spentAt(now) + amount - this.burst) / this.perSecond);
  }

  /** Zero once everything is refilled. */
  spentAt(now: number): number {
    return Math.max(0, this.spent - (Math.max(0, now - this.lastAt) * this.perSecond) / 1000);
  }
}

/** Work that keeps everybody else waiting while the server does it, and how much of it one account may ask for. */
const WORK = {
  /** Creating somebody's open world, which takes about 5 ms. */
  worlds: { burst: 12, perSecond: 1 },
  /** Starting matches, or looking for one: a tenth of a second or more. */
  matches: { burst: 8, perSecond: 0.1 },
  /** Reading long requests, in kilobytes: about a tenth of a millisecond each. */
  kilobytes: { burst: 3000, perSecond: 50 },
};
/** Players behind the same router share an address, which may ask for as much as this many accounts. */
const ACCOUNTS_OF_ADDRESS = 6;

export interface Asker {
  server: Server;
  accountId: string;
  address: string;
}

const createShares = () => new Map<string, Allowance>();

/**
 * Refuses if the account or its address has already asked for too much of this work, on whatever connection.
 */
export function askForWork({ server, accountId, address }: Asker, kind: keyof typeof WORK, amount = 1): void {
  const shares = server.state(createShares);
  const now = server.clock.steady();
  const { burst, perSecond } = WORK[kind];
  const shareOf = (owner: string, accounts: number) => {
    const key = `${kind} ${owner}`;
    return [key, shares.get(key) ?? new Allowance(burst * accounts, perSecond * accounts)] as const;
  };
  const asked = [shareOf(accountId, 1), shareOf(address, ACCOUNTS_OF_ADDRESS)];
  const waitSec = Math.max(...asked.map(([, share]) => share.waitSec(now, amount)));
  // Whoever is refused has used up nothing of what others at the address may ask for.
  if (waitSec > 0) refuse('RATE_LIMITED', { seconds: Math.ceil(waitSec) });
  for (const [key, share] of asked) {
    share.spend(now, amount);
    shares.delete(key);
    shares.set(key, share);
  }
  // The first ones were used least recently.
  for (const [key, share] of shares) {
    if (share.spentAt(now) > 0) break;
    shares.delete(key);
  }
}
