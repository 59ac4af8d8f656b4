import type { Vec2 } from '#core/model/basics';

/** A tap at most this long before the hero can attack again means the next blow. */
export const EARLY_TAP_MS = 200;
/**
 * Whatever cools down can be ordered this long before it is ready, because its state is told late and the order needs
 * time to arrive. The match refuses what comes too early.
 */
export const ORDER_TRAVEL_SEC = 0.2;
/** Cosine of the least angle at which a turn of the joystick means flight. */
const SHARP_TURN = 0.42;

export interface StickTurn {
  from: Vec2;
  to: Vec2;
}

/** Whoever turns the joystick this sharply flees, and gives up his blow, unless he turns towards its target. */
export function givesUpBlow({ from, to }: StickTurn, hero: Vec2, target: Vec2 | null | undefined): boolean {
  const lengths = { from: Math.hypot(from.x, from.y), to: Math.hypot(to.x, to.y) };
  if (from.x * to.x + from.y * to.y >= SHARP_TURN * lengths.from * lengths.to) return false;
  if (!target) return true;
  const nears = ({ x, y }: Vec2) => (target.x - hero.x) * x + (target.y - hero.y) * y;
  return nears(to) * lengths.from < nears(from) * lengths.to;
}
