import type { StageTicket } from '#adventure/stage/run/run-from-ticket';
import type { RunOutcome, StageHub, StageLaunch } from '#adventure/stage-mode/hub/stage-hub';
import { isRecord } from '#shared/text/outside-values';

/*
 * A run for which stamina was spent is stored on the device until it has ended, so that it can be started again for
 * nothing if its page is closed. A finished run is stored until the server has confirmed it, so that no victory is lost.
 */

interface UnconfirmedRun {
  launch: StageLaunch;
  outcome?: RunOutcome;
}

export function keepUnconfirmedRun(hub: StageHub, run: UnconfirmedRun | null): void {
  hub.services.device.write(keyOf(hub), run);
}

export function recallUnconfirmedRun(hub: StageHub): Required<UnconfirmedRun> | undefined {
  const { launch, outcome } = hub.accountId ? recall(hub) : {};
  return launch && isRecord(outcome) && isRecord(outcome.result) ? { launch, outcome } : undefined;
}

/** Returns the launch of an interrupted run that is now started again. */
export function recallPaidStart(
  hub: StageHub,
  { stageId, heroId }: Pick<StageTicket, 'stageId' | 'heroId'>,
): StageLaunch | undefined {
  const { launch, outcome } = recall(hub);
  return !outcome && launch?.stageId === stageId && launch.heroId === heroId ? launch : undefined;
}

function recall(hub: StageHub): Partial<UnconfirmedRun> {
  const kept = hub.services.device.read(keyOf(hub));
  return isRecord(kept) && isRecord(kept.launch) ? (kept as unknown as UnconfirmedRun) : {};
}

function keyOf({ accountId }: StageHub): string {
  return `vantor_rift_stage_unconfirmed_v1:${accountId}`;
}
