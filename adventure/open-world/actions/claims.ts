import type { OpenWorld } from '#adventure/open-world/open-world';
import { hasExpired, type RewardKind } from '#adventure/save/reward-claimer';

/** True when the reward was granted. */
export async function claimWorldReward(open: OpenWorld, kind: RewardKind, id: string): Promise<boolean> {
  const { claimer, keeper, world, setup } = open;
  const { cloud } = setup;
  if (claimer.pending) return false;
  if (keeper.writer.blocked) {
    open.showPanel('leave');
    return false;
  }
  if (world.activeQuestDrill) {
    open.notice('结束复练后方可领奖', 'End your practice first, then claim');
    return false;
  }
  const day = world.dailyKey;
  try {
    const isGranted = await claimer.claim(
      world,
      { kind, id },
      {
        writer: keeper.writer,
        // After the player has left, the next visit may be reading the world already.
        save: async () => (await keeper.save(true, true)) && !open.lifetime.signal.aborted,
        post: cloud ? (claim) => cloud.use().worldReward(claim) : undefined,
      },
    );
    open.publish();
    if (isGranted) open.notice('奖励已到账', 'Rewards received');
    else open.notice('暂不可领取，请检查任务进度', 'Not available yet');
    return isGranted;
  } catch {
    if (keeper.writer.blocked) {
      open.notice('进度已更新，请重新进入九州', 'You have played on elsewhere. Open the World again.');
      open.showPanel('leave');
    } else if (hasExpired(kind, day, world.dailyKey)) {
      // The save before the claim was the first of a new day, which has reset the bounties.
      open.notice(
        '新的一天已开始，昨日悬赏已过期',
        "A new day has begun: yesterday's bounties have expired.",
      );
    } else open.notice('尚未收到领奖确认，请稍后重试', 'Not confirmed yet. Try again soon.');
    return false;
  }
}
