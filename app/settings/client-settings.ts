import { readStored } from '#app/settings/stored-record';
import type { CameraHeight } from '#client/camera/camera-presets';
import type { QualityName } from '#client/render/quality-presets';

export type CastMode = 'normal' | 'quick' | 'quickIndicator';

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

/** How the player wants battles to look, sound and be played. */
export interface ClientSettings {
  quality: QualityName;
  /** Frames per second; 0 for none. */
  fpsCap: number;
  /** By cast slot, in the order of `CAST_MODE_KEYS`. */
  castModes: Record<(typeof CAST_MODE_KEYS)[number], CastMode>;
  edgePanEnabled: boolean;
  cameraHeight: CameraHeight;
  cameraSensitivity: number;
  flipRedSide: boolean;
  screenShake: boolean;
  cameraLocked: boolean;
  damageNumbers: 'always' | 'mine' | 'off';
  leftClickMove: boolean;
  attackMoveOnCursor: boolean;
  shiftRightClickAttackMove: boolean;
  targetChampionsOnlyToggle: boolean;
  showAttackRangeOnA: boolean;
}

const STORAGE_KEY = 'vantor_rift_settings_v1';

export const DEFAULT_CLIENT_SETTINGS: ClientSettings = {
  quality: 'high',
  fpsCap: 0,
  castModes: Object.fromEntries(CAST_MODE_KEYS.map((key) => [key, 'quick'])) as ClientSettings['castModes'],
  edgePanEnabled: true,
  cameraHeight: 'standard',
  cameraSensitivity: 5,
  flipRedSide: false,
  screenShake: true,
  cameraLocked: true,
  damageNumbers: 'mine',
  leftClickMove: false,
  attackMoveOnCursor: true,
  shiftRightClickAttackMove: false,
  targetChampionsOnlyToggle: false,
  showAttackRangeOnA: true,
};

export function loadClientSettings(): ClientSettings {
  const stored = readStored(STORAGE_KEY) as Partial<ClientSettings> | null | undefined;
  return {
    ...DEFAULT_CLIENT_SETTINGS,
    ...stored,
    castModes: { ...DEFAULT_CLIENT_SETTINGS.castModes, ...stored?.castModes },
  };
}
