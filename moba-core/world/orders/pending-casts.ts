import { interruptChannel } from '#core/combat/crowd-control-effects';
import { getCommandBufferPriority } from '#core/combat/order-buffer';
import { clearAttackOrders, clearRoute } from '#core/combat/standing-orders';
import { distSq } from '#core/kernel/geometry';
import { CC_FLAGS, type CcState, isImmobilized, isOutOfPlay } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { CastCommand, PendingCast, UnitCommand, UseItemCommand } from '#core/model/unit-command';
import type { MatchWorld } from '#core/world/match-world';
import { planRoute } from '#core/world/movement/unit-routes';
import { forgetWaiting } from '#core/world/orders/order-flush';
import { isOrderGateOpen } from '#core/world/orders/order-gates';

/** If a cast's target is out of range, the cast is stored here while the hero walks there. */

const WAIT_SEC = 4.5;
/** How far inside the range a target must be before the cast starts. */
const REACH_MARGIN = 20;
const REPLAN_TICKS = 6;
const REPLAN_DIST = 90;

export function isInCastReach(hero: Unit, target: Unit, castRange: number): boolean {
  const reach = castRange + target.radius + REACH_MARGIN;
  return distSq(hero.x, hero.y, target.x, target.y) <= reach * reach;
}

export function queuePendingCast(
  world: MatchWorld,
  hero: Unit,
  cmd: CastCommand | UseItemCommand,
  target: Unit,
  castRange: number,
): void {
  if (hero.channelState?.interruptibleByMove) interruptChannel(hero, 'move');
  const { lastSeen } = hero.autoAttack;
  clearAttackOrders(hero);
  // The attack goes on after the cast.
  hero.autoAttack.lastSeen = lastSeen;
  clearRoute(hero);
  // Older orders that still wait would take the cast back, except to attack the same target.
  const isSameFoe = (order: UnitCommand) => order.type === 'AttackUnit' && order.targetId === target.id;
  forgetWaiting(hero, (order) => !('slot' in order) && !isSameFoe(order));
  hero.pendingCast = {
    cmd: { ...cmd },
    targetId: target.id,
    castRange,
    expireAt: world.timeSec + WAIT_SEC,
  };
  planRoute(world, hero, target.x, target.y);
}

export function stepPendingCasts(world: MatchWorld): void {
  for (let i = 0; i < world.heroes.length; i++) {
    const hero = world.heroes[i]!;
    if (hero.pendingCast) stepPendingCast(world, hero, hero.pendingCast);
  }
}

function stepPendingCast(world: MatchWorld, hero: Unit, pending: PendingCast): void {
  if (!hero.alive || world.timeSec > pending.expireAt) {
    hero.pendingCast = null;
    return;
  }
  const target = world.getUnit(pending.targetId);
  if (!target || !canStillAimAt(world, hero, target)) {
    hero.pendingCast = null;
    hero.moveWaypoints.length = 0;
    return;
  }
  if (isInCastReach(hero, target, pending.castRange)) {
    // Who attacks meanwhile may have to go nearer for that.
    if (hero.autoAttack.targetId === null) hero.moveWaypoints.length = 0;
    const priority = getCommandBufferPriority(pending.cmd);
    // In the buffer, it would take the place of a newer cast.
    if (hero.bufferedCmds.some(({ cmd }) => getCommandBufferPriority(cmd) === priority)) return;
    hero.pendingCast = null;
    const { code } = world.applyUnitCommand(hero, pending.cmd);
    if (code === 'E_STATE' && !isOrderGateOpen(world, hero, pending.cmd)) waitForControl(hero, pending);
    return;
  }
  if (isImmobilized(hero) || hero.analogDir) return;
  const end = hero.moveWaypoints[hero.moveWaypoints.length - 1];
  const isStale =
    !end ||
    (world.tick % REPLAN_TICKS === 0 && distSq(end.x, end.y, target.x, target.y) > REPLAN_DIST * REPLAN_DIST);
  if (isStale) planRoute(world, hero, target.x, target.y);
}

/** A silenced hero meanwhile goes on attacking the target, or walks on where he was sent and gives up the cast. */
function waitForControl(hero: Unit, pending: PendingCast): void {
  const { autoAttack, moveQueue } = hero;
  if (moveQueue.length > 0 && !isImmobilized(hero)) return;
  hero.pendingCast = pending;
  if (autoAttack.lastSeen?.targetId === pending.targetId) autoAttack.targetId ??= pending.targetId;
}

function canStillAimAt(world: MatchWorld, hero: Unit, target: Unit): boolean {
  if (!target.alive || isOutOfPlay(target)) return false;
  if (hero.team === 'neutral' || hero.team === target.team) return true;
  return world.isUnitVisibleToViewer(hero, target);
}

/** Seconds until no crowd control forbids the unit what `isAllowed` asks. */
export function getRemainingBlockingCcSec(
  unit: Unit,
  now: number,
  isAllowed: (state: CcState) => boolean,
): number {
  let remaining = 0;
  for (const { type, expiresAt } of unit.ccs) {
    if (!isAllowed({ alive: true, ccMask: CC_FLAGS[type] })) remaining = Math.max(remaining, expiresAt - now);
  }
  return remaining;
}
