import type { ActivitySummary } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';
import { tell } from '#shared/text/translate';

/** Notices the end of an activity. */
export class ActivityWatch {
  private result: ActivitySummary | null = null;
  private isRunning = false;

  /** Called in every frame. Returns a new result, or "stopped" if a journey or duel has ended it without one. */
  step({
    activity,
    lastActivitySummary: result,
  }: Pick<WorldState, 'activity' | 'lastActivitySummary'>): ActivitySummary | 'stopped' | undefined {
    const hasEnded = this.isRunning && !activity;
    this.isRunning = activity !== null;
    // Missing during a practice run, after which the same one is back.
    if (!result || result === this.result) return hasEnded ? 'stopped' : undefined;
    this.result = result;
    return result;
  }
}

/** Warns players where they could end the running activity. */
export function activityAtStake({ activity }: Pick<WorldState, 'activity'>): string | undefined {
  if (!activity) return undefined;
  return tell(
    `${activity.nameZh}进行中：离开此境或另开奇遇，便没有奖励`,
    `${activity.nameEn} pays nothing if you leave or start another activity`,
  );
}
