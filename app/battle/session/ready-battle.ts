import { affordableQuality } from '#app/battle/session/picture-quality';
import { useLobby } from '#app/lobby/lobby-model';
import { useSettings } from '#app/settings/settings-model';
import { useSelections } from '#app/shell/selections-model';
import { useViewport } from '#app/shell/viewport-model';
import { readyLocalCoreWorker } from '#battle/worker/worker-battle-transport';
import { prepareFigures } from '#client/assets/fallback/figure-library';
import { paintEffects } from '#client/effects/toolkit/awaited-textures';
import { resolveModeQuality } from '#client/game-client/game-client-options';
import { preloadTerrain } from '#client/map/loading/preload-terrain';

/** Loads everything that does not depend on the chosen heroes, while players are still choosing. */
export async function readyBattle(isLocal: boolean): Promise<void> {
  const { onlineDraft, localMatch } = useLobby.getState();
  const { modeId } = (isLocal ? localMatch : onlineDraft) ?? useSelections.getState();
  const wanted = affordableQuality(useSettings.getState().settings.quality);
  preloadTerrain(modeId, resolveModeQuality(wanted, modeId, useViewport.getState().controlMode));
  if (isLocal) readyLocalCoreWorker();
  await Promise.all([prepareFigures(), paintEffects()]);
}
