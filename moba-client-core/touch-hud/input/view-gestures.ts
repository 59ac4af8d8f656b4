import type { Gesture, Press } from '#client/touch-hud/input/gesture';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import { isLocalHeroDead } from '#client/touch-hud/touch-hud-snapshot';

/** Touches this close to the edge come from the hands that hold the phone. */
const RIM_DP = 20;
const TAP = { withinDp: 10, withinMs: 360 };

/**
 * A finger on the 3D view moves the camera. In the joystick's corner, or as a second finger, it can only tap.
 */
export function beginViewGesture(hud: TouchHud, press: Press): Gesture | null {
  const { x, y } = press;
  if (Math.min(x, y, hud.width - x, hud.height - y) < hud.layout.screen.dp(RIM_DP)) return null;
  const isFree = (role: Gesture['role']) =>
    ![...hud.activePointers.values()].some((other) => other.role === role);
  const mayPan = isLocalHeroDead(hud.lastHudState) || !hud.joystick.isInCorner(press);
  if (mayPan && isFree('cameraPan')) return cameraPan(hud, press);
  return isFree('worldTap') ? worldTap(hud, press) : null;
}

function worldTap(hud: TouchHud, press: Press): Required<Gesture> {
  let hasMoved = false;
  return {
    role: 'worldTap',
    move(x, y) {
      hasMoved ||= Math.hypot(x - press.x, y - press.y) > hud.layout.screen.dp(TAP.withinDp);
    },
    end(release) {
      if (!release || hasMoved || release.nowMs - press.nowMs > TAP.withinMs) return;
      hud.callbacks.onTapWorld?.(release.x / hud.width, release.y / hud.height);
    },
  };
}

/** A short drag that hardly moves also counts as a tap. */
function cameraPan(hud: TouchHud, press: Press): Gesture {
  const tap = worldTap(hud, press);
  let { x: lastX, y: lastY } = press;
  return {
    role: 'cameraPan',
    move(x, y) {
      tap.move(x, y);
      hud.callbacks.onCameraPan?.(x - lastX, y - lastY);
      lastX = x;
      lastY = y;
    },
    end(release) {
      hud.callbacks.onCameraPanEnd?.();
      tap.end(release);
    },
  };
}
