import type { CameraHeight } from '#client/camera/camera-presets';
import type { TurretRangeMode } from '#client/game-client/game-client';
import type { QualityName } from '#client/render/quality-presets';
import type { TargetPriority } from '#shared/hud/hud-display-config';

/** The player's settings for the picture, the sound and the controls. */
export interface ClientSettings {
  /** "auto" chooses by the kind of device. */
  controlMode: 'auto' | ControlMode;
  quality: QualityName;
  /** Maximum frames per second; 0 for no limit. */
  fpsCap: number;
  castModes: Record<CastModeKey, CastMode>;
  audio: AudioSettings;

  edgePanEnabled: boolean;
  cameraHeight: CameraHeight;
  cameraSensitivity: number;
  /** Rotates the map for players of the red team. */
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
  /**
   * Distance of the joystick from the edges of the screen. `skillEdgeMargin` is the same for the skill
   * buttons.
   */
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

  /** Set when the player has chosen the language of the voices. Until then, they speak that of the screens. */
  voiceLangChosen?: boolean;
  /** Set when old settings have been converted, so that this happens only once on a device. */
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
  /** Volume of the music in battles. If absent, `bgm` is used. */
  battleBgm?: number;
  sfx: number;
  voice: number;
  announcer: number;
  ui: number;
  ambient: number;
  ping: number;
  voiceLang: 'zh-CN' | 'en-US';
}

/** Converts the volumes to the scale of the sound engines, from 0 to 1. */
export function volumesOf({ voiceLang: _, ...volumes }: AudioSettings): Omit<AudioSettings, 'voiceLang'> {
  return Object.fromEntries(
    Object.entries(volumes).map(([channel, volume]) => [channel, volume / 100]),
  ) as Omit<AudioSettings, 'voiceLang'>;
}

/** In the order of the cast slots. */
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
