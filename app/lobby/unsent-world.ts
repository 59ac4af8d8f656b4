import { savedAt } from '#adventure/save/save-marks';
import { peekUnsent } from '#adventure/save/unsent-save';
import { apiClient } from '#app/account/api-client';
import { deviceRecords } from '#app/settings/stored-record';
import { ADVENTURES, useShell } from '#app/shell/shell-model';

/** A running world keeps its progress on the device more often than that while it cannot be sent. */
const LEFT_MS = 60_000;

let retry: ReturnType<typeof setTimeout> | undefined;

/**
 * Sends progress in the open world that could not be sent when the player left, so that he also finds it on another
 * device. A world that is still open, here or in another tab, sends its own.
 */
export async function sendUnsentWorld(): Promise<void> {
  clearTimeout(retry);
  const { accountId, loggedIn } = apiClient;
  const { save } = loggedIn && accountId ? peekUnsent(deviceRecords, accountId) : {};
  if (!accountId || !save) return;
  if (ADVENTURES.includes(useShell.getState().screen) || Math.abs(Date.now() - savedAt(save)) < LEFT_MS) {
    retry = setTimeout(sendUnsentWorld, LEFT_MS);
    return;
  }
  // If this fails, the next connection or visit tries again.
  try {
    const [{ CloudSaves }, { sendUnsent }] = await Promise.all([
      import('#adventure/save/cloud-saves'),
      import('#adventure/world-scene/stored-world'),
    ]);
    await sendUnsent(deviceRecords, new CloudSaves(apiClient, accountId));
  } catch {}
}
