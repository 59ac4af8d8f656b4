import type { TouchHudCallbacks } from '#client/touch-hud/touch-hud-callbacks';
import type { HudDisplayConfig } from '#shared/hud/hud-display-config';
import type { HudLayoutProfile } from '#shared/hud/hud-layout-profile';
import type { JoystickMode, SafeInsets } from '#shared/hud/hud-scene-config';

export interface TouchHudOptions {
  /** Layout pixels. */
  width?: number;
  height?: number;
  safeInsets?: SafeInsets;
  /** The left edge of a menu in the top right corner, which the scoreboard keeps clear of. */
  practiceMenuLeft?: number;
  joystickMode?: JoystickMode;
  /** Whether a floating stick's base follows a thumb that runs past its rim. */
  joystickFollow?: boolean;
  layoutProfile?: HudLayoutProfile;
  displayConfig?: Partial<HudDisplayConfig>;
  sceneCapabilities?: Partial<TouchHudCapabilities>;
  callbacks?: TouchHudCallbacks;
  /** Milliseconds; the wall clock unless a test brings its own. */
  now?: () => number;
}

/** The parts of the HUD that a scene has. */
export interface TouchHudCapabilities {
  /** Nothing but the joystick and the buttons that fight. */
  combatControlsOnly: boolean;
  showMinimap: boolean;
  showShopButton: boolean;
  showLastHitTower: boolean;
  showVoice: boolean;
  showQuickChat: boolean;
  showPings: boolean;
  showScoreboard: boolean;
}

/** Whoever practises has nobody to talk to. */
export function defaultCapabilities(isPractice: boolean): TouchHudCapabilities {
  return {
    combatControlsOnly: false,
    showMinimap: true,
    showShopButton: true,
    showLastHitTower: true,
    showVoice: !isPractice,
    showQuickChat: !isPractice,
    showPings: true,
    showScoreboard: true,
  };
}

/** A copy of `base` with the changes that it has a field for and that say something. */
export function withChanges<Fields extends object>(base: Fields, changes: Partial<Fields> = {}): Fields {
  const merged = { ...base };
  for (const key in base) merged[key] = changes[key] ?? base[key];
  return merged;
}
