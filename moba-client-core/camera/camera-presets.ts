export type CameraMode = 'pc' | 'mobile' | 'free';
export type CameraHeight = 'near' | 'standard' | 'high';

export interface CameraPreset {
  /** Metres from the focus. */
  distanceM: number;
  /** Degrees above the ground. */
  pitchDeg: number;
  /** Vertical field of view in degrees. */
  fovDeg: number;
}

const PC_PRESETS: Readonly<Record<CameraHeight, CameraPreset>> = {
  near: { distanceM: 16.8, pitchDeg: 54, fovDeg: 40 },
  standard: { distanceM: 19, pitchDeg: 56, fovDeg: 40 },
  high: { distanceM: 21.8, pitchDeg: 58, fovDeg: 40 },
};

const MOBILE_PRESETS: Readonly<Record<CameraHeight, CameraPreset>> = {
  near: { distanceM: 14.6, pitchDeg: 48, fovDeg: 38 },
  standard: { distanceM: 16.4, pitchDeg: 50, fovDeg: 38 },
  high: { distanceM: 18.8, pitchDeg: 52, fovDeg: 38 },
};

/** The player's view; the free camera falls back to that of the desktop. */
export function cameraPreset(mode: CameraMode, height: CameraHeight): CameraPreset {
  return (mode === 'mobile' ? MOBILE_PRESETS : PC_PRESETS)[height];
}

export const FREE_FOV_DEG = 42;
export const LOWEST_PITCH_DEG = 15;
export const HIGHEST_PITCH_DEG = 85;

/** How near and how far each mode can zoom, in metres. */
export const ZOOM_RANGES: Readonly<Record<CameraMode, readonly [nearest: number, farthest: number]>> = {
  pc: [13, 26],
  mobile: [13, 24],
  free: [3, 340],
};
