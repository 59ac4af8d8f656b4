import type { CameraMode } from '#shared/view/hud-snapshot';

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

/** The view of players. Free mode uses that of the desktop. */
export function cameraPreset(mode: CameraMode, height: CameraHeight): CameraPreset {
  return (mode === 'mobile' ? MOBILE_PRESETS : PC_PRESETS)[height];
}

/** Where the free camera returns to. */
export const FREE_PRESET: CameraPreset = { distanceM: 19, pitchDeg: 56, fovDeg: 42 };

export const PITCH_DEG = { lowest: 15, highest: 85 };

export interface CameraLimits {
  nearestM: number;
  farthestM: number;
  /** The factor by which one step of the mouse wheel changes the distance. */
  zoomStep: number;
  /** How far beyond the map the focus may go, in map units. */
  margin: number;
}

export const CAMERA_LIMITS: Readonly<Record<CameraMode, CameraLimits>> = {
  pc: { nearestM: 13, farthestM: 26, zoomStep: 1.12, margin: 2000 },
  mobile: { nearestM: 13, farthestM: 24, zoomStep: 1.12, margin: 2000 },
  free: { nearestM: 3, farthestM: 340, zoomStep: 1.22, margin: 5500 },
};

/**
 * The view for skills that reach beyond the screen. Its distance grows with the skill's range, within limits.
 */
export const SCOPE = {
  pitchDeg: 65,
  rangeM: { least: 12, most: 36 },
  distancePerRange: 2.92,
  distanceM: { least: 46, most: 82 },
  /** On narrower views and on phones, the camera is further away. */
  aspect: 1.48,
  onPhone: 1.05,
  /** Map units by which the focus lags behind the hero. */
  lead: { pc: 140, mobile: 120 },
};

/** How fast the view approaches its goals. */
export const EASE_RATE = {
  zoom: 11,
  scopeZoom: 9,
  scopeFocus: 11,
  pitch: 10,
  ground: 10,
  hero: 16,
  aim: 18,
  aimBack: 8,
  panBack: 10,
  draggedPeek: 16,
  tappedPeek: 14,
  followed: 12,
  lastSeen: 8,
};
