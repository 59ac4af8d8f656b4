/*
 * Turns the outcome of a finished run into progress, stones and hero rewards. The result is booked
 * first, by the server or on the device, and only then does a win reach the hero roster and the
 * result screen. All steps share the hub's state, where `isSettling` keeps a second settlement or
 * an abandonment out while one is under way. A server run is also kept outside that state until
 * its receipt arrives, so that a new hub can start with it as pending.
 */
import { achievementOf, firstClearBonusOf } from '#adventure/save/stage-profile';
import { pickTowerBlessingChoices } from '#adventure/stage/catalog/affixes-and-blessings';
import { cutFailureFrames } from '#adventure/stage/hub/failure-frames';
import type { RunOutcome, StageHub, StageLaunch } from '#adventure/stage/hub/stage-hub';
import { keepUnconfirmedRun } from '#adventure/stage/hub/unconfirmed-run';
import { say } from '#ui/language/i18n';

/**
 * Lower bound for the time reported to the server: a run of 0.2 s is sent as 0.5, while the
 * settlement shown to the player keeps 0.2.
 */
const LEAST_ELAPSED_SEC = 0.5;

/** Books the end of the run and shows its result. Without the server's receipt the outcome stays pending, for a retry. */
export async function settleStageRun(hub: StageHub, outcome: RunOutcome): Promise<void> {
  const { launch, isSettling } = hub.state;
  if (!launch || isSettling) return;
  const result = launch.practiceReplay ? { ...outcome.result, rewardSpiritStones: 0 } : outcome.result;
  let firstClearBonus = 0;
  hub.set({ isSettling: true });
  try {
    // The presence of `runId` decides who books the run. A practice replay without one is booked
    // nowhere and keeps a bonus of 0.
    if (launch.runId)
      firstClearBonus = await settleOnServer(hub, { ...launch, runId: launch.runId }, outcome);
    else if (!launch.practiceReplay) firstClearBonus = settleOnDevice(hub, launch, outcome);
  } catch (error) {
    hub.toastFailure(error, say('闯关结算上报服务端失败', 'Failed to settle stage on server'));
    // `launch` stays set, so settling again with the pending outcome passes the check at the top.
    hub.set({ isSettling: false, pending: outcome });
    return;
  }
  const isEarned = result.victory && !launch.practiceReplay;
  if (isEarned)
    await payRoster(hub, launch, {
      stars: result.stars,
      stones: result.rewardSpiritStones + firstClearBonus,
    });

  // The climb goes on at the next floor without a cap, but the selected floor is held to the best
  // one: with a best of 12, a win on floor 7 selects 8.
  const hasClimbed = isEarned && launch.kind === 'tower';
  const isBlessed = hasClimbed && (Boolean(launch.blessings?.length) || hub.state.towerMode === 'enhanced');
  const settlement = { ...outcome, result, session: launch, firstClearBonus, replayFrames: [] };
  hub.set({
    settlement,
    launch: null,
    pending: null,
    isSettling: false,
    isResultShown: true,
    blessingChoices: isBlessed
      ? pickTowerBlessingChoices(launch.floor, launch.seed)
      : hub.state.blessingChoices,
    towerFloor: hasClimbed
      ? Math.min(launch.floor + 1, hub.state.progress.bestTowerFloor)
      : hub.state.towerFloor,
    climb: hasClimbed ? { floor: launch.floor + 1, blessings: launch.blessings ?? [] } : hub.state.climb,
  });
  void hub.browse();
  // Compares by identity: once another settlement has taken its place, the late frames are dropped
  // instead of landing on the wrong result.
  const isWanted = () => hub.state.settlement === settlement;
  const replayFrames = await cutFailureFrames(launch, outcome, isWanted);
  if (isWanted()) hub.set({ settlement: { ...settlement, replayFrames } });
}

/** Leaves a run, or gives up on its receipt. Its stamina stays spent. */
export function abandonStageRun(hub: StageHub): void {
  if (hub.state.isSettling) return;
  if (hub.state.pending) keepUnconfirmedRun(hub.services, null);
  hub.set({ launch: null, pending: null });
}

/** Both answer the bonus of a first clear. */
async function settleOnServer(
  hub: StageHub,
  launch: StageLaunch & { runId: string },
  outcome: RunOutcome,
): Promise<number> {
  const { services } = hub;
  const { runId, stageId, kind, floor, heroId } = launch;
  const { victory, stars, elapsedSec, verificationHash } = outcome.result;
  // Must come before the request. If that throws, the line that clears the copy is never reached
  // and the run can still be recalled.
  keepUnconfirmedRun(services, { launch, outcome });
  const { profile, rewardSpiritStones, firstClearBonus } = await services.account.stageComplete({
    ...{ runId, stageId, kind, floor, heroId, victory, stars, verificationHash },
    trace: outcome.trace,
    playerName: services.playerName || '天命者',
    elapsedSec: Math.max(LEAST_ELAPSED_SEC, elapsedSec),
  });
  keepUnconfirmedRun(services, null);
  hub.changeProgress(profile, rewardSpiritStones + firstClearBonus);
  services.onAssetsUpdated?.();
  return firstClearBonus;
}

function settleOnDevice(hub: StageHub, launch: StageLaunch, { result }: RunOutcome): number {
  const { progress } = hub.state;
  // Bonus and achievement are both worked out from the progress as it was before this run.
  const bonus = firstClearBonusOf(progress, launch, result);
  hub.changeProgress(
    achievementOf(progress, launch, { ...result, dateKey: hub.todayKey }),
    result.rewardSpiritStones + bonus,
  );
  return bonus;
}

async function payRoster(
  hub: StageHub,
  { runId, heroId, floor }: StageLaunch,
  earned: { stars: number; stones: number },
): Promise<void> {
  const win = { heroId, floor, ...earned };
  if (!runId) return hub.roster.payOnDevice(win);
  // The run is already booked here, so a roster that can't be written costs a toast and doesn't
  // stop the settlement.
  await hub.roster
    .payOnServer(win)
    .catch(() => hub.services.onToast('关卡已结算，九州名册未同步。请重新进入读取云端进度。'));
}
