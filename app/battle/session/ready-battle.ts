import { comingBattle } from '#app/battle/session/coming-battle';
import { readyLocalCoreWorker } from '#battle/worker/worker-battle-transport';
import { prepareFigures } from '#client/assets/fallback/figure-library';
import { paintEffects } from '#client/effects/toolkit/awaited-textures';
import { preloadTerrain } from '#client/map/loading/preload-terrain';

/** Loads everything that does not depend on the chosen heroes, while players are still choosing. */
export async function readyBattle(isLocal: boolean): Promise<void> {
  const { modeId, quality } = comingBattle();
  preloadTerrain(modeId, quality);
  if (isLocal) readyLocalCoreWorker();
  await Promise.all([prepareFigures(), paintEffects()]);
}
