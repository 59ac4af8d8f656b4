import type { Database } from '../storage/database';

/**
 * The server's time in milliseconds since 1970. All server code uses this instead of the system's
 * functions.
 */
export class Clock {
  private ahead = 0;
  private skipped = 0;
  private lead = 0;

  /** The date, for days, seasons and stored times. It may jump when the machine's clock is corrected. */
  now(): number {
    return Date.now() + this.ahead;
  }

  /** For waiting times and deadlines in memory; never runs backwards. */
  steady(): number {
    return Math.floor(performance.timeOrigin + performance.now()) + this.skipped;
  }

  /**
   * For how long players may have played on their devices. Also runs while the machine sleeps, and on when its
   * clock is set back. Times stored before the server started can still be in the future.
   */
  onward(): number {
    const steady = this.steady();
    this.lead = Math.max(this.lead, this.now() - steady);
    return steady + this.lead;
  }

  /** Sets the date, which continues from there. */
  set(time: number): void {
    this.ahead = time - Date.now();
  }

  /** Advances both the date and the time used for waiting. */
  advance(milliseconds: number): void {
    this.ahead += milliseconds;
    this.skipped += milliseconds;
  }
}

/** The parts of the server used by handlers and sockets. */
export class Server {
  readonly clock = new Clock();
  private readonly states = new Map<unknown, unknown>();
  private readonly closers: (() => void)[] = [];

  constructor(
    readonly db: Database,
    /** For files too large for a table. */
    readonly dataDir: string,
  ) {}

  /** Data kept in memory, created on first use by the given function. */
  state<State>(create: (server: Server) => State): State {
    if (!this.states.has(create)) this.states.set(create, create(this));
    return this.states.get(create) as State;
  }

  /** For timers and running matches; the database is still open. */
  onClose(closer: () => void): void {
    this.closers.push(closer);
  }

  close(): void {
    for (const closer of this.closers.splice(0).reverse()) closer();
    this.db.close();
  }
}

/** Times are stored as milliseconds and sent as date texts. */
export function dateText(time: number): string {
  return new Date(time).toISOString();
}
