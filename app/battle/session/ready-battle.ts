import { hostConfigOf } from '#app/battle/session/battle-source';
import { comingBattle } from '#app/battle/session/coming-battle';
import type { BattleLaunchConfig } from '#battle/launch-config';
import { readyLocalCoreWorker, replayInAdvance } from '#battle/worker/worker-battle-transport';
import { prepareFigures } from '#client/assets/fallback/figure-library';
import { paintEffects } from '#client/effects/toolkit/awaited-textures';
import { preloadTerrain } from '#client/map/loading/preload-terrain';

/** Loads everything that does not depend on the chosen heroes, while players are still choosing. */
export async function readyBattle(isLocal: boolean): Promise<void> {
  if (isLocal) readyLocalCoreWorker();
  await readyView(comingBattle());
}

/** Begins the way back into a match against bots, which the player has left, before he is asked to return. */
export function beginReturn(launch: BattleLaunchConfig): void {
  replayInAdvance(hostConfigOf(launch));
}

/** Goes on with it while he is being asked. */
export async function readyReturn(launch: BattleLaunchConfig): Promise<void> {
  beginReturn(launch);
  await readyView(comingBattle(launch));
}

async function readyView({ modeId, quality }: ReturnType<typeof comingBattle>): Promise<void> {
  preloadTerrain(modeId, quality);
  await Promise.all([prepareFigures(), paintEffects()]);
}

export { dismissLocalCoreWorker } from '#battle/worker/worker-battle-transport';
