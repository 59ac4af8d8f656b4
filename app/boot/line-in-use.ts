import { isCutOff, useBattle } from '#app/battle/battle-model';
import { type LobbyState, useLobby } from '#app/shell/lobby-model';
import { useShell } from '#app/shell/shell-model';

/** The state of the connection without which the player would lose a turn or the battle. */
export function useLineInUse(): LobbyState['line'] {
  const screen = useShell((shell) => shell.screen);
  const lobbyLine = useLobby((lobby) => lobby.line);
  const isBattleCutOff = useBattle(isCutOff);
  if (screen === 'battle') return isBattleCutOff ? 'reconnecting' : 'connected';
  return screen === 'online_draft' ? lobbyLine : 'connected';
}
