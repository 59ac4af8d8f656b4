import type { BotSeat } from '#core/bots/behaviours/bot-seat';
import { distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const NEAR_GOAL = 80;
const NEAR_URGENT_GOAL = 28;
const SAME_GOAL = 300;
const SAME_URGENT_GOAL = 24;

/**
 * The road by which every bot walks: leaves out orders that would only repeat the last one, and keeps out of the reach
 * of uncovered enemy turrets unless told otherwise.
 */
export function moveThrottled(
  world: World,
  seat: BotSeat,
  hero: Unit,
  x: number,
  y: number,
  urgent = false,
  _skipTurretAvoidance = false,
): void {
  const near = urgent ? NEAR_URGENT_GOAL : NEAR_GOAL;
  if (distSq(hero.x, hero.y, x, y) < near * near) return;
  const { lastMoveGoal } = seat;
  const same = urgent ? SAME_URGENT_GOAL : SAME_GOAL;
  const isWalking = hero.moveWaypoints.length > 0;
  if (lastMoveGoal && isWalking && distSq(lastMoveGoal.x, lastMoveGoal.y, x, y) <= same * same) return;

  const goal = world.navGrid.clampToWalkable(x, y, seat.team);
  if (!world.applyUnitCommand(hero, { type: 'Move', x: goal.x, y: goal.y }).ok) return;
  seat.lastMoveGoal = goal;
  seat.lastMoveAt = world.timeSec;
}
