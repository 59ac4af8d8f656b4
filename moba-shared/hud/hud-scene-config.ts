import { clampAimSensitivity, clampEdgeMargin, type HudDisplayConfig } from '#shared/hud/hud-display-config';
import {
  createHudLayoutProfile,
  type HudLayoutPreset,
  type HudLayoutProfile,
  isOnRightSide,
  mapHudWidgets,
} from '#shared/hud/hud-layout-profile';

export type HudSceneMode = 'battle' | 'training_dummy' | 'stage' | 'world';
/** A floating joystick appears where the thumb touches the screen. */
export type JoystickMode = 'floating' | 'fixed';

/** Pixels to keep free on each side because of notches and round corners. */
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

/** The host's screen, scene and the player's settings. */
export interface HudConfigInput extends HostSupport, Partial<SceneDisplayConfig> {
  width?: number;
  height?: number;
  safeInsets?: Partial<SafeInsets>;
  /** The menu that a mini-game host displays in the top right corner. */
  capsuleRect?: { left: number; bottom: number };
  sceneMode?: string;
  platform?: string;
  layoutProfile?: HudLayoutProfile;
  /** Only used if there is no profile. */
  preset?: HudLayoutPreset;
  joystickMode?: JoystickMode;
  joystickFollow?: boolean;
  localSpells?: readonly [string, string];
}

export interface ResolvedHudConfig {
  /** May be modified by the caller. */
  layoutProfile: HudLayoutProfile;
  safeInsets: SafeInsets;
  /** Right limit of the top row, so that it does not overlap the mini-game host's menu. */
  topMenuClearanceLeft?: number;
  joystickMode: JoystickMode;
  joystickFollow: boolean;
  localSpells: readonly [string, string];
  displayConfig: SceneDisplayConfig;
  capabilities: HudSceneCapabilities;
}

export const DEFAULT_LOCAL_SPELLS: readonly [string, string] = ['s_ignite', 's_flash'];
/** The screen size for which the touch HUD is designed. */
export const REFERENCE_SCREEN = { width: 844, height: 390 } as const;

const OTHER_SCENES: readonly HudSceneMode[] = ['training_dummy', 'stage', 'world'];
const EDGE_MARGIN_DP = 12;
const CAPSULE_GAP = 8;
const LEAST_TOP_ROW = 80;

/** Unknown scenes are treated as a battle without chat, unless the host enables it. */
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

/** The complete configuration for building a touch HUD. */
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
