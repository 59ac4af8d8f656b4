import { interruptAutoAttack } from '#core/combat/auto-attacks';
import { clearBufferedCommands } from '#core/combat/order-buffer';
import type { Unit } from '#core/model/unit';

// What a unit is currently doing because of earlier orders, and how to cancel it.

/** Cancels all movement, whether along a path or by joystick. */
export function clearRoute(unit: Unit): void {
  unit.moveWaypoints.length = 0;
  unit.moveQueue.length = 0;
  unit.analogDir = null;
  unit.pathDirty = false;
  if (unit.customState._chasePath) delete unit.customState._chasePath;
  if (unit.customState._goalBeyondBarrier) delete unit.customState._goalBeyondBarrier;
}

/** Cancels the attack target; a windup in progress is lost. */
export function clearAttackOrders(unit: Unit): void {
  interruptAutoAttack(unit);
  const { autoAttack } = unit;
  autoAttack.targetId = null;
  autoAttack.targetBeforeTaunt = undefined;
  autoAttack.attackMovePos = null;
  autoAttack.attackMoveChampionsOnly = false;
  autoAttack.attackMoveNearestToSelf = false;
  autoAttack.holding = false;
  autoAttack.sticky = false;
  autoAttack.noChase = false;
  autoAttack.lastSeen = null;
}

/** Cancels everything the unit was ordered to do, including buffered orders. */
export function clearAllOrders(unit: Unit): void {
  clearRoute(unit);
  clearAttackOrders(unit);
  clearBufferedCommands(unit);
  unit.pendingCast = null;
}
