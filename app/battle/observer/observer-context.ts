/*
 * Gives the parts of the observer's HUD one shared observation, and the actions with which they
 * change what is shown. The observation is read through the context, while the viewer's choices
 * and the open chat are kept in the battle store. Following a hero goes through the session
 * instead, to both its client and its input.
 */
import { createContext, useContext } from 'react';
import { type ObserverChoices, useBattle } from '#app/battle/battle-model';
import type { WatchedMatch } from '#app/battle/observer/watched-match';
import type { BattleSession } from '#app/battle/session/battle-session';

export interface Observation {
  session: BattleSession;
  match: WatchedMatch;
  isNarrow: boolean;
}

export const ObservationContext = createContext<Observation | null>(null);

export function useObservation(): Observation {
  // Outside the provider this is null despite the type, so components that use it must be rendered
  // below `ObserverHud`.
  return useContext(ObservationContext)!;
}

export function choose(change: Partial<ObserverChoices>): void {
  // The current choices are spread first, so those the change doesn't name keep their values.
  useBattle.setState(({ observer }) => ({ observer: { ...observer, ...change } }));
}

export function setChatOpen(isOpen: boolean): void {
  useBattle.setState({ chatChannel: isOpen ? 'all' : null });
}

const NEXT_VISIBILITY = { full: 'clean', clean: 'hidden', hidden: 'full' } as const;

export function cycleHudVisibility(): void {
  choose({ hudVisibility: NEXT_VISIBILITY[useBattle.getState().observer.hudVisibility] });
}

export function focusHero({ client, input }: BattleSession, id: number, lock: boolean): void {
  client.focusSpectateHero(id, lock);
  input.select(id);
}

/** Props for a hero's button: a click follows the hero. */
export function heroPress({ session, match }: Observation, id: number) {
  return {
    'aria-pressed': match.focused?.id === id,
    onClick: () => focusHero(session, id, false),
  };
}

/** Like `heroPress`, but a double click locks the camera to the hero. */
export function heroPressOrLock(observation: Observation, id: number) {
  return {
    ...heroPress(observation, id),
    // A browser sends two clicks before the double click, so the hero is already followed without
    // a lock when this adds it.
    onDoubleClick: () => focusHero(observation.session, id, true),
  };
}

const ART = {
  blue: ['crest_celestial_jade', 'crest_celestial'],
  red: ['crest_demon_cinnabar', 'crest_demon'],
  director: ['icon_director_astrolabe', 'icon_director_mirror'],
  eye: ['icon_spirit_eye_jade', 'icon_spirit_eye'],
} as const;

export function useArt(name: keyof typeof ART): string {
  const [wide, narrow] = ART[name];
  return useObservation().isNarrow
    ? `/assets/ui/spectate/${narrow}.webp`
    : `/assets/ui/pc-xianxia/${wide}.webp`;
}
