import type { ActivitySummary } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';

/** Notices the results of activities. */
export class ActivityWatch {
  private result: ActivitySummary | null = null;

  /** Called in every frame. Returns each new result once. */
  step({
    lastActivitySummary: result,
  }: Pick<WorldState, 'lastActivitySummary'>): ActivitySummary | undefined {
    // Missing during a practice run, after which the same one is back.
    if (!result || result === this.result) return undefined;
    this.result = result;
    return result;
  }
}
