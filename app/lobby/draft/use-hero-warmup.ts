import { useEffect } from 'react';
import { comingBattle } from '#app/battle/session/coming-battle';
import { resetHeroAssetWarmup, warmHeroAssets } from '#app/release/asset-prefetch';

/** Loads the models of heroes while the player is still choosing, in the given order. */
export function useHeroWarmup(heroIds: readonly (string | null | undefined)[]): void {
  const wanted = [...new Set(heroIds)].filter(Boolean).join();
  useEffect(() => {
    resetHeroAssetWarmup();
    void warmHeroAssets(wanted.split(','), comingBattle().quality);
  }, [wanted]);
}
