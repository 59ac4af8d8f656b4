import { resetAccount, useAccount } from '#app/account/account-model';
import { refreshAccountData } from '#app/account/account-refresh';
import { apiClient } from '#app/account/api-client';
import { leaveBattle } from '#app/battle/launch/launch-battle';
import { forgetLeftMatch, lookForLeftMatch } from '#app/battle/launch/left-match';
import { resetInscriptions } from '#app/collection/inscriptions/inscription-model';
import { showDeviceWallet } from '#app/economy/device-wallet';
import { useLobby } from '#app/shell/lobby-model';
import { closePanel, showScreen, useShell } from '#app/shell/shell-model';
import { API_ERROR_CODES } from '#shared/account/error-codes';
import { errorMessage } from '#ui/language/error-message';
import { showToast } from '#ui/layers/toast-store';

/**
 * Enters the lobby from the start screen, for a player with a role in the region. Rejects with a message
 * that can be displayed.
 */
export async function enterRegion(regionId: string): Promise<void> {
  await refreshAccountData(regionId, true);
  showScreen('title');
}

/** Enters the lobby as a local guest, without a connection to any server. */
export function enterOffline(): void {
  forgetAccount();
  showScreen('title');
}

/** Updates screens and models whenever a different account signs in. */
export function followAccountSession(): void {
  let { accountId } = apiClient;
  showDeviceWallet();
  apiClient.onSessionChange(() => {
    if (apiClient.accountId === accountId) return;
    const wasOnline = useAccount.getState().online;
    accountId = apiClient.accountId;
    forgetAccount();
    if (wasOnline && !apiClient.loggedIn) returnToGate();
    else void lookForLeftMatch();
  });
  useShell.subscribe((now, before) => now.screen !== before.screen && void lookForLeftMatch());
}

function forgetAccount(): void {
  resetAccount();
  forgetLeftMatch();
  useLobby.setState(useLobby.getInitialState());
  resetInscriptions();
  showDeviceWallet();
}

function returnToGate(): void {
  closePanel();
  leaveBattle('gate');
  const reason = apiClient.lastClearReason;
  if (reason === 'manual') return;
  const { TOKEN_EXPIRED, KICKED_BY_OTHER_LOGIN } = API_ERROR_CODES;
  showToast(errorMessage(reason === 'expired' ? TOKEN_EXPIRED : KICKED_BY_OTHER_LOGIN), { tone: 'cinnabar' });
}
