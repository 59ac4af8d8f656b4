import type { StageServices } from '#adventure/stage-mode/hub/hub-services';
import type { RunOutcome, StageLaunch } from '#adventure/stage-mode/hub/stage-hub';
import { isRecord } from '#shared/text/outside-values';

/*
 * A finished run is stored on the device until the server has confirmed it, so that closing the page does
 * not lose a victory.
 */

interface UnconfirmedRun {
  launch: StageLaunch;
  outcome: RunOutcome;
}

export function keepUnconfirmedRun(services: StageServices, run: UnconfirmedRun | null): void {
  services.device.write(keyOf(services), run);
}

export function recallUnconfirmedRun(services: StageServices): UnconfirmedRun | undefined {
  const kept = services.account.accessToken ? services.device.read(keyOf(services)) : undefined;
  const isWhole =
    isRecord(kept) && isRecord(kept.launch) && isRecord(kept.outcome) && isRecord(kept.outcome.result);
  return isWhole ? (kept as unknown as UnconfirmedRun) : undefined;
}

function keyOf({ account }: StageServices): string {
  return `vantor_rift_stage_unconfirmed_v1:${account.accountId}`;
}
