import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { useBattle } from '#app/battle/battle-model';
import { LOBBY_ROUTING } from '#app/lobby/lobby-routing';
import { lobbyClient } from '#app/online/link/lobby-client';
import { useLobby } from '#app/shell/lobby-model';
import { ADVENTURES, useShell } from '#app/shell/shell-model';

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
    if (isIn) lobbyClient.connect().catch(() => {});
    else lobbyClient.disconnect();
  };
  lobbyClient.setCallbacks(LOBBY_ROUTING);
  apiClient.onSessionChange(follow);
  useAccount.subscribe(follow);
  useShell.subscribe(follow);
  useShell.subscribe((now, before) => now.screen !== before.screen && keepOutOfRoomMatch());
  // Whoever was cut off may have begun something meanwhile.
  useLobby.subscribe((now, before) => now.customRoom && !before.customRoom && keepOutOfRoomMatch());
  follow();
}

/** The match of a custom room takes everybody who is ready out of what they are doing, without a question. */
function keepOutOfRoomMatch(): void {
  const { customRoom, roleId } = useLobby.getState();
  const isReady = customRoom?.members.some(({ playerId, ready }) => playerId === roleId && ready);
  if (isReady && hasSomethingToLose()) lobbyClient.updateCustomMember({ ready: false }).catch(() => {});
}

/** Training and watching only pass the time until the room's match. */
function hasSomethingToLose(): boolean {
  const { screen } = useShell.getState();
  const { launch } = useBattle.getState();
  if (screen === 'draft') return useLobby.getState().localMatch?.modeId !== 'training';
  if (screen === 'battle')
    return launch?.kind === 'local' && launch.modeId !== 'training' && !launch.spectate;
  return ADVENTURES.includes(screen);
}
