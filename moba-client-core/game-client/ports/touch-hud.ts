import { nothing } from '#client/game-client/ports/nothing';
import type { MapLayout } from '#core/model/map-layout';
import type { HudLayoutProfile } from '#shared/hud/hud-layout-profile';
import type { BattleHudToast, HudSnapshot } from '#shared/view/hud-snapshot';
import type { FogGrid } from '#shared/wire/fog-codec';

/** The controls of a touch screen, drawn over the battle. Whoever makes them turns their gestures into orders. */
export interface TouchHud {
  readonly layoutProfile?: HudLayoutProfile;
  readonly lockedTargetId: number | null;
  setMapGeometry(map: MapLayout): void;
  /** Null: the viewer sees everything. */
  setFogGrid(fog: FogGrid | null): void;
  setCameraYaw(degrees: number): void;
  showToast(message: string, tone: BattleHudToast['tone'], durationMs: number): void;
  /** No finger is down any more. */
  resetPointers(): void;
  resize(width: number, height: number, safeInsets?: SafeInsets): void;
  render(context: CanvasRenderingContext2D, snapshot: HudSnapshot): void;
}

/** Pixels that notches and round corners take from each side. */
export interface SafeInsets {
  top: number;
  right: number;
  bottom: number;
  left: number;
}

export const NO_TOUCH_HUD: TouchHud = {
  lockedTargetId: null,
  setMapGeometry: nothing,
  setFogGrid: nothing,
  setCameraYaw: nothing,
  showToast: nothing,
  resetPointers: nothing,
  resize: nothing,
  render: nothing,
};
