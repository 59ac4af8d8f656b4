import { isCutOff, useBattle } from '#app/battle/battle-model';
import { type LobbyState, useLobby } from '#app/shell/lobby-model';
import { type AppScreen, useShell } from '#app/shell/shell-model';

const LOBBY_SCREENS: readonly AppScreen[] = ['title', 'ranked_hall', 'party', 'online_draft'];

/** The state of the connection on which the current screen depends: to the battle, or to the lobby. */
export function useLineInUse(): LobbyState['line'] {
  const screen = useShell((shell) => shell.screen);
  const lobbyLine = useLobby((lobby) => lobby.line);
  const isBattleCutOff = useBattle(isCutOff);
  if (screen === 'battle') return isBattleCutOff ? 'reconnecting' : 'connected';
  return LOBBY_SCREENS.includes(screen) ? lobbyLine : 'connected';
}
