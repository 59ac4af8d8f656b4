import type { TouchHudCallbacks } from '#client/touch-hud/touch-hud-callbacks';
import type { HudDisplayConfig } from '#shared/hud/hud-display-config';
import type { HudLayoutProfile } from '#shared/hud/hud-layout-profile';
import type { JoystickMode, SafeInsets } from '#shared/hud/hud-scene-config';

export interface TouchHudOptions {
  /** Layout pixels. */
  width?: number;
  height?: number;
  safeInsets?: SafeInsets;
  /** The left edge of a menu in the top right corner. The scoreboard stays clear of it. */
  practiceMenuLeft?: number;
  joystickMode?: JoystickMode;
  /** Whether the joystick's base follows a thumb that moves beyond the rim. */
  joystickFollow?: boolean;
  layoutProfile?: HudLayoutProfile;
  displayConfig?: Partial<HudDisplayConfig>;
  sceneCapabilities?: Partial<TouchHudCapabilities>;
  callbacks?: TouchHudCallbacks;
  /** The time in milliseconds, by a clock that is never set back while the HUD is shown. */
  now?: () => number;
}

/** Which parts of the HUD a scene uses. */
export interface TouchHudCapabilities {
  /** Shows only the joystick and the buttons for fighting. */
  combatControlsOnly: boolean;
  showMinimap: boolean;
  showShopButton: boolean;
  showLastHitTower: boolean;
  /** Some modes have no way back to the fountain. */
  showRecall: boolean;
  showVoice: boolean;
  showQuickChat: boolean;
  showPings: boolean;
  showScoreboard: boolean;
}

/** In practice there is nobody to communicate with. */
export function defaultCapabilities(isPractice: boolean): TouchHudCapabilities {
  return {
    combatControlsOnly: false,
    showMinimap: true,
    showShopButton: true,
    showLastHitTower: true,
    showRecall: true,
    showVoice: !isPractice,
    showQuickChat: !isPractice,
    showPings: true,
    showScoreboard: true,
  };
}

/** A copy of `base` with those changes that are defined and belong to one of its fields. */
export function withChanges<Fields extends object>(base: Fields, changes: Partial<Fields> = {}): Fields {
  const merged = { ...base };
  for (const key in base) merged[key] = changes[key] ?? base[key];
  return merged;
}
