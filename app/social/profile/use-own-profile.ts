/*
 * Gathers what the own profile page shows from the profile store, the viewport and the current
 * hero selection, and derives totals and a hero list from it. It runs again when one of these
 * sources changes.
 */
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
  // A hero chosen for the card wins over the one selected for play.
  const showcased = getUiHero(profile.card.showcaseHeroId ?? selectedHeroId);
  return {
    profile,
    isMobile,
    showcased,
    /** Nothing is known of his matches yet, so that every figure would be 0. */
    lacksMatches: !profile.stats && (profile.loading || !profile.history),
    totals: totalsOf(profile),
    heroes: heroListOf(profile, showcased.id, isMobile ? 6 : 8),
  };
}
