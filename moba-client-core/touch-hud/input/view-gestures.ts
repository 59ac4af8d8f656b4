import type { Gesture, Press, ViewFinger } from '#client/touch-hud/input/gesture';
import { buffAt } from '#client/touch-hud/layout/self-bar-place';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import { isLocalHeroDead } from '#client/touch-hud/touch-hud-snapshot';
import { distanceBetween } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';

/** Touches this close to the edge come from the hands that hold the phone. */
const RIM_DP = 20;
const TAP_REACH_DP = 10;
export const LONGEST_TAP_MS = 360;

/**
 * A finger on the 3D view moves the camera; a second one zooms by moving away from the first. In the joystick's
 * corner, a finger can only tap. While the hero is dead it moves the camera there, too, but neither zooms nor keeps
 * another finger from the camera, since it may be a thumb that waits for the hero to rise.
 */
export function beginViewGesture(hud: TouchHud, press: Press): Gesture | null {
  const { x, y } = press;
  if (Math.min(x, y, hud.width - x, hud.height - y) < hud.layout.screen.dp(RIM_DP)) return null;
  const isFree = (role: Gesture['role']) =>
    ![...hud.activePointers.values()].some((other) => other.role === role && !other.at?.startedInCorner);
  const mayPan = isLocalHeroDead(hud.lastHudState) || !hud.joystick.isInCorner(press);
  if (mayPan && isFree('cameraPan')) return cameraPan(hud, press);
  return isFree('worldTap') ? worldTap(hud, press) : null;
}

function worldTap(hud: TouchHud, press: Press): Required<Gesture> {
  let hasMoved = false;
  const at = { x: press.x, y: press.y, start: press, startedInCorner: hud.joystick.isInCorner(press) };
  return {
    role: 'worldTap',
    at,
    move(x, y) {
      hasMoved ||= Math.hypot(x - press.x, y - press.y) > hud.layout.screen.dp(TAP_REACH_DP);
      pinch(hud, at, { x, y });
    },
    end(release) {
      if (!release || hasMoved) return;
      const buff = buffAt(hud, release);
      if (buff) hud.callbacks.onExplainBuff?.(buff);
      else if (release.nowMs - press.nowMs <= LONGEST_TAP_MS)
        hud.callbacks.onTapWorld?.(release.x / hud.width, release.y / hud.height);
    },
  };
}

/** A short drag that hardly moves also counts as a tap. */
function cameraPan(hud: TouchHud, press: Press): Gesture {
  const tap = worldTap(hud, press);
  const { at } = tap;
  return {
    role: 'cameraPan',
    at,
    move(x, y) {
      const { x: lastX, y: lastY } = at;
      const isPinching = otherFinger(hud, at) !== undefined && hud.callbacks.onCameraPinch !== undefined;
      tap.move(x, y);
      if (!isPinching) hud.callbacks.onCameraPan?.(x - lastX, y - lastY);
    },
    end(release) {
      hud.callbacks.onCameraPanEnd?.();
      tap.end(release);
    },
  };
}

/** Moves one of the fingers on the view, and reports how much farther it is from the other one. */
function pinch(hud: TouchHud, at: ViewFinger, to: Vec2): void {
  const other = otherFinger(hud, at);
  if (other) hud.callbacks.onCameraPinch?.(distanceBetween(to, other) - distanceBetween(at, other));
  at.x = to.x;
  at.y = to.y;
}

function otherFinger({ activePointers }: TouchHud, at: ViewFinger): Vec2 | undefined {
  if (at.startedInCorner) return undefined;
  for (const { at: other } of activePointers.values())
    if (other && other !== at && !other.startedInCorner) return other;
  return undefined;
}
