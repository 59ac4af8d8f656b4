import type { ScenePoint } from '#client/platform/scene-coordinates';

/** Position and direction of a camera, in scene metres. */
export interface CameraPose {
  camPos: ScenePoint;
  lookAt: ScenePoint;
  fovDeg: number;
  rollDeg?: number;
}

/**
 * The pose that a director wants for the free camera, and how it may move there. Positions are in map units.
 */
export interface DirectorPose {
  focusX: number;
  focusY: number;
  /** The focus moves with this velocity instead of lagging behind. */
  focusVelX?: number;
  focusVelY?: number;
  distanceM: number;
  pitchDeg: number;
  /** At 0 the camera looks toward +y. */
  yawRad: number;
  /** Spring rates for the focus, and for distance and angles. */
  smoothPosRate: number;
  smoothAngleRate: number;
  transitionHint: 'cut' | 'glide' | 'arc';
  cutTransitionId?: number;
  fovDeg?: number;
  focusHeightOffsetM?: number;
  rollDeg?: number;
  screenOffsetRightM?: number;
  steadicamFloatAmpM?: number;
  /** How much the camera rises during a long move, and how curved its path is. */
  craneLiftScale?: number;
  arcBendScale?: number;
  /** Speed limits, per second. */
  maxYawRateRad?: number;
  maxPitchRateDeg?: number;
  maxDistRateM?: number;
  /** Each id starts one shake. */
  broadcastShake?: { id: number; intensityM: number; durationSec: number };
}
