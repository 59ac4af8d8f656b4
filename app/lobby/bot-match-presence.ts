import { presentLaunch } from '#app/battle/launch/launch-battle';
import { lobbyClient } from '#app/online/link/lobby-client';
import { useLobby } from '#app/shell/lobby-model';
import { useShell } from '#app/shell/shell-model';

/**
 * A match against bots has no room for invitations, and the server doesn't see it. So it is told, and friends can book
 * the player's next match instead.
 */
export function tellBotMatches(): void {
  let isTold = false;
  const tell = () => {
    const isFighting = isFightingBots();
    // Older servers refuse it.
    if (isFighting !== isTold) lobbyClient.setPlaying(isFighting).catch(() => {});
    isTold = isFighting;
  };
  useShell.subscribe(tell);
  lobbyClient.subscribeWelcome(() => {
    isTold = false;
    tell();
  });
}

/** Training and watching only pass the time until a match with others. */
export function isFightingBots(): boolean {
  if (useShell.getState().screen === 'draft') return useLobby.getState().localMatch?.modeId !== 'training';
  const launch = presentLaunch();
  return launch?.kind === 'local' && launch.modeId !== 'training' && !launch.spectate;
}
