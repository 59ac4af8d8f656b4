import type { Worker } from 'node:worker_threads';
import { noteFault } from '../frame/fault-log';
import { Refusal } from '../frame/refusal';
import type { Server } from '../frame/server';
import type { CheckKind, CheckReply, CheckRequest, Checks, Verdict } from './check-thread';
import { type Claimant, ClaimLine } from './claim-line';
import { startTsWorker } from './ts-worker';

/**
 * Counted from the start of the check. A match of one hour takes about a minute on an idle machine, but running
 * matches and other programs have priority.
 */
const LONGEST_CHECK_MS = 15 * 60_000;

interface Waiting {
  resolve(verdict?: unknown): void;
  reject(reason: unknown): void;
}

/** Verifies results in a separate thread. */
class Checker {
  private thread: Worker | undefined;
  private readonly waiting = new Map<number, Waiting>();
  /** Trials do not wait for matches, which take much longer. */
  private readonly lines = { stage: new ClaimLine(), match: new ClaimLine() };
  private lastId = 0;

  constructor(server: Server) {
    server.onClose(() => {
      for (const line of Object.values(this.lines)) line.clear();
      this.stop();
    });
  }

  /**
   * Returns nothing if the claim is wrong. Refuses if too many are waiting, the check takes too long or the
   * thread has failed; the claim can then be repeated later.
   */
  check<Kind extends CheckKind>(
    claimant: Claimant,
    kind: Kind,
    ...evidence: Parameters<Checks[Kind]>
  ): Promise<Verdict<Kind> | undefined> {
    return this.lines[kind].inTurn(claimant, () => this.ask(kind, evidence));
  }

  /** Loads the rules of the game. Called when the server starts, because an update may replace their files later. */
  prepare(): Worker {
    this.thread ??= this.start();
    return this.thread;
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
