import { isFightingBots } from '#app/lobby/bot-match-presence';
import { lobbyClient } from '#app/online/link/lobby-client';
import { useLobby } from '#app/shell/lobby-model';
import { ADVENTURES, useShell } from '#app/shell/shell-model';

/**
 * The match of a custom room takes everybody who is ready out of what they are doing, without a question. So whoever
 * begins something that he would lose is no longer ready.
 */
export function keepOutOfRoomMatches(): void {
  useShell.subscribe((now, before) => now.screen !== before.screen && standDownIfBusy());
  // Whoever was cut off may have begun something meanwhile.
  useLobby.subscribe((now, before) => now.customRoom && !before.customRoom && standDownIfBusy());
}

/** On a slow line, the room may not show yet that the player has just got ready. */
function standDownIfBusy(): void {
  if (useLobby.getState().customRoom && hasSomethingToLose())
    lobbyClient.updateCustomMember({ ready: false }).catch(() => {});
}

export function hasSomethingToLose(): boolean {
  return isFightingBots() || ADVENTURES.includes(useShell.getState().screen);
}
