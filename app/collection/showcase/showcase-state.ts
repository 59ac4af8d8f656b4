/* Data shared by a showcase and the component around it. This file must not import the 3D library. */
import { createStore, type StoreApi } from 'zustand';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { getSkinTintPreset } from '#client/units/skins/skin-tint-presets';

export interface HeroShowcaseProps {
  heroId: string;
  skinId?: string;
  /** "codex", "pedestal", "lobby" or "draft". */
  variant?: string;
  /** Whether the hero rotates automatically at first. */
  autoRotate?: boolean;
  showAnimControls?: boolean;
  hideBuiltInHud?: boolean;
  hideTopHud?: boolean;
  /** Vertical position of the feet on a pedestal, as a share of the height from the top. */
  pedestalFootYRatio?: number;
  /** Height of a hero on a pedestal, as a share of the total height. */
  pedestalHeroFrac?: number;
  autoPlayShowcase?: boolean;
  /** Set while a window covers the showcase. */
  paused?: boolean;
  className?: string;
  onStateChange?(state: HeroShowcaseState): void;
  onInteractionChange?(isDragging: boolean): void;
  onUserAction?(): void;
}

export interface HeroShowcaseState {
  loading: boolean;
  webglFailed: boolean;
  availableClips: string[];
  activeClip: string;
  camPreset: string;
  turntable: boolean;
}

export interface HeroShowcaseHandle {
  playClip(name: string, fadeSec?: number): void;
  applyCameraPreset(id: string, immediate?: boolean): void;
  setTurntable(on: boolean): void;
  toggleTurntable(): void;
}

/** One mounted showcase, as used by its scene. */
export interface ShowcaseInstance {
  /** The props of the latest render. */
  props: ReturnType<typeof withDefaults>;
  state: StoreApi<HeroShowcaseState & { modelShown: boolean }>;
}

export function createShowcaseInstance(given: HeroShowcaseProps): ShowcaseInstance {
  const props = withDefaults(given);
  const state: ShowcaseInstance['state'] = createStore(() => ({
    loading: true as boolean,
    webglFailed: false as boolean,
    modelShown: false as boolean,
    availableClips: [] as string[],
    activeClip: 'idle',
    camPreset: 'threeQuarter',
    turntable: props.autoRotate,
  }));
  return { props, state };
}

export function withDefaults({
  variant = 'codex',
  autoRotate = true,
  showAnimControls = true,
  pedestalFootYRatio = 0.77,
  pedestalHeroFrac = 0.43,
  autoPlayShowcase = true,
  ...others
}: HeroShowcaseProps) {
  return {
    variant,
    autoRotate,
    showAnimControls,
    pedestalFootYRatio,
    pedestalHeroFrac,
    autoPlayShowcase,
    ...others,
  };
}

/** The colour of the skin if it has one, otherwise that of the hero. */
export function accentOf({ heroId, skinId }: HeroShowcaseProps): string {
  const { tintStrength, auraHex } = getSkinTintPreset(skinId);
  return tintStrength > 0 ? auraHex : getUiHero(heroId).accentColor;
}
