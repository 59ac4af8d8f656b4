import type { BattleCamera } from '#client/camera/battle-camera';
import { EASE_RATE } from '#client/camera/camera-presets';
import { wrapAngle } from '#client/platform/scene-coordinates';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

export type FreeKeys = Record<'w' | 'a' | 's' | 'd' | 'q' | 'e' | 'shift' | 'ctrl', boolean>;

const TURN_RAD_PER_SEC = Math.PI / 3;
/** Keys and drags move the view faster from further away. Their speeds are defined for this distance. */
const PLAIN_DISTANCE_M = 20;
const FLIGHT = { corePerSec: 1500, withShift: 2.5, withCtrl: 0.4 };
const SLOWEST_DRAG = 0.4;

export function createFreeKeys(): FreeKeys {
  return { w: false, a: false, s: false, d: false, q: false, e: false, shift: false, ctrl: false };
}

/** One frame of the free camera. The minimap takes precedence over keys, and keys over a followed unit. */
export function stepFreeMode(view: BattleCamera, dt: number, units: readonly InterpolatedUnit[]): void {
  const keys = view.freeKeys;
  const turn = Number(keys.q) - Number(keys.e);
  const forward = Number(keys.w) - Number(keys.s);
  const right = Number(keys.d) - Number(keys.a);
  if (turn !== 0) view.yawRad = wrapAngle(view.yawRad + turn * TURN_RAD_PER_SEC * dt);
  if (view.minimapPeekActive) {
    view.followEntity(null);
    view.moveFocus(view.minimapPeek.x, view.minimapPeek.y);
  } else if (forward !== 0 || right !== 0) {
    view.followEntity(null);
    const pace = (keys.shift ? FLIGHT.withShift : 1) * (keys.ctrl ? FLIGHT.withCtrl : 1);
    const speed = (FLIGHT.corePerSec * pace * view.distanceM) / PLAIN_DISTANCE_M;
    const step = (speed * dt) / Math.hypot(forward, right);
    view.panFocus(right * step, forward * step);
  } else if (view.followEntityId !== null) {
    for (const unit of units) if (unit.id === view.followEntityId) followUnit(view, unit, dt);
  }
}

/** Drags the ground under the pointer. `dx` and `dy` are in pixels. */
export function panFree(view: BattleCamera, dx: number, dy: number, speed: number): void {
  const scale = Math.max(SLOWEST_DRAG, view.distanceM / PLAIN_DISTANCE_M) * speed;
  view.followEntity(null);
  view.panFocus(-dx * scale, -dy * scale);
}

/**
 * Follows a unit. If it disappears in the fog, the camera moves to where it was last seen; if it dies, the
 * camera stays.
 */
function followUnit(view: BattleCamera, unit: InterpolatedUnit, dt: number): void {
  const { fogViewMode } = view;
  if (fogViewMode !== 'all' && unit.team !== fogViewMode && !unit.visible) {
    if (view.lastFollow) view.easeFocus(view.lastFollow, EASE_RATE.lastSeen, dt);
  } else if (unit.alive) {
    view.lastFollow ??= { x: 0, y: 0 };
    view.lastFollow.x = unit.x;
    view.lastFollow.y = unit.y;
    view.easeFocus(unit, EASE_RATE.followed, dt);
  }
}
