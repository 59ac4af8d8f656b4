import type { CloudSaves } from '#adventure/save/cloud-saves';
import type { DeviceRecords } from '#adventure/save/local-world-save';
import { latestKeeper } from '#adventure/save/save-keeper';
import { payWaitingWins } from '#adventure/save/stage-wins';
import { inTime } from '#adventure/world-scene/patience';

/** How long the last save of an earlier visit may take. */
const LAST_VISIT_MS = 5000;

let latest: Promise<unknown> = Promise.resolve();

/**
 * Applies won stages to the stored heroes, after the last save of an earlier visit. Rejects if this has failed or may
 * have failed. Must be awaited before the stored world is read.
 */
export function payHeroes(device: DeviceRecords, cloud: CloudSaves): Promise<void> {
  return inTurn(async () => {
    const keeper = latestKeeper();
    // What has not been sent by then is on the device.
    if (keeper) await inTime(keeper.lastSave, LAST_VISIT_MS).catch(() => keeper.writer.giveWay());
    await payWaitingWins(device, cloud);
  });
}

/** Sends what an earlier visit could not. Rejects if it may still be missing. */
export function sendUnsent(device: DeviceRecords, cloud: CloudSaves): Promise<void> {
  return inTurn(() => cloud.sendUnsent(device));
}

function inTurn(change: () => Promise<void>): Promise<void> {
  const turn = latest.then(change);
  // One that hangs must not hold up the next one for ever.
  latest = inTime(turn).catch(() => {});
  return turn;
}
