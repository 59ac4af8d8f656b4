import type { StageTicket } from '#adventure/stage/run/run-from-ticket';
import type { StageHub, StageLaunch } from '#adventure/stage-mode/hub/stage-hub';
import { isRecord, listOf } from '#shared/text/outside-values';

/*
 * Runs for which stamina was spent are stored on the device until they have ended, so that they can be started again for
 * nothing if their page is closed, whatever is played in between.
 */

type RunChoice = Pick<StageTicket, 'stageId' | 'heroId'>;

export function keepPaidStart(hub: StageHub, launch: StageLaunch): void {
  hub.services.device.write(keyOf(hub), [...otherStarts(hub, launch), launch]);
}

export function forgetPaidStart(hub: StageHub, ended: RunChoice): void {
  hub.services.device.write(keyOf(hub), otherStarts(hub, ended));
}

export function recallPaidStart(hub: StageHub, wish: RunChoice): StageLaunch | undefined {
  return readStarts(hub).find((launch) => isSameRun(launch, wish));
}

function otherStarts(hub: StageHub, choice: RunChoice): StageLaunch[] {
  return readStarts(hub).filter((launch) => !isSameRun(launch, choice));
}

function readStarts(hub: StageHub): StageLaunch[] {
  return listOf(hub.services.device.read(keyOf(hub))).filter(isRecord) as unknown as StageLaunch[];
}

function isSameRun(one: RunChoice, other: RunChoice): boolean {
  return one.stageId === other.stageId && one.heroId === other.heroId;
}

function keyOf({ accountId }: StageHub): string {
  return `vantor_rift_stage_starts_v1:${accountId}`;
}
