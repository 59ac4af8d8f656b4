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
  const isDead = isLocalHeroDead(hud.lastHudState);
  if (!isDead && hud.joystick.wouldTake(press)) return hud.joystick.take(press);
  const gesture = beginViewGesture(hud, press);
  // Neither a hand at the rim nor the second finger of a pinch misses a button.
  const missed = !isDead && gesture?.role === 'cameraPan' ? findMissedButton(hud, press) : undefined;
  return missed ? onCircleDown(hud, missed, press) : gesture;
}

function tapOrb(hud: TouchHud, { entityId, locked }: AvatarLockOrb, { nowMs }: Press): Gesture {
  hud.avatarTapPulse = { entityId, untilMs: nowMs + ORB_PULSE_MS };
  if (locked) hud.callbacks.onLockTarget?.(null);
  else hud.callbacks.onLockTarget?.(entityId, { triggerAttackIfInRange: true });
  return TAP;
}
