import type { BattleCamera } from '#client/camera/battle-camera';
import { SCOPE } from '#client/camera/camera-presets';
import { placeCamera } from '#client/camera/camera-transform';
import { clamp } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';

/** Changes of the view that players request through the minimap, a finger or by aiming. */

const MINIMAP_TAP_SEC = 3;
/** The furthest distance in map units by which a finger can move the view away from the hero. */
const FARTHEST_PAN = 4200;
/** While a long-range skill is aimed, the view shifts forward by a share of its range. */
const LOOK_AHEAD = { shortestRange: 900, share: 0.4, farthest: 650 };

export function jumpTo(view: BattleCamera, x: number, y: number): void {
  view.resetDirectorSpring();
  view.lockedFollowSettled = false;
  view.snapFocus(x, y);
  view.stopMinimapPeek();
  if (view.isEffectivelyLocked()) {
    view.minimapPeekTimer = MINIMAP_TAP_SEC;
    view.minimapPeek.x = view.focusCoreX;
    view.minimapPeek.y = view.focusCoreY;
  } else if (view.mode === 'free') {
    view.followEntity(null);
  } else {
    view.stopMobilePan();
  }
  placeCamera(view);
}

/** A camera that follows the hero only looks there for a while; any other moves there. */
export function moveMinimapPeek(view: BattleCamera, x: number, y: number): void {
  view.minimapPeek.x = view.clampFocusCoord(x);
  view.minimapPeek.y = view.clampFocusCoord(y);
  if (view.isEffectivelyLocked()) return;
  if (view.mode === 'free') view.followEntity(null);
  view.moveFocus(x, y);
  placeCamera(view);
}

/** `right` and `up` are the finger's movement on the screen, in map units. */
export function panWithFinger(view: BattleCamera, right: number, up: number): void {
  if (!view.isEffectivelyLocked()) {
    view.stopMinimapPeek();
    view.stopMobilePan();
    view.lockedFollowSettled = false;
    view.panFocus(right, up);
    placeCamera(view);
    return;
  }
  view.mobilePanActive = true;
  const offset = view.mobilePanOffset;
  const cos = Math.cos(view.yawRad);
  const sin = Math.sin(view.yawRad);
  offset.x += right * cos - up * sin;
  offset.y += right * sin + up * cos;
  const excess = Math.max(1, Math.hypot(offset.x, offset.y) / FARTHEST_PAN);
  offset.x /= excess;
  offset.y /= excess;
}

export function lookAheadOfAim(
  view: BattleCamera,
  direction: Vec2,
  rangeCore: number,
  strength: number,
): void {
  const isAiming = strength > 0 && rangeCore >= LOOK_AHEAD.shortestRange;
  const reach = isAiming
    ? Math.min(LOOK_AHEAD.share * rangeCore, LOOK_AHEAD.farthest) * clamp(strength, 0, 1)
    : 0;
  const length = Math.hypot(direction.x, direction.y) || 1;
  view.aimOffsetTarget.x = (direction.x / length) * reach;
  view.aimOffsetTarget.y = (direction.y / length) * reach;
  if (isAiming) view.stopMinimapPeek();
  else view.endGlance();
}

/** The camera is further away for long-range skills and on narrow screens. */
export function openScope(view: BattleCamera, rangeCore: number): void {
  const { aspect } = view.camera;
  const wideness = Number.isFinite(aspect) && aspect > 0.5 ? aspect : 16 / 9;
  const narrowScreen = Math.max(1, SCOPE.aspect / wideness) * (view.mode === 'mobile' ? SCOPE.onPhone : 1);
  const rangeM = clamp(rangeCore / 100, SCOPE.rangeM.least, SCOPE.rangeM.most);
  const distanceM = rangeM * SCOPE.distancePerRange * narrowScreen;
  view.skillZoomTargetDistM = clamp(distanceM, SCOPE.distanceM.least, SCOPE.distanceM.most);
  view.stopMinimapPeek();
  view.lockedFollowSettled = false;
}
