import { interruptAutoAttack, isValidAttackTarget, readyNextAttack } from '#core/combat/auto-attacks';
import { interruptChannel } from '#core/combat/crowd-control-effects';
import { clearAttackOrders, clearRoute } from '#core/combat/standing-orders';
import { accepted, refused } from '#core/content/command-results';
import { dist } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { canCast, isOutOfPlay } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type {
  AttackMoveCommand,
  AttackUnitCommand,
  CommandResult,
  MoveCommand,
  UnitCommand,
} from '#core/model/unit-command';
import { keepGoalBeyondBarrier } from '#core/world/fountain-barrier';
import type { MatchWorld } from '#core/world/match-world';
import { planRoute } from '#core/world/movement/unit-routes';
import { findWaitingWalk, forgetOlderOrders, holdOrder } from '#core/world/orders/order-flush';
import { isOrderGateOpen } from '#core/world/orders/order-gates';
import { getRemainingBlockingCcSec } from '#core/world/orders/pending-casts';

/** Orders to move or attack. A new one replaces what the unit was doing, but an attack that fits it goes on. */

const MAX_QUEUED_ORDERS = 20;
const NO_DIRECTION = 0.001;
/** Cosine of the angle by which a way may lead past a target. */
const TOWARDS = 0.5;
/** Who is sent to a point this close to a target goes after it. */
const BESIDE = 300;
/** How long an enemy who is out of sight may still be seen by players, and their order be on its way. */
const STILL_SHOWN_SEC = 0.5;

export function moveOrder(world: MatchWorld, unit: Unit, command: MoveCommand): CommandResult {
  if (command.queue && isUnderway(unit)) return queueOrder(unit, command);
  if (!isOrderGateOpen(world, unit, command)) return holdUntilFree(world, unit, command);
  setOut(world, unit, command);
  const { noChase, phase, targetId } = unit.autoAttack;
  const isYetToStrike = noChase && phase !== 'backswing' && targetId !== null;
  const keepsAttack = command.analog && isYetToStrike && leadsTo(world, unit, command, targetId);
  if (!keepsAttack) clearAttackOrders(unit);
  if (command.analog) {
    steerTowards(unit, command.x, command.y);
    return accepted();
  }
  unit.analogDir = null;
  unit.moveQueue.length = 0;
  delete unit.customState._chasePath;
  if (unit.pendingCast) {
    // The cast comes first.
    unit.moveQueue.push(command);
    return accepted();
  }
  planRoute(world, unit, command.x, command.y);
  keepGoalBeyondBarrier(world, unit, command);
  return accepted();
}

export function attackMoveOrder(world: MatchWorld, unit: Unit, command: AttackMoveCommand): CommandResult {
  if (command.queue && isUnderway(unit)) return queueOrder(unit, command);
  if (!isOrderGateOpen(world, unit, command)) return holdUntilFree(world, unit, command);
  setOut(world, unit, command);
  const { autoAttack } = unit;
  // An attack already in progress is exactly what was ordered; repeating the order must not restart it.
  if (autoAttack.phase !== 'windup') clearAttackOrders(unit);
  clearRoute(unit);
  autoAttack.holding = false;
  autoAttack.sticky = false;
  autoAttack.noChase = false;
  autoAttack.lastSeen = null;
  aimAttackMove(unit, command);
  planRoute(world, unit, command.x, command.y);
  keepGoalBeyondBarrier(world, unit, command);
  return accepted();
}

/** Sets the destination of an attack-move, and which units to attack on the way. */
export function aimAttackMove({ autoAttack }: Unit, command: AttackMoveCommand): void {
  autoAttack.attackMovePos = { x: command.x, y: command.y };
  autoAttack.attackMoveChampionsOnly = command.championsOnly === true;
  autoAttack.attackMoveNearestToSelf = command.nearestToSelf === true;
}

export function attackUnitOrder(world: MatchWorld, unit: Unit, command: AttackUnitCommand): CommandResult {
  const target = world.getUnit(command.targetId);
  if (!target || isOutOfPlay(target)) return refused('E_NO_TARGET');
  if (!isValidAttackTarget(unit, target, world.isKnownTarget)) return refused('E_NO_TARGET');
  if (!isOrderGateOpen(world, unit, command)) return holdUntilFree(world, unit, command);

  setOut(world, unit, command);
  const { autoAttack } = unit;
  const noChase = command.noChase === true;
  // Repeating the current order must not restart the attack.
  if (autoAttack.targetId !== target.id) interruptAutoAttack(unit);
  if (autoAttack.targetId !== target.id && !noChase) clearRoute(unit);
  autoAttack.targetId = target.id;
  autoAttack.targetBeforeTaunt = undefined;
  autoAttack.attackMovePos = null;
  autoAttack.holding = false;
  autoAttack.sticky = command.sticky === true;
  autoAttack.noChase = noChase;
  const { x, y } = seenPlaceOf(world, unit, target.id) ?? target;
  autoAttack.lastSeen = noChase ? null : { targetId: target.id, x, y };
  if (!noChase) {
    unit.analogDir = null;
    unit.moveQueue.length = 0;
  }
  if (unit.kind === 'hero' && target.kind === 'hero') world.minions.onHeroAttackOrder();
  return accepted();
}

/**
 * On a slow line, players still see an enemy hero who has just gone out of sight. The unit goes to where he was, as if
 * the order had come in time.
 */
export function seekHiddenOrder(world: MatchWorld, unit: Unit, command: AttackUnitCommand): CommandResult {
  const { targetId, noChase, hasWaited } = command;
  const { team } = unit;
  const isRecent =
    hasWaited ||
    (team !== 'neutral' && world.vision.wasRecentlyVisible(team, targetId, world.timeSec, STILL_SHOWN_SEC));
  const place = isRecent && seenPlaceOf(world, unit, targetId);
  if (!place || noChase) return refused('E_NOT_VISIBLE');
  if (!isOrderGateOpen(world, unit, command)) return holdUntilFree(world, unit, command);
  setOut(world, unit, command);
  clearAttackOrders(unit);
  clearRoute(unit);
  unit.autoAttack.lastSeen = { targetId, x: place.x, y: place.y };
  return accepted();
}

/** Where the unit's team last saw an enemy hero. He may have jumped out of sight since then. */
function seenPlaceOf({ vision }: MatchWorld, { team }: Unit, heroId: number): Vec2 | undefined {
  return team === 'neutral' ? undefined : vision.teams[team].heroPlaces.get(heroId);
}

export function stopOrder(unit: Unit): CommandResult {
  unit.pendingCast = null;
  clearAttackOrders(unit);
  clearRoute(unit);
  return accepted();
}

/** Makes the unit stay here and attack enemies in range. */
export function holdOrderAtPlace(unit: Unit): CommandResult {
  stopOrder(unit);
  unit.autoAttack.holding = true;
  return accepted();
}

/**
 * Movement orders given during crowd control are kept until it ends, because players click ahead. A newer
 * order replaces the older one.
 */
function holdUntilFree(world: MatchWorld, unit: Unit, command: UnitCommand): CommandResult {
  const controlledSec = getRemainingBlockingCcSec(unit, world.timeSec, (state) => canCast(state, true));
  return holdOrder(world, unit, command, Number.isFinite(controlledSec) ? controlledSec : 0);
}

type WalkingOrder = MoveCommand | AttackMoveCommand | AttackUnitCommand;

/** Ends what the unit was doing, except for a cast that waits until the unit is where the order leads. */
function setOut(world: MatchWorld, unit: Unit, command: WalkingOrder): void {
  const { pendingCast } = unit;
  breakOffForWalking(unit);
  if (pendingCast && leadsTo(world, unit, command, pendingCast.targetId)) unit.pendingCast = pendingCast;
}

/**
 * Joysticks and held mouse buttons repeat their orders all the time, so an order that leads to what the unit is already
 * after takes nothing back.
 */
export function leadsTo(world: MatchWorld, { x, y }: Unit, command: WalkingOrder, targetId: number): boolean {
  if (command.type === 'AttackUnit') return command.targetId === targetId;
  const target = world.getUnit(targetId);
  if (!target) return false;
  const isStick = command.type === 'Move' && command.analog;
  if (!isStick && dist(command.x, command.y, target.x, target.y) > BESIDE) return false;
  const ahead = (target.x - x) * (command.x - x) + (target.y - y) * (command.y - y);
  return ahead > TOWARDS * dist(x, y, target.x, target.y) * dist(x, y, command.x, command.y);
}

/** Cancels everything that requires the unit to stand still. */
export function breakOffForWalking(unit: Unit): void {
  unit.pendingCast = null;
  leaveCast(unit);
  if (unit.channelState?.interruptibleByMove) interruptChannel(unit, 'move');
}

/**
 * Cancels the recovery of a cast; with some skills this also makes the next attack available immediately.
 */
export function leaveCast(unit: Unit): void {
  const cast = unit.castState;
  if (!cast) return;
  unit.castState = null;
  if (cast.def.moveCancelResetsAA) readyNextAttack(unit);
}

function steerTowards(unit: Unit, x: number, y: number): void {
  clearRoute(unit);
  const dx = x - unit.x;
  const dy = y - unit.y;
  const length = Math.sqrt(dx * dx + dy * dy);
  if (length > NO_DIRECTION) unit.analogDir = { x: dx / length, y: dy / length };
}

/** Whether the unit has orders to walk somewhere, even if it is fighting on the way or not yet free to go. */
function isUnderway(unit: Unit): boolean {
  const { autoAttack, customState, moveQueue, moveWaypoints, pendingCast } = unit;
  if (customState._goalBeyondBarrier || autoAttack.attackMovePos || findWaitingWalk(unit)) return true;
  return moveQueue.length > 0 || pendingCast !== null || (moveWaypoints.length > 0 && !autoAttack.lastSeen);
}

function queueOrder(unit: Unit, command: MoveCommand | AttackMoveCommand): CommandResult {
  const waiting = findWaitingWalk(unit);
  if (waiting) {
    // It replaces the earlier way and becomes the first of the queue.
    stopOrder(unit);
    forgetOlderOrders(unit, command);
    unit.moveQueue.push(waiting);
  }
  if (unit.moveQueue.length >= MAX_QUEUED_ORDERS) return refused('E_STATE');
  // Otherwise an attack would go on after a waiting cast, and the way would never come.
  unit.autoAttack.lastSeen = null;
  unit.moveQueue.push(command);
  return accepted();
}
