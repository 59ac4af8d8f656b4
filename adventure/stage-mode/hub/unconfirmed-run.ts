import type { RunOutcome, StageHub, StageLaunch } from '#adventure/stage-mode/hub/stage-hub';
import { isRecord } from '#shared/text/outside-values';

/* A finished run is stored on the device until the server has confirmed it, so that no victory is lost. */

interface UnconfirmedRun {
  launch: StageLaunch;
  outcome: RunOutcome;
}

export function keepUnconfirmedRun(hub: StageHub, run: UnconfirmedRun | null): void {
  hub.services.device.write(keyOf(hub), run);
}

export function recallUnconfirmedRun(hub: StageHub): UnconfirmedRun | undefined {
  const kept = hub.accountId ? hub.services.device.read(keyOf(hub)) : undefined;
  const isWhole =
    isRecord(kept) && isRecord(kept.launch) && isRecord(kept.outcome) && isRecord(kept.outcome.result);
  return isWhole ? (kept as unknown as UnconfirmedRun) : undefined;
}

function keyOf({ accountId }: StageHub): string {
  return `vantor_rift_stage_unconfirmed_v1:${accountId}`;
}
