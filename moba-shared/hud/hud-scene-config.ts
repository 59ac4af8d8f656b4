import { clampAimSensitivity, clampEdgeMargin, type HudDisplayConfig } from '#shared/hud/hud-display-config';
import {
  createHudLayoutProfile,
  type HudLayoutPreset,
  type HudLayoutProfile,
  isOnRightSide,
  mapHudWidgets,
} from '#shared/hud/hud-layout-profile';

export type HudSceneMode = 'battle' | 'training_dummy' | 'stage' | 'world';
/** A floating stick is placed where the thumb lands. */
export type JoystickMode = 'floating' | 'fixed';

/** Pixels that notches and round corners take from each side. */
export interface SafeInsets {
  top: number;
  right: number;
  bottom: number;
  left: number;
}

/** Which parts of the HUD a scene shows. */
export interface HudSceneCapabilities {
  mode: HudSceneMode;
  showMinimap: boolean;
  showLastHitTower: boolean;
  showWaves: boolean;
  showGuard: boolean;
  showQuest: boolean;
  showChannel: boolean;
  showInteract: boolean;
  showFlight: boolean;
  showVoice: boolean;
  showQuickChat: boolean;
  showPings: boolean;
  showScoreboard: boolean;
}

interface HostSupport {
  supportsVoice?: boolean;
  supportsQuickChat?: boolean;
}

type SceneDisplayConfig = Pick<
  HudDisplayConfig,
  | 'wheelEdgeMargin'
  | 'skillEdgeMargin'
  | 'aimSensitivity'
  | 'cameraFollowSkill'
  | 'showLastHitTowerButtons'
  | 'showAvatarLock'
>;

/** What a host knows of its screen, its scene and the player's wishes. */
export interface HudConfigInput extends HostSupport, Partial<SceneDisplayConfig> {
  width?: number;
  height?: number;
  safeInsets?: Partial<SafeInsets>;
  /** The menu that a mini-game host lays over the top right corner. */
  capsuleRect?: { left: number; bottom: number };
  sceneMode?: string;
  platform?: string;
  layoutProfile?: HudLayoutProfile;
  /** Counts only without a profile. */
  preset?: HudLayoutPreset;
  joystickMode?: JoystickMode;
  joystickFollow?: boolean;
  localSpells?: readonly [string, string];
}

export interface ResolvedHudConfig {
  /** The caller's to change. */
  layoutProfile: HudLayoutProfile;
  safeInsets: SafeInsets;
  /** How far to the right the top row may reach without running under the capsule. */
  topMenuClearanceLeft?: number;
  joystickMode: JoystickMode;
  joystickFollow: boolean;
  localSpells: readonly [string, string];
  displayConfig: SceneDisplayConfig;
  capabilities: HudSceneCapabilities;
}

export const DEFAULT_LOCAL_SPELLS: readonly [string, string] = ['s_ignite', 's_flash'];
/** The screen that the touch HUD is designed on. */
export const REFERENCE_SCREEN = { width: 844, height: 390 } as const;

const OTHER_SCENES: readonly HudSceneMode[] = ['training_dummy', 'stage', 'world'];
const EDGE_MARGIN_DP = 12;
const CAPSULE_GAP = 8;
const LEAST_TOP_ROW = 80;

/** An unknown scene counts as a battle in which nobody talks unless the host says so. */
export function resolveHudSceneCapabilities(
  sceneMode: string,
  options: HostSupport & { hasMinionsOrTowers?: boolean } = {},
): HudSceneCapabilities {
  const mode = OTHER_SCENES.find((known) => known === sceneMode) ?? 'battle';
  const isBattle = mode === 'battle';
  const isStage = mode === 'stage';
  const isWorld = mode === 'world';
  const hasCompany = isBattle || isWorld;
  return {
    mode,
    showMinimap: true,
    showLastHitTower: isBattle || (!isWorld && (options.hasMinionsOrTowers ?? false)),
    showWaves: isStage,
    showGuard: isStage,
    showQuest: isWorld,
    showChannel: isWorld,
    showInteract: isWorld,
    showFlight: isWorld,
    showVoice: hasCompany && (options.supportsVoice ?? sceneMode === 'battle'),
    showQuickChat: hasCompany && (options.supportsQuickChat ?? sceneMode === 'battle'),
    showPings: hasCompany,
    showScoreboard: isBattle,
  };
}

/** Everything that a touch HUD is built from. */
export function resolveHudConfig(input: HudConfigInput = {}): ResolvedHudConfig {
  const inset = (side: keyof SafeInsets) => Math.max(0, input.safeInsets?.[side] ?? 0);
  const canTalk = input.platform !== 'wechat_minigame';
  const config: ResolvedHudConfig = {
    layoutProfile: copyProfile(input.layoutProfile ?? createHudLayoutProfile('mobile', input.preset)),
    safeInsets: { top: inset('top'), right: inset('right'), bottom: inset('bottom'), left: inset('left') },
    joystickMode: input.joystickMode ?? 'floating',
    joystickFollow: input.joystickFollow ?? false,
    localSpells: input.localSpells ?? DEFAULT_LOCAL_SPELLS,
    displayConfig: {
      wheelEdgeMargin: clampEdgeMargin(input.wheelEdgeMargin ?? EDGE_MARGIN_DP),
      skillEdgeMargin: clampEdgeMargin(input.skillEdgeMargin ?? EDGE_MARGIN_DP),
      aimSensitivity: clampAimSensitivity(input.aimSensitivity ?? 5),
      cameraFollowSkill: input.cameraFollowSkill ?? true,
      showLastHitTowerButtons: input.showLastHitTowerButtons ?? true,
      showAvatarLock: input.showAvatarLock ?? true,
    },
    capabilities: resolveHudSceneCapabilities(input.sceneMode ?? 'battle', {
      supportsVoice: input.supportsVoice ?? canTalk,
      supportsQuickChat: input.supportsQuickChat ?? canTalk,
    }),
  };
  keepClearOfCapsule(config, input);
  return config;
}

function keepClearOfCapsule(config: ResolvedHudConfig, input: HudConfigInput): void {
  const { capsuleRect, width = REFERENCE_SCREEN.width, height = REFERENCE_SCREEN.height } = input;
  if (!capsuleRect || capsuleRect.left <= 0) return;
  const { left, right } = config.safeInsets;
  config.topMenuClearanceLeft = Math.max(
    left + LEAST_TOP_ROW,
    Math.min(capsuleRect.left, width - right) - CAPSULE_GAP,
  );
  const { minimap } = config.layoutProfile.widgets;
  if (!isOnRightSide(minimap)) return;
  const belowPct = ((capsuleRect.bottom + CAPSULE_GAP) * 100) / Math.max(1, height);
  minimap.yPct = Math.max(minimap.yPct, Math.round(belowPct * 10) / 10);
}

function copyProfile(profile: HudLayoutProfile): HudLayoutProfile {
  const copy = { ...profile, widgets: mapHudWidgets((id) => ({ ...profile.widgets[id] })) };
  if (profile.controls) {
    copy.controls = Object.fromEntries(
      Object.entries(profile.controls).map(([id, place]) => [id, { ...place }]),
    );
  }
  return copy;
}
