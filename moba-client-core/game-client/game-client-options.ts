import type { AssetProgress } from '#client/assets/asset-manager';
import type { CameraHeight } from '#client/camera/camera-presets';
import type { BootTimeline } from '#client/game-client/battle-loader';
import type { QualityName } from '#client/render/quality-presets';
import type { SeatRole } from '#core/model/systems';
import type { HudDisplayConfig } from '#shared/hud/hud-display-config';
import type { HudLayoutProfile } from '#shared/hud/hud-layout-profile';
import type { SafeInsets } from '#shared/hud/hud-scene-config';
import type { PlatformAdapter } from '#shared/platform/platform-adapter';
import type { BattleTransport } from '#shared/transport/battle-transport';
import type { CameraMode } from '#shared/view/hud-snapshot';

export interface GameClientOptions {
  /** A local host, the game server's socket or a replay. */
  transport: BattleTransport;
  platform?: PlatformAdapter;
  /** In pixels. Defaults to the size of the canvas. */
  width?: number;
  height?: number;
  canvas3d?: HTMLCanvasElement;
  /** The canvas for health bars and floating texts. */
  canvasOverlay?: HTMLCanvasElement;
  /** The canvas for the touch controls. By default they share the overlay's. */
  canvasMobileHud?: HTMLCanvasElement;
  cameraMode?: CameraMode;
  quality?: QualityName;
  modeId?: string;
  mapVariant?: string;
  /** HUD snapshots per second. */
  hudPublishHz?: number;
  enableDebugPerf?: boolean;
  maxPixelRatioOverride?: number;
  onAssetProgress?: AssetProgress;
  /** For diagnostics: called after each step of loading. */
  onBootTimeline?: (timeline: Readonly<BootTimeline>) => void;
  /** Called when a frame has thrown an error. No further frame will run. */
  onFrameError?: (error: unknown) => void;
  /** The lane where the player's hero starts. Defaults to the hero's usual one. */
  localLane?: SeatRole | null;
  openingLaneGuideDurationSec?: number;
  openingMeteorIntroEnabled?: boolean;
  localHeroSkinId?: string;
  /** The items that the player has chosen for a hero, which replace the hero's usual build. */
  chosenBuildOf?: (heroId: string) => readonly string[] | undefined;
  localMinionSkinId?: string;
  cameraHeight?: CameraHeight;
  safeInsets?: SafeInsets;
  mobileLayoutProfile?: HudLayoutProfile;
  mobileHudConfig?: Partial<HudDisplayConfig>;
  /** The left edge of the training menu. The touch HUD stays clear of it. */
  practiceMenuLeft?: number;
  /** Tells which icons and portraits the build contains. The touch HUD requests no others. */
  hasPicture?: (url: string) => boolean;
}

const MIN_WIDTH = 320;
const MIN_HEIGHT = 200;

interface ViewSize {
  width: number;
  height: number;
}

export function viewSizeOf({ width, height, canvas3d }: GameClientOptions): ViewSize {
  return atLeastUsable({
    width: width ?? (canvas3d?.clientWidth || canvas3d?.width || 1280),
    height: height ?? (canvas3d?.clientHeight || canvas3d?.height || 720),
  });
}

export function atLeastUsable({ width, height }: ViewSize): ViewSize {
  return { width: Math.max(MIN_WIDTH, width), height: Math.max(MIN_HEIGHT, height) };
}

const CROWDED_MODE = 'classic_10v10';
const QUALITIES: readonly QualityName[] = ['low', 'medium', 'high', 'ultra'];

/** Modes with many heroes use the next lower quality, and touch screens never the highest one. */
export function resolveModeQuality(
  requested: QualityName,
  modeId: string,
  cameraMode: CameraMode,
): QualityName {
  let level = QUALITIES.indexOf(requested);
  if (cameraMode === 'mobile') level = Math.min(level, QUALITIES.indexOf('high'));
  if (modeId === CROWDED_MODE) level--;
  return QUALITIES[Math.max(0, level)]!;
}

const HUD_HZ = { usual: 18, crowded: 12, mobile: 4, free: 5, least: 5, most: 30 };

/** Seconds between two HUD snapshots, depending on what the owner of the view has requested. */
export function hudIntervalFor(modeId: string, wantedHz?: number): number {
  const hz =
    modeId === CROWDED_MODE ? Math.min(HUD_HZ.crowded, wantedHz ?? Infinity) : (wantedHz ?? HUD_HZ.usual);
  return 1 / Math.min(HUD_HZ.most, Math.max(HUD_HZ.least, hz));
}

/** The same, by the camera mode that goes with the control scheme. */
export function hudIntervalOfCamera(mode: CameraMode, modeId: string): number {
  if (mode === 'mobile') return 1 / HUD_HZ.mobile;
  if (mode === 'free') return 1 / HUD_HZ.free;
  return hudIntervalFor(modeId);
}
