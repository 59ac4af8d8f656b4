import { WORLD_STEP_SEC } from '#adventure/world/state/world-records';
import type { Server } from '../frame/server';

const TIMER_MS = 16;
/** Maximum time to catch up after the server was busy. */
const MAX_BACKLOG_SEC = 0.25;

/** Runs 30 steps per second as long as there is something to do. */
export class SteadySteps {
  private timer: NodeJS.Timeout | undefined;
  private steppedAt = 0;
  private backlogSec = 0;

  /** `step` returns whether there is more to do. */
  constructor(
    server: Server,
    private readonly step: (dt: number) => boolean,
  ) {
    server.onClose(() => this.stop());
  }

  start(): void {
    if (this.timer) return;
    this.steppedAt = performance.now();
    this.timer = setInterval(() => this.advance(), TIMER_MS);
  }

  private stop(): void {
    clearInterval(this.timer);
    this.timer = undefined;
  }

  private advance(): void {
    const now = performance.now();
    this.backlogSec = Math.min(MAX_BACKLOG_SEC, this.backlogSec + (now - this.steppedAt) / 1000);
    this.steppedAt = now;
    let isBusy = true;
    for (; isBusy && this.backlogSec >= WORLD_STEP_SEC; this.backlogSec -= WORLD_STEP_SEC)
      isBusy = this.step(WORLD_STEP_SEC);
    if (!isBusy) this.stop();
  }
}
