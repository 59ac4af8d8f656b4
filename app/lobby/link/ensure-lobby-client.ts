import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { lobbyClient } from '#app/lobby/link/lobby-client';
import { useLobby } from '#app/lobby/lobby-model';
import { LOBBY_ROUTING } from '#app/lobby/lobby-routing';
import { useShell } from '#app/shell/shell-model';

/** Routes the lobby's pushes into the app, and keeps its socket open for whoever is signed in and past the gate. */
export function ensureLobbyClient(): void {
  let connectedAs = '';
  // Only connects after a change; otherwise two pages would keep replacing each other's connection.
  const follow = () => {
    const isIn = apiClient.loggedIn && useShell.getState().screen !== 'gate';
    const player = isIn ? `${apiClient.accountId} ${useAccount.getState().regionId}` : '';
    if (player === connectedAs) return;
    // The server tells anew of what still stands, but not of what has gone meanwhile.
    if (connectedAs) useLobby.setState(useLobby.getInitialState());
    connectedAs = player;
    if (isIn) lobbyClient.connect().catch(() => {});
    else lobbyClient.disconnect();
  };
  lobbyClient.setCallbacks(LOBBY_ROUTING);
  apiClient.onSessionChange(follow);
  useAccount.subscribe(follow);
  useShell.subscribe(follow);
  follow();
}
