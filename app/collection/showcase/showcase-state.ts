/* What a showcase and its host know of each other. Nothing here needs the 3D library. */
import { createStore, type StoreApi } from 'zustand';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { getSkinTintPreset } from '#client/units/skins/skin-tint-presets';

export interface HeroShowcaseProps {
  heroId: string;
  skinId?: string;
  /** "codex", "pedestal", "lobby" or "draft". */
  variant?: string;
  /** Whether the turntable runs at first. */
  autoRotate?: boolean;
  showAnimControls?: boolean;
  hideBuiltInHud?: boolean;
  hideTopHud?: boolean;
  /** Where the feet stand on a pedestal, as a share of the stage's height from its top. */
  pedestalFootYRatio?: number;
  /** Share of the stage's height that a hero on a pedestal fills. */
  pedestalHeroFrac?: number;
  autoPlayShowcase?: boolean;
  /** Set it while a window covers the stage. */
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

/** One mounted showcase, as its scene sees it. */
export interface ShowcaseInstance {
  /** Those of the latest render. */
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

/** The skin's colour if it has one, else the hero's. */
export function accentOf({ heroId, skinId }: HeroShowcaseProps): string {
  const { tintStrength, auraHex } = getSkinTintPreset(skinId);
  return tintStrength > 0 ? auraHex : getUiHero(heroId).accentColor;
}
