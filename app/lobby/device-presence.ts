import { isApiError } from '#app/account/api-error';
import { useBattle } from '#app/battle/battle-model';
import { presentLaunch } from '#app/battle/launch/launch-battle';
import { lobbyClient } from '#app/online/link/lobby-client';
import { useLobby } from '#app/shell/lobby-model';
import { ADVENTURES, useShell } from '#app/shell/shell-model';
import { fightsBots } from '#battle/launch-config';
import type { SoloGame } from '#shared/lobby/lobby-records';

/**
 * The server doesn't see what a player does on his device, so it is told. While he fights bots, friends can book his
 * next match instead of inviting him in vain, and the match of his room takes him out of nothing that he would lose.
 */
export function tellDevicePresence(): void {
  let told: SoloGame | undefined;
  const tell = () => {
    const playing = soloGame();
    if (playing !== told) lobbyClient.setPlaying(playing).catch(standDown);
    told = playing;
  };
  useShell.subscribe(tell);
  useBattle.subscribe((now, before) => now.result !== before.result && tell());
  lobbyClient.subscribeWelcome(() => {
    told = undefined;
    tell();
  });
}

/** Older servers don't know the request. There, only whoever isn't ready stays out of the match of his room. */
function standDown(error: unknown): void {
  if (isApiError(error, 'BAD_REQUEST') && useLobby.getState().customRoom && soloGame())
    lobbyClient.updateCustomMember({ ready: false }).catch(() => {});
}

/** What the match of a room would take from the player. */
export function soloGame(): SoloGame | undefined {
  if (isFightingBots()) return 'bots';
  return ADVENTURES.includes(useShell.getState().screen) ? 'adventure' : undefined;
}

/** Training and watching only pass the time until a match with others, and on the results a friend can be answered. */
function isFightingBots(): boolean {
  if (useShell.getState().screen === 'draft') return useLobby.getState().localMatch?.modeId !== 'training';
  const launch = presentLaunch();
  return launch !== null && fightsBots(launch) && useBattle.getState().result === null;
}
