import type { WorldOrbitCamera } from '#adventure/world-scene/orbit-camera';
import type { QualityName } from '#client/render/quality-presets';
import { CanvasTouchHud } from '#client/touch-hud/draw/canvas-touch-hud';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import type { TouchHudCallbacks } from '#client/touch-hud/touch-hud-callbacks';
import type { TouchHudCapabilities } from '#client/touch-hud/touch-hud-options';
import { isMobileDevice } from '#client/viewport/device-kind';
import { readSafeAreaInsets } from '#client/viewport/safe-area';
import { isVirtualLandscapeActive } from '#client/viewport/virtual-landscape';
import { FIRST_ITEM_SLOT } from '#core/model/unit-command';
import type { ScenePoint } from '#core/sessions/arena-scene';
import type { HudLayoutProfile } from '#shared/hud/hud-layout-profile';
import { type HudSceneMode, type JoystickMode, resolveHudConfig } from '#shared/hud/hud-scene-config';
import { hasPicture } from '#ui/pictures/built-pictures';

/**
 * Adventures only use the joystick and combat buttons of the battle's touch HUD, because they have their own
 * map, shop and chat.
 */
const ADVENTURE_HUD_CAPABILITIES: TouchHudCapabilities = {
  combatControlsOnly: true,
  showMinimap: false,
  showShopButton: false,
  showLastHitTower: false,
  showRecall: false,
  showVoice: false,
  showQuickChat: false,
  showPings: false,
  showScoreboard: false,
};

const INVENTORY_SIZE = 6;
const SPELL_REACH_M = 4;
const LEAST_AIM_SHARE = 0.35;

/** The player's settings that also apply in adventures. */
export interface AdventureSettings {
  quality: string;
  fpsCap: number;
  screenShake: boolean;
  mobileJoystickMode: JoystickMode;
  mobileJoystickFollow: boolean;
  wheelEdgeMargin: number;
  skillEdgeMargin: number;
  aimSensitivity: number;
  cameraFollowSkill: boolean;
  skillCdDecimal: boolean;
  showSkillTags: boolean;
}

interface AdventureHudWishes {
  settings: AdventureSettings;
  layoutProfile: HudLayoutProfile;
  sceneMode: HudSceneMode;
  width: number;
  height: number;
}

export function createAdventureTouchHud(
  { settings, layoutProfile, sceneMode, width, height }: AdventureHudWishes,
  callbacks: TouchHudCallbacks,
): CanvasTouchHud {
  const config = resolveHudConfig({
    ...settings,
    joystickMode: settings.mobileJoystickMode,
    joystickFollow: settings.mobileJoystickFollow,
    layoutProfile,
    sceneMode,
    width,
    height,
    safeInsets: readSafeAreaInsets(),
    showLastHitTowerButtons: false,
    showAvatarLock: false,
  });
  const { skillCdDecimal, showSkillTags } = settings;
  return new CanvasTouchHud({
    ...config,
    displayConfig: { ...config.displayConfig, skillCdDecimal, showSkillTags },
    width,
    height,
    sceneCapabilities: ADVENTURE_HUD_CAPABILITIES,
    callbacks,
    hasPicture,
    now: () => performance.now(),
  });
}

/**
 * Must be called before drawing. The HUD is only informed about changes, because new spells change its
 * layout.
 */
export function syncTouchHudSpells(hud: TouchHud, spells: readonly string[]): void {
  if (spells.some((spell, index) => spell && spell !== hud.localSpells[index])) hud.setLocalSpells(spells);
}

/** Converts cast slots from 6 to 11 to inventory slots. Smaller numbers already are inventory slots. */
export function touchItemSlotToInventory(slot: number): number | undefined {
  const index = slot >= FIRST_ITEM_SLOT ? slot - FIRST_ITEM_SLOT : slot;
  return index >= 0 && index < INVENTORY_SIZE ? index : undefined;
}

/** The place that a thumb aims at. A full drag has the strength 1; without a range, that of spells counts. */
export function aimByThumb(
  orbit: WorldOrbitCamera,
  { player, rangeM = SPELL_REACH_M }: { player: ScenePoint; rangeM?: number | undefined },
  { dx, dy, strength }: { dx: number; dy: number; strength: number },
): ScenePoint {
  const reach = rangeM * Math.max(LEAST_AIM_SHARE, strength);
  // In the directions of the touch HUD, y points up.
  const { x, z } = orbit.inputToWorldDir(dx, -dy);
  return { x: player.x + x * reach, z: player.z + z * reach };
}

/** Converts a pointer movement to the direction seen by the player, even if the app is rotated. */
export function pointerDragToOrbit(dx: number, dy: number): { dx: number; dy: number } {
  return isVirtualLandscapeActive() ? { dx: dy, dy: -dx } : { dx, dy };
}

/** The player's graphics quality, but no more than an adventure needs on this kind of device. */
export function adventureQuality(wish?: string): QualityName {
  if (wish === 'low' || wish === 'medium') return wish;
  return isMobileDevice() ? 'medium' : 'high';
}

/**
 * The position of the buttons for additional actions: a column between the attack button and the screen's edge. If
 * the player has moved the attack button there, the column is on its other side.
 */
export function actionColumnOf({ layout, width: screenWidth, height: screenHeight, safeInsets }: TouchHud) {
  const [width, height, gap] = [56, 40, 6];
  const { x, dirSign } = layout.actionPadAnchor;
  const fromEdge = gap + width / 2;
  const atEdge = dirSign < 0 ? screenWidth - safeInsets.right - fromEdge : safeInsets.left + fromEdge;
  const attackRadius = layout.circles.find(({ kind }) => kind === 'attack')?.visualR ?? 0;
  const isTaken = Math.abs(x - atEdge) < attackRadius;
  return {
    left: (isTaken ? x + dirSign * (attackRadius + fromEdge) : atEdge) - width / 2,
    top: screenHeight - safeInsets.bottom - gap - height,
    width,
    height,
    step: height + gap,
  };
}
