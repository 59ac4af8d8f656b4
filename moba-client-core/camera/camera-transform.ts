import type { BattleCamera } from '#client/camera/battle-camera';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { clamp } from '#core/kernel/geometry';

/** Turns focus, angles and distance into the place and direction of the renderer's camera. */
export function placeCamera(view: BattleCamera): void {
  const { camera, distanceM: distance } = view;
  const isFree = view.mode === 'free';
  const pitch = (view.pitchDeg * Math.PI) / 180;
  const yawSin = Math.sin(view.yawRad);
  const yawCos = Math.cos(view.yawRad);
  const back = Math.cos(pitch) * distance;
  const lowest = isFree ? clamp(distance * 0.3, 0.8, 2) : 2;
  const above = Math.max(lowest, Math.sin(pitch) * distance);
  const base = view.focusY + (isFree ? view.focusHeightOffsetM : 0);

  let right = 0;
  let float = 0;
  if (isFree) {
    right = view.screenOffsetRightM;
    if (view.steadicamAmpM > 0.001) {
      right += Math.sin(1.13 * view.steadicamPhase) * view.steadicamAmpM * 0.65;
      float = Math.sin(1.83 * view.steadicamPhase + 0.7) * view.steadicamAmpM;
    }
  }
  const shake = shakeAmplitude(view);
  const shakeX = Math.sin(view.shakePhase) * shake;
  const shakeZ = Math.cos(1.37 * view.shakePhase) * shake;

  const lookX = view.focusCoreX / 100 + right * yawCos;
  const lookZ = -view.focusCoreY / 100 - right * yawSin;
  const x = lookX + yawSin * back + shakeX;
  const z = lookZ + yawCos * back + shakeZ;
  let y = base + above + float;
  if (isFree) {
    const clearance = terrainElevationAtCore(x * 100, -z * 100) + clamp(distance * 0.42, 0.9, 3.2);
    view.terrainLiftOffsetM += (Math.max(0, clearance - y) - view.terrainLiftOffsetM) * 0.22;
    y += view.terrainLiftOffsetM;
  } else {
    view.terrainLiftOffsetM = 0;
  }
  camera.position.set(x, y, z);
  camera.lookAt(lookX + 0.45 * shakeX, base + 0.5 * float, lookZ + 0.45 * shakeZ);
  if (isFree && Math.abs(view.rollDeg) > 0.01) camera.rotateZ((view.rollDeg * Math.PI) / 180);
  camera.updateMatrixWorld();
}

export function stepScreenShake(view: BattleCamera, dt: number): void {
  if (view.shakeTimeRem <= 0) return;
  view.shakeTimeRem = Math.max(0, view.shakeTimeRem - dt);
  view.shakePhase += 52 * dt;
  if (view.shakeTimeRem > 0) return;
  view.shakeIntensityM = 0;
  view.shakeDuration = 0;
  view.freeShakeAllowed = false;
}

function shakeAmplitude(view: BattleCamera): number {
  const isAllowed = view.screenShakeEnabled && (view.mode !== 'free' || view.freeShakeAllowed);
  if (!isAllowed || view.shakeTimeRem <= 0 || view.shakeDuration <= 0) return 0;
  const left = view.shakeTimeRem / view.shakeDuration;
  return view.shakeIntensityM * left * left;
}
