import { forgetAccount, keepForAccount } from '#app/account/account-belongings';
import { useAccount } from '#app/account/account-model';
import { refreshClaims } from '#app/account/account-refresh';
import { apiClient } from '#app/account/api-client';
import { orNothing } from '#app/account/api-error';
import { whyLoginEnded } from '#app/account/login-takeover';
import { leaveBattle } from '#app/battle/launch/launch-battle';
import { forgetLeftMatch, lookForLeftMatch } from '#app/battle/launch/left-match';
import { refreshInscriptions, resetInscriptions } from '#app/collection/inscriptions/inscription-model';
import { showDeviceWallet } from '#app/economy/device-wallet';
import { closePanel, useShell } from '#app/shell/shell-model';
import { showToast } from '#ui/layers/toast-store';

const MINUTE_MS = 60_000;

/** Updates screens and models whenever a different account signs in. */
export function followAccountSession(): void {
  keepForAccount({ forget: forgetLeftMatch });
  keepForAccount({ forget: resetInscriptions, refresh: refreshInscriptions });
  keepForAccount({ forget: showDeviceWallet });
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
  useShell.subscribe(({ screen }, before) => {
    if (screen === before.screen) return;
    void lookForLeftMatch();
    void countRewards();
  });
  setInterval(countRewards, MINUTE_MS);
}

/**
 * The lobby shows whether there is something to claim. While it is open, gifts for time online come due, and each
 * day brings new ones.
 */
async function countRewards(): Promise<void> {
  if (useShell.getState().screen !== 'title' || globalThis.document?.hidden) return;
  if (apiClient.loggedIn) return refreshClaims();
  const events = await orNothing(import('#app/economy/events/events-model'));
  if (!apiClient.loggedIn) events?.countDeviceRewards();
}

function returnToGate(): void {
  closePanel();
  leaveBattle('gate');
  const reason = whyLoginEnded();
  if (reason) showToast(reason, { tone: 'cinnabar' });
}
