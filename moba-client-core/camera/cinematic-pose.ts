/*
 * Places the camera for scripted shots and hands it back to normal play afterwards. A shot can ask
 * for the standard pose at a point, so that its path ends there, then set its own pose frame by
 * frame, and finally restore the view. While it runs, focus and distance of the view are
 * overwritten from the shot, which is why the ending has to set them again.
 */
import { MathUtils } from 'three';
import type { BattleCamera } from '#client/camera/battle-camera';
import type { CameraPose } from '#client/camera/camera-poses';
import { FREE_PRESET } from '#client/camera/camera-presets';
import { placeCamera } from '#client/camera/camera-transform';
import { coreToScene, sceneToCore } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { clamp } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';

/* Scripted camera movements. They control the camera completely and end at the player's normal position. */

const SHAKE_RAD_PER_SEC = 44;

/**
 * Only calculates and leaves the view as it is. The point is first clamped to the allowed focus
 * area, and its ground height goes from metres to map units, 100 to the metre, for `coreToScene`.
 */
export function standardGameplayPose(view: BattleCamera, point: Vec2): CameraPose {
  const x = view.clampFocusCoord(point.x);
  const y = view.clampFocusCoord(point.y);
  const lookAt = coreToScene(x, y, terrainElevationAtCore(x, y) * 100);
  const isFree = view.mode === 'free';
  const distance = isFree ? view.targetDistanceM : playerDistance(view);
  lookAt.z += view.loweringM(distance);
  const pitch = MathUtils.degToRad(isFree ? view.pitchDeg : view.preset().pitchDeg);
  const yaw = isFree ? view.yawRad : view.playerYaw();
  const back = Math.cos(pitch) * distance;
  const camPos = {
    x: lookAt.x + Math.sin(yaw) * back,
    y: lookAt.y + Math.max(2, Math.sin(pitch) * distance),
    z: lookAt.z + Math.cos(yaw) * back,
  };
  return { camPos, lookAt, fovDeg: (isFree ? FREE_PRESET : view.preset()).fovDeg };
}

export function placeCinematicCamera(view: BattleCamera, pose: Required<CameraPose>, dtSec: number): void {
  const { camera, shake } = view;
  const { camPos, lookAt, rollDeg } = pose;
  // The shake advances here, before its phase and amplitude are read, and a long frame counts as
  // 0.1 s at most.
  shake.step(clamp(dtSec, 0.0001, 0.1), SHAKE_RAD_PER_SEC);
  const { phase, amplitudeM } = shake;
  const x = Math.sin(phase) * amplitudeM;
  const y = Math.sin(1.19 * phase + 0.6) * amplitudeM * 0.45;
  const z = Math.cos(1.37 * phase) * amplitudeM;

  // Selecting units, shadows and the HUD must match the scripted shot.
  const focus = sceneToCore(lookAt.x, lookAt.y, lookAt.z);
  view.focusCoreX = focus.x;
  view.focusCoreY = focus.y;
  view.focusY = lookAt.y;
  view.distanceM = Math.max(4, Math.hypot(camPos.x - lookAt.x, camPos.y - lookAt.y, camPos.z - lookAt.z));
  // A shot asking for 90 degrees gets 68.
  const fovDeg = clamp(pose.fovDeg, 26, 68);
  if (Math.abs(fovDeg - camera.fov) > 0.02) view.setFov(fovDeg);

  camera.position.set(camPos.x + x, camPos.y + y, camPos.z + z);
  camera.lookAt(lookAt.x + 0.4 * x, lookAt.y + 0.3 * y, lookAt.z + 0.4 * z);
  if (Math.abs(rollDeg) > 0.01) camera.rotateZ(MathUtils.degToRad(rollDeg));
  camera.updateMatrixWorld();
}

/**
 * Without a point, the focus stays where the last frame of the shot left it. `placeCamera` comes
 * last because it reads the values restored before it.
 */
export function endCinematicShot(view: BattleCamera, point: Vec2 | undefined): void {
  if (view.mode === 'free') view.setFov(FREE_PRESET.fovDeg);
  else {
    view.applyPreset();
    view.yawRad = view.playerYaw();
    view.distanceM = playerDistance(view);
  }
  if (point) {
    view.snapFocus(point.x, point.y);
    view.lockedFollowSettled = view.isEffectivelyLocked();
  }
  placeCamera(view);
}

/**
 * The player's zoom factor counts only on phones.
 */
function playerDistance(view: BattleCamera): number {
  return view.preset().distanceM * (view.mode === 'mobile' ? view.globalZoomMult : 1);
}
