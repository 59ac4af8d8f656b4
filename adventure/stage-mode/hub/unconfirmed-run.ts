import type { StageTicket } from '#adventure/stage/run/run-from-ticket';
import type { RunOutcome, StageHub, StageLaunch } from '#adventure/stage-mode/hub/stage-hub';
import { isRecord, listOf } from '#shared/text/outside-values';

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
  if (!isRecord(kept) || !isRecord(kept.launch)) return undefined;
  return isRecord(kept.outcome) && isRecord(kept.outcome.result)
    ? (kept as unknown as UnconfirmedRun)
    : undefined;
}

function keyOf({ accountId }: StageHub): string {
  return `vantor_rift_stage_unconfirmed_v1:${accountId}`;
}

/*
 * Runs for which stamina was spent are stored until they have ended, so that they can be started again for nothing if
 * their page is closed, whatever is played before.
 */

type RunChoice = Pick<StageTicket, 'stageId' | 'heroId'>;

export function keepPaidStart(hub: StageHub, launch: StageLaunch): void {
  hub.services.device.write(startsKeyOf(hub), [...otherStarts(hub, launch), launch]);
}

export function forgetPaidStart(hub: StageHub, ended: RunChoice): void {
  hub.services.device.write(startsKeyOf(hub), otherStarts(hub, ended));
}

export function recallPaidStart(hub: StageHub, wish: RunChoice): StageLaunch | undefined {
  return readStarts(hub).find((launch) => isSameRun(launch, wish));
}

function otherStarts(hub: StageHub, choice: RunChoice): StageLaunch[] {
  return readStarts(hub).filter((launch) => !isSameRun(launch, choice));
}

function readStarts(hub: StageHub): StageLaunch[] {
  return listOf(hub.services.device.read(startsKeyOf(hub))).filter(isRecord) as unknown as StageLaunch[];
}

function isSameRun(one: RunChoice, other: RunChoice): boolean {
  return one.stageId === other.stageId && one.heroId === other.heroId;
}

function startsKeyOf({ accountId }: StageHub): string {
  return `vantor_rift_stage_starts_v1:${accountId}`;
}
