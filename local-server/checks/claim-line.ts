import { FairLine } from '../frame/fair-line';
import { refuse } from '../frame/refusal';
import type { Call } from '../frame/subject';

export type Claimant = Pick<Call, 'accountId' | 'address'>;

const MOST_CLAIMS = { altogether: 40, ofAddress: 10 };

/**
 * Claims of one kind, which are checked one after the other. Each account can have one, and addresses take turns.
 * An account whose last claim was wrong or took too long waits until nobody else does.
 */
export class ClaimLine {
  /** The accounts with pending claims, and their addresses. */
  private readonly claimants = new Map<string, string>();
  private readonly waiting = { trusted: new FairLine<() => void>(), doubted: new FairLine<() => void>() };
  private readonly doubted = new Set<string>();
  private isChecking = false;

  async inTurn<Verdict>(
    { accountId, address }: Claimant,
    check: () => Promise<Verdict | undefined>,
  ): Promise<Verdict | undefined> {
    const { claimants, waiting, doubted } = this;
    if (claimants.has(accountId)) refuse('RATE_LIMITED', { seconds: 30 });
    const ofAddress = [...claimants.values()].filter((other) => other === address);
    if (claimants.size >= MOST_CLAIMS.altogether || ofAddress.length >= MOST_CLAIMS.ofAddress)
      refuse('SERVICE_UNAVAILABLE');
    claimants.set(accountId, address);
    const line = doubted.has(accountId) ? waiting.doubted : waiting.trusted;
    if (this.isChecking) await new Promise<void>((begin) => line.add(address, begin));
    this.isChecking = true;
    doubted.add(accountId);
    try {
      const verdict = await check();
      if (verdict) doubted.delete(accountId);
      return verdict;
    } finally {
      claimants.delete(accountId);
      const beginNext = waiting.trusted.next() ?? waiting.doubted.next();
      this.isChecking = beginNext !== undefined;
      beginNext?.();
    }
  }

  /** Those who wait get no answer. */
  clear(): void {
    this.waiting.trusted.clear();
    this.waiting.doubted.clear();
  }
}
