import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { tellReadWhispers } from '#app/lobby/chat/chat-history';
import { tellDevicePresence } from '#app/lobby/device-presence';
import { LOBBY_ROUTING } from '#app/lobby/lobby-routing';
import { lobbyClient } from '#app/online/link/lobby-client';
import { useLobby } from '#app/shell/lobby-model';
import { useShell } from '#app/shell/shell-model';

/**
 * Passes messages of the lobby server on to the app, and stays connected while the player is signed in and
 * past the start screen.
 */
export function ensureLobbyClient(): void {
  let connectedAs = '';
  // Only connects after a change; otherwise two pages would keep replacing each other's connection.
  const follow = () => {
    const isIn = apiClient.loggedIn && useShell.getState().screen !== 'gate';
    const player = isIn ? `${apiClient.accountId} ${useAccount.getState().regionId}` : '';
    if (player === connectedAs) return;
    // After connecting, the server reports what exists but not what has ended, so the old state must be
    // cleared.
    if (connectedAs) useLobby.setState(useLobby.getInitialState());
    connectedAs = player;
    // Otherwise, mates would wait for him as for somebody who has only lost his line. Whoever has to sign in again, as
    // after a change of the password, comes back to them.
    if (apiClient.lastClearReason === 'manual' && !apiClient.lastClearDetail) {
      lobbyClient.rawSend({ t: 'party.leave' });
      lobbyClient.leaveCustomRoom();
    }
    if (isIn) lobbyClient.connect().catch(() => {});
    else lobbyClient.disconnect();
  };
  lobbyClient.setCallbacks(LOBBY_ROUTING);
  apiClient.onSessionChange(follow);
  useAccount.subscribe(follow);
  useShell.subscribe(follow);
  tellDevicePresence();
  tellReadWhispers();
  follow();
}
