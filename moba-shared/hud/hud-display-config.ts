import { clamp } from '#core/kernel/geometry';

/** How the touch controls choose between several targets. */
export type TargetPriority = 'smart' | 'lowest_hp' | 'lowest_hp_pct' | 'nearest';

/** The player's settings for what the touch HUD shows and how it reacts. */
export interface HudDisplayConfig {
  showFps: boolean;
  showTargetInfo: boolean;
  /** Shows enemies as circles around the attack button; otherwise as portraits beside the minimap. */
  showAvatarLock: boolean;
  skillCdDecimal: boolean;
  showRecommendDesc: boolean;
  showSkillTags: boolean;
  /** Extra distance of the joystick and of the action pad from the screen's edge, in dp. */
  wheelEdgeMargin: number;
  skillEdgeMargin: number;
  showLastHitTowerButtons: boolean;
  targetPriority: TargetPriority;
  /** 1 to 10: higher values need shorter drags to reach a skill's full range. */
  aimSensitivity: number;
  cameraFollowSkill: boolean;
}

export const DEFAULT_HUD_DISPLAY_CONFIG: Readonly<HudDisplayConfig> = {
  showFps: true,
  showTargetInfo: true,
  showAvatarLock: true,
  skillCdDecimal: true,
  showRecommendDesc: true,
  showSkillTags: true,
  wheelEdgeMargin: 0,
  skillEdgeMargin: 0,
  showLastHitTowerButtons: true,
  targetPriority: 'smart',
  aimSensitivity: 5,
  cameraFollowSkill: true,
};

export function clampEdgeMargin(dp: number): number {
  return clamp(dp, 0, 40);
}

export function clampAimSensitivity(level: number): number {
  return clamp(level, 1, 10);
}
