import { isCutOff, useBattle } from '#app/battle/battle-model';
import { type LobbyState, useLobby } from '#app/shell/lobby-model';
import { LOBBY_SCREENS, useShell } from '#app/shell/shell-model';

/**
 * The state of the connection that the current screen needs. The lobby's own screens can wait while it is being
 * restored, so there it only counts once nothing more is being done about it.
 */
export function useLineInUse(): LobbyState['line'] {
  const screen = useShell((shell) => shell.screen);
  const lobbyLine = useLobby((lobby) => lobby.line);
  const isBattleCutOff = useBattle(isCutOff);
  if (screen === 'battle') return isBattleCutOff ? 'reconnecting' : 'connected';
  const isNeeded = screen === 'online_draft' || (lobbyLine === 'closed' && LOBBY_SCREENS.includes(screen));
  return isNeeded ? lobbyLine : 'connected';
}
