import { forgetAccount, keepForAccount } from '#app/account/account-belongings';
import { useAccount } from '#app/account/account-model';
import { refreshAccountData } from '#app/account/account-refresh';
import { apiClient } from '#app/account/api-client';
import { whyLoginEnded } from '#app/account/login-takeover';
import { useBattle } from '#app/battle/battle-model';
import { leaveBattle } from '#app/battle/launch/launch-battle';
import { forgetLeftMatch, lookForLeftMatch } from '#app/battle/launch/left-match';
import {
  adoptFromOtherTab,
  refreshInscriptions,
  resetInscriptions,
} from '#app/collection/inscriptions/inscription-model';
import { getOnlineGiftTiers } from '#app/economy/device-gifts';
import { showDeviceWallet } from '#app/economy/device-wallet';
import { closePanel, useShell } from '#app/shell/shell-model';
import { showToast } from '#ui/layers/toast-store';

/** Updates screens and models whenever a different account signs in. */
export function followAccountSession(): void {
  keepForAccount({ forget: forgetLeftMatch });
  keepForAccount({ forget: resetInscriptions, refresh: refreshInscriptions });
  keepForAccount({ forget: showDeviceWallet });
  globalThis.addEventListener?.('storage', adoptFromOtherTab);
  apiClient.onLostPayment = () => void refreshAccountData();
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
    // The player may have changed his pages on another device.
    if (screen === 'draft' || screen === 'online_draft') void refreshInscriptions();
    // Without an account, the day's online time runs from the first time that it is read.
    if (screen === 'title' && !apiClient.loggedIn) getOnlineGiftTiers();
  });
}

function returnToGate(): void {
  const reason = whyLoginEnded();
  const { screen } = useShell.getState();
  // Neither a match against bots nor a trial needs a login. Whoever has not signed out here leaves it when he wants to.
  if (reason && (useBattle.getState().launch?.kind === 'local' || screen === 'stage_mode')) {
    const stopWaiting = useShell.subscribe((now) => {
      if (now.screen === screen) return;
      stopWaiting();
      if (!apiClient.loggedIn) returnToGate();
    });
    return;
  }
  closePanel();
  leaveBattle('gate');
  if (reason) showToast(reason, { tone: 'cinnabar' });
}
