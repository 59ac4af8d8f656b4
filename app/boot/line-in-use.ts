import { isCutOff, useBattle } from '#app/battle/battle-model';
import { type LobbyState, useLobby } from '#app/shell/lobby-model';
import { type AppPanel, type AppScreen, LOBBY_SCREENS, useShell } from '#app/shell/shell-model';

/** Without a connection, a player soon loses his place there. */
const URGENT_SCREENS: readonly AppScreen[] = ['party', 'online_draft'];
const URGENT_PANEL: AppPanel = 'rooms';

/**
 * The state of the connection that the current screen needs. The lobby's other screens can wait while it is being
 * restored, so there it only counts once nothing more is being done about it.
 */
export function useLineInUse(): LobbyState['line'] {
  const { screen, panel } = useShell();
  const lobbyLine = useLobby((lobby) => lobby.line);
  const isBattleCutOff = useBattle(isCutOff);
  if (screen === 'battle') return isBattleCutOff ? 'reconnecting' : 'connected';
  const isNeeded =
    URGENT_SCREENS.includes(screen) ||
    panel === URGENT_PANEL ||
    (lobbyLine === 'closed' && LOBBY_SCREENS.includes(screen));
  return isNeeded ? lobbyLine : 'connected';
}
