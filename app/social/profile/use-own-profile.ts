import { useStore } from 'zustand';
import { useSelections } from '#app/shell/selections-model';
import { useViewport } from '#app/shell/viewport-model';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { heroListOf, totalsOf } from './profile-figures';
import type { ProfileModel } from './profile-model';

export interface SectionProps {
  model: ProfileModel;
}

export function useOwnProfile(model: ProfileModel) {
  const profile = useStore(model.store);
  const isMobile = useViewport(({ controlMode }) => controlMode === 'mobile');
  const selectedHeroId = useSelections(({ heroId }) => heroId);
  const showcased = getUiHero(profile.card.showcaseHeroId ?? selectedHeroId);
  return {
    profile,
    isMobile,
    showcased,
    totals: totalsOf(profile),
    heroes: heroListOf(profile, showcased.id, isMobile ? 6 : 8),
  };
}
