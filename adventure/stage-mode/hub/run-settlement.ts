/*
 * Turns the outcome of a finished run into progress, payment and a result screen. settleStageRun
 * sends a run with a runId to the server, books other runs on the device and pays nothing for
 * practice. It then publishes the settlement and adds the failure frames to it later. The
 * isSettling flag in the hub's state keeps settlements from overlapping and blocks abandoning
 * meanwhile. After a failure, launch and pending stay for another attempt, unless retrying can't
 * help; then the run is abandoned.
 */
import { isVersionConflict } from '#adventure/save/save-revision-writer';
import { achievementOf, firstClearBonusOf } from '#adventure/save/stage-profile';
import { keepWin, payWinOnDevice, type StageWin } from '#adventure/save/stage-wins';
import { pickTowerBlessingChoices } from '#adventure/stage/catalog/affixes-and-blessings';
import { isEnhancedTower } from '#adventure/stage/run/run-from-ticket';
import type { StageRunResult } from '#adventure/stage/run/run-result';
import { LEAST_ELAPSED_SEC } from '#adventure/stage/run/run-verification';
import { cutFailureFrames } from '#adventure/stage-mode/hub/failure-frames';
import { forgetPaidStart } from '#adventure/stage-mode/hub/paid-starts';
import type { RunOutcome, RunPayment, StageHub, StageLaunch } from '#adventure/stage-mode/hub/stage-hub';
import { keepUnconfirmedRun } from '#adventure/stage-mode/hub/unconfirmed-run';
import { inTime } from '#client/platform/patience';
import { say } from '#ui/language/i18n';

/** The server plays the run again, which takes a while if it is busy. */
const LONGEST_CHECK_MS = 60_000;

/**
 * Records the result of a run and shows it. If the server does not confirm it, the result is kept and can be
 * submitted again.
 */
export async function settleStageRun(hub: StageHub, outcome: RunOutcome): Promise<void> {
  const { launch, isSettling } = hub.state;
  if (!launch || isSettling) return;
  // Stays at zero for a practice replay, which takes neither branch below.
  let payment = { rewardSpiritStones: 0, firstClearBonus: 0 };
  hub.set({ isSettling: true });
  try {
    if (launch.runId) payment = await settleOnServer(hub, { ...launch, runId: launch.runId }, outcome);
    else if (!launch.practiceReplay) payment = settleOnDevice(hub, launch, outcome);
  } catch (error) {
    const reason = whyFinal(error);
    if (reason) {
      // isSettling must be false before abandonStageRun is called, because that function returns
      // at once while a settlement is running.
      hub.set({ isSettling: false, pending: outcome });
      abandonStageRun(hub);
      await hub.open();
      hub.services.onToast(reason);
      return;
    }
    const failure = isDoubted(error) ? new Error(doubtText()) : error;
    hub.toastFailure(failure, say('闯关结算上报服务端失败', 'Failed to settle stage on server'));
    // launch is left in place, so settleStageRun can be called again with the pending outcome and
    // the same runId.
    hub.set({ isSettling: false, pending: outcome });
    return;
  }
  const isEarned = outcome.result.victory && !launch.practiceReplay;
  const earnedBlessing = isEarned && isEnhancedTower(launch);
  if (earnedBlessing) {
    // The payment step has already updated the progress, so bestTowerFloor is the new one here.
    // After a win on floor 5 the climb moves to 6, and towerFloor becomes 6 if the best floor is
    // at least 6, otherwise the best floor itself.
    const floor = launch.floor + 1;
    const offer = pickTowerBlessingChoices(launch.floor, launch.seed);
    hub.changeClimb({ floor, blessings: launch.blessings ?? [], offer });
    hub.set({ towerFloor: Math.min(floor, hub.state.progress.bestTowerFloor) });
  }
  const settlement = {
    ...outcome,
    ...payment,
    session: launch,
    earnedBlessing,
    replayFrames: [],
  };
  // One update swaps the launch for its settlement, so subscribers see no state with both or
  // neither. The steps below use the local launch, since the one in the state is now null.
  hub.set({
    settlement,
    launch: null,
    pending: null,
    isSettling: false,
    isResultShown: true,
  });
  if (isEarned) void hub.browse();
  // Compares by identity: a new run or another settlement replaces the object, which stops the
  // replay early and keeps old frames out of a newer result.
  const isWanted = () => hub.state.settlement === settlement;
  const replayFrames = await cutFailureFrames(launch, outcome, isWanted);
  if (isWanted()) hub.set({ settlement: { ...settlement, replayFrames } });
  if (isEarned && launch.runId)
    await hub
      .payHeroes()
      .catch(() => hub.services.onToast('关卡已结算，九州名册未同步。请重新进入读取云端进度。'));
}

/**
 * Sometimes a legitimate run is refused because another device has just finished one; it is then worth
 * retrying.
 */
function isDoubted(error: unknown): boolean {
  // Object() turns null or undefined into an empty object, so reading errorName can't throw
  // whatever was thrown.
  return Object(error).errorName === 'DATA_TAMPERING_DETECTED';
}

function doubtText(): string {
  return say(
    '服务端未能确认本次成绩，请一分钟后重试',
    "This run couldn't be confirmed. Try again in a minute.",
  );
}

/** Undefined if retrying may help. */
function whyFinal(error: unknown): string | undefined {
  // The page and the server have different stages.
  if (isVersionConflict(error))
    return say(
      '闯关已更新，本次成绩无法计入，仙露已退还',
      "The trials were updated during this run, so it can't count. Your stamina is back.",
    );
  // The run was also played in another tab.
  if (Object(error).errorName === 'TASK_CLAIMED')
    return say(
      '本局已在别处结算，这次的成绩不再计入',
      "This run was already settled elsewhere, so this result doesn't count.",
    );
  return undefined;
}

/** Leaves a run, or stops trying to submit it. Its stamina is not returned. */
export function abandonStageRun(hub: StageHub): void {
  const { launch, isSettling } = hub.state;
  if (isSettling) return;
  // Without this, the next start of the same stage and hero would resume the abandoned run instead
  // of asking for a new one.
  if (launch) forgetPaidStart(hub, launch);
  keepUnconfirmedRun(hub, null);
  hub.set({ launch: null, pending: null });
}

async function settleOnServer(
  hub: StageHub,
  launch: StageLaunch & { runId: string },
  outcome: RunOutcome,
): Promise<RunPayment> {
  const { services } = hub;
  const { runId, stageId, kind, floor, heroId } = launch;
  const { victory, stars, elapsedSec, verificationHash } = outcome.result;
  // Stored before the request, so that a page closed while waiting finds the launch and its
  // outcome again when the next hub is created. From here on this record stands for the run, and
  // its paid start is forgotten.
  keepUnconfirmedRun(hub, { launch, outcome });
  forgetPaidStart(hub, launch);
  const claim = services.account.stageComplete({
    runId,
    stageId,
    kind,
    floor,
    heroId,
    victory,
    stars,
    verificationHash,
    trace: outcome.trace,
    playerName: services.playerName || '天命者',
    elapsedSec: Math.max(LEAST_ELAPSED_SEC, elapsedSec),
  });
  const { profile, rewardSpiritStones, firstClearBonus } = await inTime(claim, LONGEST_CHECK_MS);
  if (victory)
    keepWin(
      services.device,
      services.account.accountId!,
      runId,
      winOf(launch, outcome.result, firstClearBonus),
    );
  // Reached only after the server has answered and a victory has been kept. If the claim fails,
  // the record survives for another attempt.
  keepUnconfirmedRun(hub, null);
  // Both payments count towards the total earned: a reward of 30 with a bonus of 50 adds 80.
  hub.changeProgress(profile, rewardSpiritStones + firstClearBonus);
  services.onAssetsUpdated?.();
  return { rewardSpiritStones, firstClearBonus };
}

function settleOnDevice(hub: StageHub, launch: StageLaunch, { result }: RunOutcome): RunPayment {
  const { progress } = hub.state;
  // The bonus and the achievement are both worked out from the progress before this run, which
  // changeProgress then replaces.
  const bonus = firstClearBonusOf(progress, launch, result);
  const achievement = achievementOf(progress, launch, { ...result, dateKey: hub.todayKey });
  hub.changeProgress(achievement, result.rewardSpiritStones + bonus);
  forgetPaidStart(hub, launch);
  if (result.victory) payWinOnDevice(hub.services.device, winOf(launch, result, bonus));
  return { rewardSpiritStones: result.rewardSpiritStones, firstClearBonus: bonus };
}

function winOf({ heroId, floor }: StageLaunch, result: StageRunResult, firstClearBonus: number): StageWin {
  return { heroId, floor, stars: result.stars, stones: result.rewardSpiritStones + firstClearBonus };
}
