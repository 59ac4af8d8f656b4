import type { CloudSaves } from '#adventure/save/cloud-saves';
import type { DeviceRecords } from '#adventure/save/local-world-save';
import { latestKeeper } from '#adventure/save/save-keeper';
import { payWaitingWins } from '#adventure/save/stage-wins';
import { inTime, takeTurns } from '#client/platform/patience';

/** How long the last save of an earlier visit may take. */
const LAST_VISIT_MS = 5000;

const inTurn = takeTurns();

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
