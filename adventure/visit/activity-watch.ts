import type { ActivitySummary } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';
import { tell } from '#shared/text/translate';

/** Notices the end of activities. */
export class ActivityWatch {
  private result: ActivitySummary | null = null;
  private running: WorldState['activity'] = null;
  private isStopped = false;

  /**
   * Called in every frame. Returns each new result once, or "stopped" if a journey, a duel or another activity has
   * ended one without a result. This waits until `canTell`, because whatever ended it has a message of its own.
   */
  step(
    { activity, lastActivitySummary: result }: Pick<WorldState, 'activity' | 'lastActivitySummary'>,
    canTell: boolean,
  ): ActivitySummary | 'stopped' | undefined {
    this.isStopped ||= this.running !== null && activity !== this.running;
    this.running = activity;
    // Missing during a practice run, after which the same one is back.
    if (result && result !== this.result) {
      this.result = result;
      // Told now, the end of an earlier activity would seem to be that of this one.
      this.isStopped = false;
      return result;
    }
    if (!this.isStopped || !canTell) return undefined;
    this.isStopped = false;
    return 'stopped';
  }
}

/** Warns players where they could end the running activity. */
export function activityAtStake({ activity }: Pick<WorldState, 'activity'>): string | undefined {
  if (!activity) return undefined;
  return tell(
    '奇遇进行中：离开此境、切磋或另开奇遇，便没有奖励',
    'Your activity pays nothing if you leave, duel or start another',
  );
}
