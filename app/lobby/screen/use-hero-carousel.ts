/*
 * Keeps the state of the hero stage and offers the actions that change it. The selected hero
 * itself belongs to the lobby's props: every change goes out through `onSelectHero` and returns as
 * a new `selectedHeroId`. The stage reports loading, clips and camera through `onStateChange`, and
 * receives commands through the ref. Counters that nothing displays are kept in refs, so the timer
 * doesn't render the lobby ten times a second.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { HeroShowcaseHandle, HeroShowcaseState } from '#app/collection/showcase/showcase-state';
import { HERO_CAMERA_PRESETS } from '#app/collection/showcase/showcase-tables';
import type { ControlMode } from '#app/settings/client-settings';
import { getUiHero, getUiSkin, UI_HEROES } from '#catalog/heroes/hero-catalog';
import type { LobbyProps } from './lobby-props';
import {
  playableClips,
  SHOWCASE_ADVANCE_MS,
  SHOWCASE_CLIPS,
  SHOWCASE_CLIPS_FULL,
  SHOWCASE_STEP_MS,
} from './showcase-tables';

const ARROW_STEPS = new Map([
  ['ArrowLeft', -1],
  ['ArrowRight', 1],
]);

export type HeroCarousel = ReturnType<typeof useHeroCarousel>;

/**
 * Switches between the heroes in the lobby: by swiping, with the arrow keys or, until the player does so,
 * automatically.
 */
export function useHeroCarousel(lobby: LobbyProps, layout: ControlMode, hasOwnPanel: boolean) {
  const hero = getUiHero(lobby.selectedHeroId);
  const [advances, setAdvances] = useState(false);
  const [flat, setFlat] = useState(false);
  const [showcase, setShowcase] = useState<HeroShowcaseState>();
  const handle = useRef<HeroShowcaseHandle>(null);
  const clipIndex = useRef(0);
  const shownFor = useRef({ heroId: hero.id, ms: 0 });
  const isHeld = useRef(false);

  // Wraps around at both ends. From the first hero, -1 stays -1 and `at` takes the last one; from
  // the last of n heroes, n % n gives 0.
  const neighbour = (by: number) => UI_HEROES.at((UI_HEROES.indexOf(hero) + by) % UI_HEROES.length)!.id;
  // Every choice by the player passes through here and ends the automatic change.
  const goTo = (heroId: string) => {
    setAdvances(false);
    lobby.onSelectHero(heroId);
  };
  const step = (by: number) => goTo(neighbour(by));

  // Calls `onSelectHero` directly, since `goTo` would switch the automatic change off. On a phone,
  // the hundredth step of 100 ms reaches 10,000 and brings the next hero.
  const tick = useEffectEvent(() => {
    // The count starts over for a new hero, and stays near zero during a drag.
    if (isHeld.current || shownFor.current.heroId !== hero.id) shownFor.current = { heroId: hero.id, ms: 0 };
    shownFor.current.ms += SHOWCASE_STEP_MS;
    if (shownFor.current.ms >= SHOWCASE_ADVANCE_MS[layout]) lobby.onSelectHero(neighbour(1));
  });
  const paused = lobby.isModalOpen || hasOwnPanel;
  // A flat picture has nothing to wait for. Otherwise the stage must have reported that loading is
  // over; before its first report, `showcase` is undefined and the timer stays off.
  const runs = advances && !paused && (flat || showcase?.loading === false);
  useEffect(() => {
    if (!runs) return;
    const timer = setInterval(tick, SHOWCASE_STEP_MS);
    return () => clearInterval(timer);
  }, [runs]);

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const by = ARROW_STEPS.get(event.key);
    // Arrow keys move the cursor in a text field and belong to an open dialog, so they don't
    // change the hero there.
    const isTaken = document.activeElement?.closest('input, textarea, [contenteditable], [role="dialog"]');
    if (!by || lobby.isModalOpen || isTaken || event.defaultPrevented) return;
    event.preventDefault();
    step(by);
  });
  useEffect(() => {
    addEventListener('keydown', onKeyDown);
    return () => removeEventListener('keydown', onKeyDown);
  }, []);

  const playNextClip = () => {
    const cycle = layout === 'pc' ? SHOWCASE_CLIPS : SHOWCASE_CLIPS_FULL;
    const clips = playableClips(cycle, showcase?.availableClips);
    clipIndex.current = (clipIndex.current + 1) % clips.length;
    handle.current?.playClip(clips[clipIndex.current]!);
  };
  // -1 if no preset matches. `camera` is then undefined, and `turnCamera` starts with the first
  // preset, as -1 + 1 is 0.
  const cameraIndex = HERO_CAMERA_PRESETS.findIndex(({ id }) => id === showcase?.camPreset);
  const turnCamera = () =>
    handle.current?.applyCameraPreset(
      HERO_CAMERA_PRESETS[(cameraIndex + 1) % HERO_CAMERA_PRESETS.length]!.id,
    );

  const skin = getUiSkin(hero.id, lobby.selectedSkinId);
  return {
    hero,
    skin,
    goTo,
    step,
    advances,
    setAdvances,
    setFlat,
    isAlive: !flat && !showcase?.webglFailed,
    camera: HERO_CAMERA_PRESETS[cameraIndex],
    playNextClip,
    turnCamera,
    stage: {
      heroId: hero.id,
      skinId: skin.id,
      flat,
      paused,
      ref: handle,
      onStateChange: setShowcase,
      onInteractionChange(isDragging: boolean) {
        isHeld.current = isDragging;
      },
      onUserAction() {
        shownFor.current.ms = 0;
      },
    },
  };
}
