import type { Vec2 } from '#core/model/basics';
import type { MinionData } from '#core/model/minions';
import type { Unit } from '#core/model/unit';

/** A minion that moves less than this share of its step counts as blocked. */
const HELD_UP_SHARE = 0.35;
const PATIENCE_TICKS = 9;
const ASIDE_SEC = 0.6;
const ASIDE_LEAD = 200;

/**
 * Lets a blocked minion walk around heroes and other units, first on one side and then on the other, by
 * moving the goal of its next step. Runs every tick in which it walks; allocates nothing.
 */
export function sidestepBodies(minion: Unit, data: MinionData, now: number, dt: number, goal: Vec2): void {
  const { x, y } = minion;
  // After a pause, such as an attack, the last step says nothing about being blocked.
  if (now - (data.lastStepAt ?? 0) < 1.5 * dt) {
    const dx = x - data.lastStepX!;
    const dy = y - data.lastStepY!;
    const least = HELD_UP_SHARE * minion.stats.ms * dt;
    const isHeldUp = dx * dx + dy * dy < least * least;
    const ticks = data.heldUpTicks ?? 0;
    data.heldUpTicks = isHeldUp ? ticks + 1 : Math.max(0, ticks - 1);
  } else {
    data.heldUpTicks = 0;
  }
  data.lastStepX = x;
  data.lastStepY = y;
  data.lastStepAt = now;
  if (data.heldUpTicks >= PATIENCE_TICKS) {
    data.heldUpTicks = 0;
    data.asideSide = -(data.asideSide || (minion.id % 2 === 0 ? 1 : -1));
    data.asideUntil = now + ASIDE_SEC;
  }
  if (now >= (data.asideUntil ?? 0)) return;
  const dx = goal.x - x;
  const dy = goal.y - y;
  const length = Math.sqrt(dx * dx + dy * dy);
  if (length === 0) return;
  const lead = (ASIDE_LEAD * data.asideSide!) / length;
  goal.x = x - dy * lead;
  goal.y = y + dx * lead;
}
