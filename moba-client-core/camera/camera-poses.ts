import type { ScenePoint } from '#client/platform/scene-coordinates';

/** A placed camera, in scene metres. */
export interface CameraPose {
  camPos: ScenePoint;
  lookAt: ScenePoint;
  fovDeg: number;
  rollDeg?: number;
}

/** Where a director wants the free camera, and how it may get there. Places are map units. */
export interface DirectorPose {
  focusX: number;
  focusY: number;
  /** The focus keeps pace with this velocity instead of trailing behind. */
  focusVelX?: number;
  focusVelY?: number;
  distanceM: number;
  pitchDeg: number;
  /** 0 looks toward +y. */
  yawRad: number;
  /** Spring rates: of the focus, and of distance and angles. */
  smoothPosRate: number;
  smoothAngleRate: number;
  transitionHint: 'cut' | 'glide' | 'arc';
  cutTransitionId?: number;
  fovDeg?: number;
  focusHeightOffsetM?: number;
  rollDeg?: number;
  screenOffsetRightM?: number;
  steadicamFloatAmpM?: number;
  /** How much a long move rises, and how much it curves. */
  craneLiftScale?: number;
  arcBendScale?: number;
  /** Speed limits, per second. */
  maxYawRateRad?: number;
  maxPitchRateDeg?: number;
  maxDistRateM?: number;
  /** Starts once for each id. */
  broadcastShake?: { id: number; intensityM: number; durationSec: number };
}
