import { bufferCommand, getCommandBufferPriority, ORDER_WAIT_SEC } from '#core/combat/order-buffer';
import { accepted } from '#core/content/command-results';
import { dist } from '#core/kernel/geometry';
import { TICK_DT, type Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { AttackMoveCommand, CommandResult, MoveCommand, UnitCommand } from '#core/model/unit-command';
import type { MatchWorld } from '#core/world/match-world';
import { isOrderGateOpen } from '#core/world/orders/order-gates';

/*
 * Orders to busy heroes are buffered. Three times per tick, each hero carries out at most one buffered order, the
 * first one that is possible now. Casts come before walks and attacks, whichever was ordered first. So each buffered
 * order remembers as `next` what the hero was told after it: to go, attack, stop or recall. He is told that again once
 * the order is carried out.
 */

/** An order remains valid for this long after the cast that delayed it. */
const AFTER_CAST_SEC = 0.1;

/**
 * Buffers an order until the unit's cast, dash or (if requested) crowd control is over. Only called for
 * orders that are impossible right now, and buffered orders are only carried out when possible, so none is
 * buffered twice.
 */
export function holdOrder(
  world: MatchWorld,
  unit: Unit,
  command: UnitCommand,
  controlledSec = 0,
): CommandResult {
  bufferCommand(unit, command, world.timeSec, waitingSec(world, unit, controlledSec));
  return accepted();
}

function waitingSec(world: MatchWorld, unit: Unit, controlledSec = 0): number {
  const castSec = unit.castState ? unit.castState.recoveryEndTime - world.timeSec : 0;
  const busySec = Math.max(controlledSec, castSec, dashSec(unit));
  // What may just wait for the end of crowd control is only free to go in the tick after it.
  return orderBufferWindow(world, unit, busySec + ORDER_WAIT_SEC + TICK_DT);
}

function dashSec({ activeDash: dash, x, y }: Unit): number {
  return dash && dash.speed > 0 ? dist(x, y, dash.targetX, dash.targetY) / dash.speed : 0;
}

/**
 * Maximum waiting time of an order in seconds: at least `baseSec`, and until the current cast allows it.
 */
export function orderBufferWindow(world: MatchWorld, unit: Unit, baseSec: number): number {
  const cast = unit.castState;
  if (!cast) return baseSec;
  const release = Math.min(cast.recoveryEndTime, cast.moveCancelableAt);
  return Math.max(baseSec, release - world.timeSec + AFTER_CAST_SEC);
}

/**
 * Removes older orders that would otherwise override the new one: those for the same ability or item, or any
 * to walk or attack if the new one does that, too. In that case, it comes next after the others.
 */
export function forgetOlderOrders(unit: Unit, command: UnitCommand): void {
  if (unit.bufferedCmds.length === 0) return;
  const priority = getCommandBufferPriority(command);
  unit.bufferedCmds = unit.bufferedCmds.filter(
    ({ cmd }) =>
      cmd === command || getCommandBufferPriority(cmd) !== priority || slotOf(cmd) !== slotOf(command),
  );
  unit.bufferedCmd = unit.bufferedCmds[0] ?? null;
  if (slotOf(command) !== undefined) return;
  for (const waiting of unit.bufferedCmds) {
    if (waiting.cmd === command) continue;
    const { next } = waiting;
    // Whoever lets the joystick go stops walking, but still wants the skill that waits, also if its target moves off.
    const letsGo = command.type === 'Stop' && next?.type === 'Move' && next.analog;
    waiting.next = letsGo ? undefined : command;
  }
}

function slotOf(command: UnitCommand): number | undefined {
  return 'slot' in command ? command.slot : undefined;
}

/** Removes what also waits, but would take back the newer order that is carried out now. */
export function forgetWaiting(unit: Unit, takesBack: (command: UnitCommand) => boolean): void {
  unit.bufferedCmds = unit.bufferedCmds.filter(({ cmd }) => !takesBack(cmd));
  unit.bufferedCmd = unit.bufferedCmds[0] ?? null;
  for (const waiting of unit.bufferedCmds) {
    if (waiting.next && takesBack(waiting.next)) waiting.next = undefined;
  }
}

/** Whoever dashes or flashes doesn't turn back afterwards to where he was sent before. */
export function forgetWayBack(unit: Unit, from: Vec2, to: Vec2): void {
  const leadsBack = ({ x, y }: Vec2) => (x - to.x) * (to.x - from.x) + (y - to.y) * (to.y - from.y) < 0;
  forgetWaiting(unit, (order) => order.type === 'Move' && leadsBack(order));
}

/** The buffered order to walk to a point. */
export function findWaitingWalk({ bufferedCmds }: Unit): MoveCommand | AttackMoveCommand | undefined {
  for (const { cmd } of bufferedCmds) if (cmd.type === 'Move' || cmd.type === 'AttackMove') return cmd;
  return undefined;
}

export function flushAllBufferedCommands(world: MatchWorld): void {
  for (let i = 0; i < world.heroes.length; i++) {
    const hero = world.heroes[i]!;
    if (hero.alive && (hero.bufferedCmd || hero.bufferedCmds.length > 0)) flushHero(world, hero);
  }
}

function flushHero(world: MatchWorld, hero: Unit): void {
  if (hero.bufferedCmds.length === 0 && hero.bufferedCmd) hero.bufferedCmds.push(hero.bufferedCmd);
  const waiting = hero.bufferedCmds;
  for (let i = waiting.length - 1; i >= 0; i--) {
    if (world.timeSec > waiting[i]!.expireAt) waiting.splice(i, 1);
  }
  const index = waiting.findIndex(({ cmd }) => isOrderGateOpen(world, hero, cmd));
  if (index >= 0) {
    const { cmd, next } = waiting.splice(index, 1)[0]!;
    hero.bufferedCmd = waiting[0] ?? null;
    const newest = waiting.filter((other) => !other.next);
    carryOut(world, hero, cmd);
    if (next) carryOut(world, hero, next);
    // Nothing has been ordered after these, only carried out.
    for (const other of newest) other.next = undefined;
    // An attack that was ordered after two quick skills also waits for the second one.
    const expireAt = world.timeSec + waitingSec(world, hero);
    for (const other of hero.bufferedCmds) other.expireAt = Math.max(other.expireAt, expireAt);
  }
  // The order may have cleared or refilled the buffer.
  hero.bufferedCmd = hero.bufferedCmds[0] ?? null;
}

function carryOut(world: MatchWorld, hero: Unit, cmd: UnitCommand): void {
  world.applyUnitCommand(hero, cmd.type === 'AttackUnit' ? { ...cmd, hasWaited: true } : cmd);
}
