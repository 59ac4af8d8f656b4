import { onCircleDown } from '#client/touch-hud/input/button-presses';
import { type Gesture, type Press, TAP } from '#client/touch-hud/input/gesture';
import { findMissedButton, hitTestRects, hitTestRounds } from '#client/touch-hud/input/hit-tests';
import { onRectDown } from '#client/touch-hud/input/panel-presses';
import { beginViewGesture } from '#client/touch-hud/input/view-gestures';
import type { AvatarLockOrb } from '#client/touch-hud/layout/avatar-lock-orbs';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import { isLocalHeroDead } from '#client/touch-hud/touch-hud-snapshot';

const ORB_PULSE_MS = 280;

/**
 * Finds what a new finger touches, in this order: a button or portrait, a panel, the joystick, a button that it just
 * misses, or the 3D view behind them.
 */
export function beginGesture(hud: TouchHud, press: Press): Gesture | null {
  const round = hitTestRounds(hud, press);
  if (round) return 'entityId' in round ? tapOrb(hud, round, press) : onCircleDown(hud, round, press);
  const rect = hitTestRects(hud, press);
  if (rect) return onRectDown(hud, rect, press);
  if (!isLocalHeroDead(hud.lastHudState)) {
    if (hud.joystick.wouldTake(press)) return hud.joystick.take(press);
    const missed = findMissedButton(hud, press);
    if (missed && !hud.callbacks.isOnFigure?.()) return onCircleDown(hud, missed, press);
  }
  return beginViewGesture(hud, press);
}

function tapOrb(hud: TouchHud, { entityId, locked }: AvatarLockOrb, { nowMs }: Press): Gesture {
  hud.avatarTapPulse = { entityId, untilMs: nowMs + ORB_PULSE_MS };
  if (locked) hud.callbacks.onLockTarget?.(null);
  else hud.callbacks.onLockTarget?.(entityId, { triggerAttackIfInRange: true });
  return TAP;
}
