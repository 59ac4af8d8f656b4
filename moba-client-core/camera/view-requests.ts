import type { BattleCamera } from '#client/camera/battle-camera';
import { placeCamera } from '#client/camera/camera-transform';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { clamp } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';

/** What players ask of the view by minimap, finger and aim. */

const MINIMAP_TAP_SEC = 3;
/** Skills that reach less far are aimed without looking ahead. */
const SHORTEST_AIM = 900;

export function jumpTo(view: BattleCamera, x: number, y: number): void {
  view.resetDirectorSpring();
  view.lockedFollowSettled = false;
  view.moveFocus(x, y);
  view.focusY = terrainElevationAtCore(view.focusCoreX, view.focusCoreY);
  view.hasInitialHeroSnap = true;
  view.stopMinimapPeek();
  if (view.isEffectivelyLocked()) {
    view.minimapPeekTimer = MINIMAP_TAP_SEC;
    view.minimapPeekCoreX = view.focusCoreX;
    view.minimapPeekCoreY = view.focusCoreY;
  } else if (view.mode === 'free') {
    view.followEntity(null);
  } else {
    view.stopMobilePan();
  }
  placeCamera(view);
}

/** A view that follows its hero only peeks; any other goes there. */
export function moveMinimapPeek(view: BattleCamera, x: number, y: number): void {
  view.minimapPeekCoreX = view.clampFocusCoord(x);
  view.minimapPeekCoreY = view.clampFocusCoord(y);
  if (view.isEffectivelyLocked()) return;
  if (view.mode === 'free') view.followEntity(null);
  view.moveFocus(x, y);
  placeCamera(view);
}

/** `right` and `up` are the finger's way on the screen in map units. */
export function panWithFinger(view: BattleCamera, right: number, up: number): void {
  const cos = Math.cos(view.yawRad);
  const sin = Math.sin(view.yawRad);
  const x = right * cos - up * sin;
  const y = right * sin + up * cos;
  if (!view.isEffectivelyLocked()) {
    view.stopMinimapPeek();
    view.stopMobilePan();
    view.lockedFollowSettled = false;
    view.moveFocus(view.focusCoreX + x, view.focusCoreY + y);
    placeCamera(view);
    return;
  }
  view.mobilePanActive = true;
  const offset = view.mobilePanOffset;
  offset.x += x;
  offset.y += y;
  const excess = Math.max(1, Math.hypot(offset.x, offset.y) / view.mobilePanMaxRadiusCore);
  offset.x /= excess;
  offset.y /= excess;
}

export function lookAheadOfAim(
  view: BattleCamera,
  direction: Vec2,
  rangeCore: number,
  strength: number,
): void {
  const isAiming = strength > 0 && rangeCore >= SHORTEST_AIM;
  const reach = isAiming ? Math.min(0.4 * rangeCore, 650) * clamp(strength, 0, 1) : 0;
  const length = Math.hypot(direction.x, direction.y) || 1;
  view.aimOffsetTarget.x = (direction.x / length) * reach;
  view.aimOffsetTarget.y = (direction.y / length) * reach;
  if (isAiming) view.stopMinimapPeek();
}

/** Farther out for far-reaching skills and for narrow screens. */
export function openScope(view: BattleCamera, rangeCore: number): void {
  const { aspect } = view.camera;
  const wideness = Number.isFinite(aspect) && aspect > 0.5 ? aspect : 16 / 9;
  const narrowScreen = Math.max(1, 1.48 / wideness) * (view.mode === 'mobile' ? 1.05 : 1);
  view.skillZoomTargetDistM = clamp(clamp(rangeCore / 100, 12, 36) * 2.92 * narrowScreen, 46, 82);
  view.skillZoomTargetPitchDeg = 65;
  view.stopMinimapPeek();
  view.lockedFollowSettled = false;
}
