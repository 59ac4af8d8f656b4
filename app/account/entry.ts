import { forgetAccount } from '#app/account/account-belongings';
import { refreshAccountData } from '#app/account/account-refresh';
import { apiClient } from '#app/account/api-client';
import { showScreen } from '#app/shell/shell-model';

/**
 * Enters the lobby from the start screen, for a player with a role in the region. Rejects with a message
 * that can be displayed.
 */
export async function enterRegion(regionId: string): Promise<void> {
  await refreshAccountData(regionId, true);
  // Only this browser can open a guest's account, so it is asked not to delete what the page has stored.
  // Firefox would put that question to the player, and cover the game with it.
  if (apiClient.isLocalGuest && !/firefox/i.test(globalThis.navigator?.userAgent))
    void globalThis.navigator?.storage?.persist?.().catch(() => {});
  showScreen('title');
}

/** Enters the lobby as a local guest, without a connection to any server. */
export function enterOffline(): void {
  forgetAccount();
  showScreen('title');
}
