import { interruptAutoAttack } from '#core/combat/auto-attacks';
import { clearBufferedCommands } from '#core/combat/order-buffer';
import type { Unit } from '#core/model/unit';

// What a unit still carries out of the orders that it got, and how it forgets them.

/** The unit goes nowhere any more, by path or by stick. */
export function clearRoute(unit: Unit): void {
  unit.moveWaypoints.length = 0;
  unit.moveQueue.length = 0;
  unit.analogDir = null;
  unit.pathDirty = false;
  if (unit.customState._chasePath) delete unit.customState._chasePath;
  if (unit.customState._goalBeyondBarrier) delete unit.customState._goalBeyondBarrier;
}

/** The unit fights nobody any more; a windup in progress is lost. */
export function clearAttackOrders(unit: Unit): void {
  interruptAutoAttack(unit);
  const { autoAttack } = unit;
  autoAttack.targetId = null;
  autoAttack.attackMovePos = null;
  autoAttack.attackMoveChampionsOnly = false;
  autoAttack.attackMoveNearestToSelf = false;
  autoAttack.holding = false;
  autoAttack.sticky = false;
  autoAttack.noChase = false;
}

/** As if nobody had ever told the unit anything; orders that wait are gone, too. */
export function clearAllOrders(unit: Unit): void {
  clearRoute(unit);
  clearAttackOrders(unit);
  clearBufferedCommands(unit);
  unit.pendingCast = null;
}
