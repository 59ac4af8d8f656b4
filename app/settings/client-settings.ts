import type { CameraHeight } from '#client/camera/camera-presets';
import type { TurretRangeMode } from '#client/game-client/game-client';
import type { QualityName } from '#client/render/quality-presets';
import type { TargetPriority } from '#shared/hud/hud-display-config';

/** How the player wants battles to look, sound and be played. */
export interface ClientSettings {
  /** "auto" asks the device. */
  controlMode: 'auto' | ControlMode;
  quality: QualityName;
  /** Frames per second; 0 for none. */
  fpsCap: number;
  castModes: Record<CastModeKey, CastMode>;
  audio: AudioSettings;

  edgePanEnabled: boolean;
  cameraHeight: CameraHeight;
  cameraSensitivity: number;
  /** A player of the red team looks from the other side. */
  flipRedSide: boolean;
  screenShake: boolean;
  cameraLocked: boolean;

  damageNumbers: 'always' | 'mine' | 'off';
  hpBarMode: 'segmented' | 'plain';
  colorblind: boolean;
  turretRangeDisplay: TurretRangeMode;
  showNetInfo: boolean;
  showKda: boolean;
  minimapSize: 'small' | 'medium' | 'large';
  inMatchTextChat: boolean;

  leftClickMove: boolean;
  attackMoveOnCursor: boolean;
  shiftRightClickAttackMove: boolean;
  targetChampionsOnlyToggle: boolean;
  showAttackRangeOnA: boolean;

  mobileJoystickMode: 'fixed' | 'floating';
  mobileJoystickFollow: boolean;
  mobileVibration: boolean;
  /** Distances of the joystick and of the skill buttons from the screen's edges. */
  wheelEdgeMargin: number;
  skillEdgeMargin: number;
  showAvatarLock: boolean;
  skillCdDecimal: boolean;
  showRecommendDesc: boolean;
  showSkillTags: boolean;
  lastHitTowerButtons: boolean;
  targetPriority: TargetPriority;
  aimSensitivity: number;
  cameraFollowSkill: boolean;

  /** Each migration runs once on a device. */
  mobilePerfMigratedV1?: boolean;
  mobileJoystickMigratedV1?: boolean;
}

export type ControlMode = 'pc' | 'mobile';
export type CastMode = 'normal' | 'quick' | 'quickIndicator';
export type CastModeKey = (typeof CAST_MODE_KEYS)[number];

/** Volumes run from 0 to 100. */
export interface AudioSettings {
  master: number;
  bgm: number;
  /** Without it a battle's music is as loud as the lobby's. */
  battleBgm?: number;
  sfx: number;
  voice: number;
  announcer: number;
  ui: number;
  ambient: number;
  ping: number;
  voiceLang: 'zh-CN' | 'en-US';
}

/** By cast slot. */
export const CAST_MODE_KEYS = [
  'q',
  'w',
  'e',
  'r',
  'd',
  'f',
  'item1',
  'item2',
  'item3',
  'item5',
  'item6',
  'item7',
  'trinket',
] as const;

export const DEFAULT_CLIENT_SETTINGS: ClientSettings = {
  controlMode: 'auto',
  quality: 'high',
  fpsCap: 60,
  castModes: Object.fromEntries(CAST_MODE_KEYS.map((key) => [key, 'quick'])) as ClientSettings['castModes'],
  audio: {
    master: 80,
    bgm: 60,
    sfx: 80,
    voice: 80,
    announcer: 80,
    ui: 70,
    ambient: 50,
    ping: 70,
    voiceLang: 'zh-CN',
  },
  edgePanEnabled: true,
  cameraHeight: 'standard',
  cameraSensitivity: 5,
  flipRedSide: false,
  screenShake: true,
  cameraLocked: true,
  damageNumbers: 'mine',
  hpBarMode: 'segmented',
  colorblind: false,
  turretRangeDisplay: 'near',
  showNetInfo: true,
  showKda: true,
  minimapSize: 'medium',
  inMatchTextChat: true,
  leftClickMove: false,
  attackMoveOnCursor: true,
  shiftRightClickAttackMove: false,
  targetChampionsOnlyToggle: false,
  showAttackRangeOnA: true,
  mobileJoystickMode: 'floating',
  mobileJoystickFollow: true,
  mobileVibration: true,
  wheelEdgeMargin: 12,
  skillEdgeMargin: 12,
  showAvatarLock: true,
  skillCdDecimal: true,
  showRecommendDesc: true,
  showSkillTags: true,
  lastHitTowerButtons: true,
  targetPriority: 'smart',
  aimSensitivity: 5,
  cameraFollowSkill: true,
};
