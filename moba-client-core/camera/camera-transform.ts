/*
 * Turns the focus, angles and distance of a view into the renderer's camera, with the shake and
 * director offsets added on top. The camera stands behind and above the focus and looks at it.
 * Apart from the terrain lift, which carries over from call to call, nothing in the view is
 * changed.
 */
import { MathUtils } from 'three';
import type { BattleCamera } from '#client/camera/battle-camera';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { clamp } from '#core/kernel/geometry';

/** Computes the position and direction of the renderer's camera from focus, angles and distance. */
export function placeCamera(view: BattleCamera): void {
  const { camera, distanceM: distance } = view;
  const isFree = view.mode === 'free';
  const pitch = MathUtils.degToRad(view.pitchDeg);
  const yawSin = Math.sin(view.yawRad);
  const yawCos = Math.cos(view.yawRad);
  const back = Math.cos(pitch) * distance;
  // Even at a flat pitch the camera keeps some height: 2 m for players, and in free mode 0.8 to 2
  // m depending on distance.
  const lowest = isFree ? clamp(distance * 0.3, 0.8, 2) : 2;
  const above = Math.max(lowest, Math.sin(pitch) * distance);
  const base = view.focusY + (isFree ? view.focusHeightOffsetM : 0);

  // A director can shift the picture and add small movements like those of a handheld camera.
  let right = 0;
  let float = 0;
  if (isFree) {
    right = view.screenOffsetRightM;
    if (view.steadicamAmpM > 0.001) {
      right += Math.sin(1.13 * view.steadicamPhase) * view.steadicamAmpM * 0.65;
      float = Math.sin(1.83 * view.steadicamPhase + 0.7) * view.steadicamAmpM;
    }
  }
  const shake = isFree && !view.freeShakeAllowed ? 0 : view.shake.amplitudeM;
  const shakeX = Math.sin(view.shake.phase) * shake;
  const shakeZ = Math.cos(1.37 * view.shake.phase) * shake;

  const lookX = view.focusCoreX / 100 + right * yawCos;
  const lookZ = -view.focusCoreY / 100 - right * yawSin + view.loweringM(distance);
  const x = lookX + yawSin * back + shakeX;
  const z = lookZ + yawCos * back + shakeZ;
  let y = base + above + float;
  if (isFree) {
    // When the camera flies low, it rises smoothly over obstacles.
    const clearance = terrainElevationAtCore(x * 100, -z * 100) + clamp(distance * 0.42, 0.9, 3.2);
    // The gap is measured before the old lift is added, so the lift does not cancel itself. For a
    // steady gap of 1 m it becomes 0.22, then about 0.39.
    view.terrainLiftOffsetM += (Math.max(0, clearance - y) - view.terrainLiftOffsetM) * 0.22;
    y += view.terrainLiftOffsetM;
  } else {
    view.terrainLiftOffsetM = 0;
  }
  camera.position.set(x, y, z);
  camera.lookAt(lookX + 0.45 * shakeX, base + 0.5 * float, lookZ + 0.45 * shakeZ);
  // Roll has to follow `lookAt`, which sets the whole rotation anew.
  if (isFree && Math.abs(view.rollDeg) > 0.01) camera.rotateZ(MathUtils.degToRad(view.rollDeg));
  camera.updateMatrixWorld();
}
