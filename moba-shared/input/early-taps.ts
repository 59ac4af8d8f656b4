import type { Vec2 } from '#core/model/basics';

/** A tap at most this long before the hero can attack again means the next blow. */
export const EARLY_TAP_MS = 200;
/** Cosine of the least angle at which a turn of the joystick means flight. */
const SHARP_TURN = 0.42;

/** Whoever turns the joystick this sharply flees, and gives up his blow. */
export function isSharpTurn(from: Vec2, to: Vec2): boolean {
  const length = Math.hypot(from.x, from.y) * Math.hypot(to.x, to.y);
  return from.x * to.x + from.y * to.y < SHARP_TURN * length;
}
