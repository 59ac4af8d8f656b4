import type { Worker } from 'node:worker_threads';
import { FairLine } from '../frame/fair-line';
import { noteFault } from '../frame/fault-log';
import { Refusal, refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import type { Call } from '../frame/subject';
import type { CheckKind, CheckReply, CheckRequest, Checks, Verdict } from './check-thread';
import { startTsWorker } from './ts-worker';

/** Pending requests of one kind. Trials are counted apart, because they do not wait for matches. */
const MOST_WAITING = { altogether: 40, ofAddress: 10 };
/**
 * Counted from the start of the check. A match of one hour takes about a minute on an idle machine, but running
 * matches and other programs have priority.
 */
const LONGEST_CHECK_MS = 15 * 60_000;

type Claimant = Pick<Call, 'accountId' | 'address'>;

interface Waiting {
  resolve(verdict?: unknown): void;
  reject(reason: unknown): void;
}

/**
 * Verifies results in a separate thread. Each account can have one pending request of each kind. Matches are
 * replayed one after the other, and addresses take turns; stage runs may be checked in between. An account whose
 * last match was wrong or took too long waits until nobody else does.
 */
class Checker {
  private thread: Worker | undefined;
  private readonly waiting = new Map<number, Waiting>();
  /** The accounts with pending requests, and their addresses. */
  private readonly claimants = { stage: new Map<string, string>(), match: new Map<string, string>() };
  private isReplaying = false;
  private readonly matchLines = { trusted: new FairLine<() => void>(), doubted: new FairLine<() => void>() };
  private readonly doubted = new Set<string>();
  private lastId = 0;

  constructor(server: Server) {
    server.onClose(() => {
      this.matchLines.trusted.clear();
      this.matchLines.doubted.clear();
      this.stop();
    });
  }

  /**
   * Returns nothing if the claim is wrong. Refuses if too many are waiting, the check takes too long or the
   * thread has failed; the claim can then be repeated later.
   */
  async check<Kind extends CheckKind>(
    { accountId, address }: Claimant,
    kind: Kind,
    ...evidence: Parameters<Checks[Kind]>
  ): Promise<Verdict<Kind> | undefined> {
    const claimants = this.claimants[kind];
    if (claimants.has(accountId)) refuse('RATE_LIMITED', { seconds: 30 });
    const ofAddress = [...claimants.values()].filter((other) => other === address);
    if (claimants.size >= MOST_WAITING.altogether || ofAddress.length >= MOST_WAITING.ofAddress)
      refuse('SERVICE_UNAVAILABLE');
    claimants.set(accountId, address);
    try {
      const ask = () => this.ask(kind, evidence);
      return await (kind === 'match' ? this.inTurn({ accountId, address }, ask) : ask());
    } finally {
      claimants.delete(accountId);
    }
  }

  /** Loads the rules of the game. Called when the server starts, because an update may replace their files later. */
  prepare(): Worker {
    this.thread ??= this.start();
    return this.thread;
  }

  private async inTurn<Found>({ accountId, address }: Claimant, ask: () => Promise<Found>): Promise<Found> {
    const { matchLines, doubted } = this;
    const line = doubted.has(accountId) ? matchLines.doubted : matchLines.trusted;
    if (this.isReplaying) await new Promise<void>((begin) => line.add(address, begin));
    this.isReplaying = true;
    doubted.add(accountId);
    try {
      const verdict = await ask();
      if (verdict) doubted.delete(accountId);
      return verdict;
    } finally {
      const beginNext = matchLines.trusted.next() ?? matchLines.doubted.next();
      this.isReplaying = beginNext !== undefined;
      beginNext?.();
    }
  }

  private async ask<Kind extends CheckKind>(
    kind: Kind,
    evidence: Parameters<Checks[Kind]>,
  ): Promise<Verdict<Kind> | undefined> {
    const id = ++this.lastId;
    const thread = this.prepare();
    const verdict = new Promise((resolve, reject) => this.waiting.set(id, { resolve, reject }));
    const alarm = setTimeout(() => this.stop(), LONGEST_CHECK_MS);
    thread.postMessage({ id, kind, evidence } satisfies CheckRequest<Kind>);
    try {
      return (await verdict) as Verdict<Kind> | undefined;
    } finally {
      clearTimeout(alarm);
      this.waiting.delete(id);
    }
  }

  private start(): Worker {
    const thread = startTsWorker(new URL('./check-thread.ts', import.meta.url));
    thread.on('message', (reply: CheckReply) => {
      const asker = this.waiting.get(reply.id);
      if ('fault' in reply) noteFault('checks', reply.fault);
      asker?.resolve('verdict' in reply ? reply.verdict : undefined);
    });
    thread.on('error', (error) => {
      noteFault('checks', error);
      this.stop();
    });
    return thread;
  }

  /** The next claim starts a new thread. */
  private stop(): void {
    void this.thread?.terminate();
    this.thread = undefined;
    for (const { reject } of this.waiting.values()) reject(new Refusal('SERVICE_UNAVAILABLE'));
  }
}

const createChecker = (server: Server) => new Checker(server);

export function checkerOf(server: Server): Checker {
  return server.state(createChecker);
}
