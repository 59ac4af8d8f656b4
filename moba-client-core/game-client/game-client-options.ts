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
  /** Pixels; the canvas's own size when absent. */
  width?: number;
  height?: number;
  canvas3d?: HTMLCanvasElement;
  /** For health bars and floating text. */
  canvasOverlay?: HTMLCanvasElement;
  /** For the touch controls; they share the overlay's without it. */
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
  /** For diagnostics: called whenever the start has passed a milestone. */
  onBootTimeline?: (timeline: Readonly<BootTimeline>) => void;
  /** A frame has thrown, and no further one will run. */
  onFrameError?: (error: unknown) => void;
  /** Where the player's hero begins; what the hero is made for, when absent. */
  localLane?: SeatRole | null;
  openingLaneGuideDurationSec?: number;
  openingMeteorIntroEnabled?: boolean;
  localHeroSkinId?: string;
  /** The items that the player means to buy for a hero, in place of the hero's usual build. */
  chosenBuildOf?: (heroId: string) => readonly string[] | undefined;
  localMinionSkinId?: string;
  cameraHeight?: CameraHeight;
  safeInsets?: SafeInsets;
  mobileLayoutProfile?: HudLayoutProfile;
  mobileHudConfig?: Partial<HudDisplayConfig>;
  /** The left edge of the training menu, which the touch HUD keeps clear of. */
  practiceMenuLeft?: number;
  /** Which icons and portraits the build has; the touch HUD asks for no others. */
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

/** Crowded battles are drawn one step plainer, and touch screens never at the highest quality. */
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

/** Seconds between two HUD snapshots, from the wish of the view's owner. */
export function hudIntervalFor(modeId: string, wantedHz?: number): number {
  const hz =
    modeId === CROWDED_MODE ? Math.min(HUD_HZ.crowded, wantedHz ?? Infinity) : (wantedHz ?? HUD_HZ.usual);
  return 1 / Math.min(HUD_HZ.most, Math.max(HUD_HZ.least, hz));
}

/** The same once the control scheme is chosen. */
export function hudIntervalOfCamera(mode: CameraMode, modeId: string): number {
  if (mode === 'mobile') return 1 / HUD_HZ.mobile;
  if (mode === 'free') return 1 / HUD_HZ.free;
  return hudIntervalFor(modeId);
}
