import { useLeftMatch } from '#app/battle/launch/left-match';
import { findUnfinishedMatch } from '#app/battle/launch/unfinished-match';
import { useShell } from '#app/shell/shell-model';

/*
 * The way back into a match against bots takes its time, because the match is replayed. This file comes with the start
 * screen, so it loads the battle's code only for whoever may return.
 */

/** Whether the match to which the player may return is being replayed. */
let isReplaying = false;

/** Begins the way back on the start screen, before the lobby can offer it. */
export async function beginReturn(): Promise<void> {
  const match = await findUnfinishedMatch();
  if (match === 'outdated' || !match?.launch) return;
  const { beginReplay } = await import('#app/battle/session/ready-battle');
  if (useShell.getState().screen !== 'gate') return;
  isReplaying = true;
  beginReplay(match.launch);
}

/** Loads everything else that it needs while the player is being asked. */
export function preloadReturn(loadBattleScreen: () => Promise<unknown>): void {
  useLeftMatch.subscribe(async ({ match, putOffId }, { match: before }) => {
    const launch = match?.matchId === putOffId ? undefined : match?.launch;
    if (launch ? match?.visitId === before?.visitId : !isReplaying) return;
    isReplaying = launch !== undefined;
    try {
      const ready = await import('#app/battle/session/ready-battle');
      if (launch) {
        ready.beginReplay(launch);
        await Promise.all([ready.readyView(launch), loadBattleScreen()]);
      } else if (useShell.getState().screen !== 'battle') ready.dismissLocalCoreWorker();
    } catch {
      // The battle will try again and report the error.
    }
  });
}
