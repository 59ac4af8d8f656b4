import { useEffect } from 'react';
import { resetHeroAssetWarmup, warmHeroAssets } from '#app/release/asset-prefetch';

/** Fetches the heroes' models while the player still chooses, the first named first. */
export function useHeroWarmup(heroIds: readonly (string | null | undefined)[]): void {
  const wanted = [...new Set(heroIds)].filter(Boolean).join();
  useEffect(() => {
    resetHeroAssetWarmup();
    void warmHeroAssets(wanted.split(',').map((heroId) => ({ heroId })));
  }, [wanted]);
}
