import { getItemDef } from '#core/catalogs/item-catalog';
import { bufferCommand, getCommandBufferPriority, ORDER_WAIT_SEC } from '#core/combat/order-buffer';
import { accepted } from '#core/content/command-results';
import { dist } from '#core/kernel/geometry';
import { SKILL_KEYS, TICK_DT, TIME_SLACK, type Vec2 } from '#core/model/basics';
import { mayCastSkill, mayCastSpell, mayRecall } from '#core/model/cast-permission';
import {
  CC_FLAGS,
  canCast,
  canMove,
  canUseStasisActive,
  isAliveOutsideStasis,
} from '#core/model/crowd-control';
import { TRINKET_INDEX } from '#core/model/items';
import type { Unit } from '#core/model/unit';
import {
  type AttackMoveCommand,
  type CommandResult,
  FIRST_ITEM_SLOT,
  type MoveCommand,
  type UnitCommand,
} from '#core/model/unit-command';
import type { MatchWorld } from '#core/world/match-world';

/*
 * Orders to busy heroes are buffered. Three times per tick, each hero carries out at most one buffered
 * order, the first one that is possible now, and then again where he was sent after it.
 */

/** An order remains valid for this long after the cast that delayed it. */
const AFTER_CAST_SEC = 0.1;
/** Crowd control that forces the hero to move. */
const CC_MASK_POSSESSED = CC_FLAGS.taunt | CC_FLAGS.charm | CC_FLAGS.fear | CC_FLAGS.suppression;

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

export function rejectsOrderUnderCc(unit: Unit): boolean {
  return !unit.alive || (unit.ccMask & CC_MASK_POSSESSED) !== 0;
}

/**
 * Removes older orders that would otherwise override the new one: those for the same ability or item, or any
 * to walk or attack if the new one does that, too. The others are followed by it.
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
  for (const waiting of unit.bufferedCmds) if (waiting.cmd !== command) waiting.next = command;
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
  const next = waiting.findIndex((entry) => isOrderGateOpen(world, hero, entry.cmd));
  const entry = waiting[next];
  if (entry) {
    waiting.splice(next, 1);
    hero.bufferedCmd = waiting[0] ?? null;
    const latest = waiting.filter((other) => !other.next);
    carryOut(world, hero, entry.cmd);
    // A dash or flash ends the walk, even if that was ordered later.
    if (entry.next) carryOut(world, hero, entry.next);
    // Neither was ordered after these.
    for (const other of latest) other.next = undefined;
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

/** Whether the unit can carry out the order now. */
export function isOrderGateOpen(world: MatchWorld, unit: Unit, command: UnitCommand): boolean {
  if (unit.activeDisplace) return false;
  switch (command.type) {
    case 'Move':
    case 'AttackMove':
      return isFreeToWalk(world, unit) && (canMove(unit) || !rejectsOrderUnderCc(unit));
    case 'AttackUnit':
      return isFreeToWalk(world, unit);
    case 'Recall':
      return !unit.castState && !unit.activeDash && mayRecall(unit);
    case 'UseItem':
      return isItemGateOpen(unit, inventorySlotOf(command.slot));
    case 'Cast':
      if (command.slot >= FIRST_ITEM_SLOT) return isItemGateOpen(unit, inventorySlotOf(command.slot));
      if (command.slot >= SKILL_KEYS.length && unit.spells) return isSpellGateOpen(unit, command.slot);
      if (command.slot < SKILL_KEYS.length && unit.skills) return isSkillGateOpen(world, unit, command.slot);
      return !unit.castState && !unit.activeDash;
    default:
      return !unit.castState && !unit.activeDash;
  }
}

/** In "Cast" orders, items start at slot 6; smaller numbers are item slots already. */
export function inventorySlotOf(slot: number): number {
  return slot >= FIRST_ITEM_SLOT ? slot - FIRST_ITEM_SLOT : slot;
}

/** Whether a move order can cancel the cast: only during recovery, from a time defined by the skill. */
export function canLeaveCastByWalking(world: MatchWorld, unit: Unit): boolean {
  const cast = unit.castState;
  if (!cast || unit.activeDash) return false;
  return cast.phase === 'recovery' && world.timeSec + TIME_SLACK >= cast.moveCancelableAt;
}

function isFreeToWalk(world: MatchWorld, unit: Unit): boolean {
  return !unit.activeDash && (!unit.castState || canLeaveCastByWalking(world, unit));
}

function isSkillGateOpen(world: MatchWorld, unit: Unit, slot: number): boolean {
  const key = SKILL_KEYS[slot]!;
  const def = unit.skills![key].def;
  const isDoublecast = unit.doublecastWindowUntil >= world.timeSec - TIME_SLACK;
  if (unit.activeDash && !def.castableWhileDashing && !(isDoublecast && def.doublecastable)) return false;

  const cast = unit.castState;
  if (cast) {
    if (cast.phase !== 'recovery') return false;
    const isFollowup = isDoublecast && (def.doublecastable || def.doublecastFollowup);
    if (!cast.skillCancelableBy?.includes(key) && !isFollowup) return false;
  }
  if (!mayCastSkill(unit, def)) return false;
  const channel = unit.channelState;
  return (
    !channel ||
    channel.kind === 'recall' ||
    (channel.kind !== 'teleport' && channel.interruptibleByMove === true)
  );
}

export function isSpellGateOpen(unit: Unit, slot: number): boolean {
  const spellId = unit.spells?.[slot - SKILL_KEYS.length]?.spellId;
  if (!mayCastSpell(unit, spellId)) return false;
  const dash = unit.activeDash;
  if (spellId === 's_flash') return unit.channelState?.kind !== 'teleport' && dash?.dashFlash !== 'forbid';
  return spellId === 's_smite' || !dash;
}

function isItemGateOpen(unit: Unit, slot: number): boolean {
  if (unit.castState || unit.activeDash) return false;
  const item = slot === TRINKET_INDEX ? unit.trinket : unit.inventory[slot];
  switch (item ? getItemDef(item.itemId)?.active?.id : undefined) {
    case 'act_qss':
    case 'act_msci':
      return isAliveOutsideStasis(unit);
    case 'act_stasis':
      return canUseStasisActive(unit);
    case 'act_protobelt':
      return canCast(unit, true);
    default:
      return canCast(unit, false, false, true);
  }
}
