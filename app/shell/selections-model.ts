/*
 * Holds the choices for the next match in one store. The skins are read from storage when the
 * store is created and written back with each change made through the functions here; the other
 * fields start from fixed defaults.
 */
import { create } from 'zustand';
import { readStored, writeStored } from '#app/settings/stored-record';
import { DEFAULT_HERO_ID } from '#core/model/hero-definition';
import type { SeatRole } from '#core/model/systems';
import { USUAL_LANE_WISHES } from '#shared/lanes/lane-wishes';
import { fieldsOf } from '#shared/text/outside-values';

/**
 * Must stand above the store, whose creation reads this key while the module is still loading.
 */
const SKINS_KEY = 'vantor_rift_v4_hero_skins';

export interface Selections {
  heroId: string;
  /** Hero id → skin that was chosen last. */
  skins: ReadonlyMap<string, string>;
  spells: string[];
  modeId: string;
  aiTier: string;
  /** In order of preference. */
  laneWishes: SeatRole[];
}

/** What the player has chosen for the next match. Simple values are set with `useSelections.setState`. */
export const useSelections = create<Selections>(() => ({
  heroId: DEFAULT_HERO_ID,
  skins: readHeroSkinSelections(),
  spells: ['s_ignite', 's_flash'],
  modeId: 'classic_5v5',
  aiTier: 'normal',
  laneWishes: [...USUAL_LANE_WISHES],
}));

export function selectHero(heroId: string): void {
  useSelections.setState({ heroId });
}

export function selectSkin(skinId: string, heroId = useSelections.getState().heroId): void {
  // Builds a new record, so the skins of the other heroes stay and the stored map isn't changed in
  // place.
  replaceSkins({ ...Object.fromEntries(useSelections.getState().skins), [heroId]: skinId });
}

/**
 * Replaces the whole map: a hero missing from the argument loses the remembered skin.
 */
export function replaceSkins(skinOfHero: Record<string, string>): void {
  writeStored(SKINS_KEY, skinOfHero);
  useSelections.setState({ skins: new Map(Object.entries(skinOfHero)) });
}

function readHeroSkinSelections(): Map<string, string> {
  const stored = Object.entries(fieldsOf(readStored(SKINS_KEY)));
  // Stored data may have any shape, so entries whose value isn't a string are dropped.
  return new Map(stored.filter((entry): entry is [string, string] => typeof entry[1] === 'string'));
}
