import { bufferCommand, getCommandBufferPriority } from '#core/combat/order-buffer';
import { getItemDef } from '#core/content/catalogs/item-catalog';
import { accepted } from '#core/content/command-results';
import { dist } from '#core/kernel/geometry';
import { SKILL_KEYS } from '#core/model/basics';
import {
  CC_FLAGS,
  canCast,
  canFlash,
  canMove,
  canSmite,
  canUseCleanseSpell,
  canUseStasisActive,
  canUseTacticalSpells,
  isAliveOutsideStasis,
} from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { type CommandResult, FIRST_ITEM_SLOT, type UnitCommand } from '#core/model/unit-command';
import type { MatchWorld } from '#core/world/match-world';

/*
 * Orders of busy heroes. An order that must wait goes into its hero's buffer; three times a tick each hero
 * follows at most one of them, the first whose gate is open.
 */

/** How long an order waits beyond the time for which its hero is known to be busy. */
export const ORDER_WAIT_SEC = 0.35;
/** An order outlives the cast that holds it up by this much. */
const AFTER_CAST_SEC = 0.1;
const TIME_SLACK = 1e-6;
/** Control that takes the hero's will: it goes where it must. */
const CC_MASK_POSSESSED = CC_FLAGS.taunt | CC_FLAGS.charm | CC_FLAGS.fear | CC_FLAGS.suppression;

/**
 * Keeps an order until the unit's cast, dash or, if the caller says so, crowd control is over. Only orders whose
 * gate is closed come here, and a flush follows only those whose gate is open: no order waits twice.
 */
export function holdOrder(
  world: MatchWorld,
  unit: Unit,
  command: UnitCommand,
  controlledSec = 0,
): CommandResult {
  const now = world.timeSec;
  const castSec = unit.castState ? unit.castState.recoveryEndTime - now : 0;
  const busySec = Math.max(controlledSec, castSec, dashSec(unit));
  bufferCommand(unit, command, now, orderBufferWindow(world, unit, busySec + ORDER_WAIT_SEC));
  return accepted();
}

function dashSec({ activeDash: dash, x, y }: Unit): number {
  return dash && dash.speed > 0 ? dist(x, y, dash.targetX, dash.targetY) / dash.speed : 0;
}

/** Seconds that an order may wait: at least `baseSec`, and until the running cast lets go of the unit. */
export function orderBufferWindow(world: MatchWorld, unit: Unit, baseSec: number): number {
  const cast = unit.castState;
  if (!cast) return baseSec;
  const release = Math.min(cast.recoveryEndTime, cast.moveCancelableAt);
  return Math.max(baseSec, release - world.timeSec + AFTER_CAST_SEC);
}

export function rejectsOrderUnderCc(unit: Unit): boolean {
  return !unit.alive || (unit.ccMask & CC_MASK_POSSESSED) !== 0;
}

/** The newest order of a kind counts: an older one that still waits would undo it. */
export function forgetOlderOrders(unit: Unit, command: UnitCommand): void {
  if (unit.bufferedCmds.length === 0) return;
  const priority = getCommandBufferPriority(command);
  unit.bufferedCmds = unit.bufferedCmds.filter(
    ({ cmd }) => cmd === command || getCommandBufferPriority(cmd) !== priority,
  );
  unit.bufferedCmd = unit.bufferedCmds[0] ?? null;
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
    world.applyUnitCommand(hero, entry.cmd);
  }
  // The order may have cleared the buffer, or filled it anew.
  hero.bufferedCmd = hero.bufferedCmds[0] ?? null;
}

/** Whether the unit is free to follow the order now. */
export function isOrderGateOpen(world: MatchWorld, unit: Unit, command: UnitCommand): boolean {
  if (unit.activeDisplace) return false;
  switch (command.type) {
    case 'Move':
    case 'AttackMove':
      return isFreeToWalk(world, unit) && (canMove(unit) || !rejectsOrderUnderCc(unit));
    case 'AttackUnit':
      return isFreeToWalk(world, unit);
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

/** What the item rules call the trinket, beside the inventory slots 0 to 5. */
export const TRINKET_INDEX = 6;

/** Cast slots name items from 6 on; lower numbers are inventory slots themselves. */
export function inventorySlotOf(slot: number): number {
  return slot >= FIRST_ITEM_SLOT ? slot - FIRST_ITEM_SLOT : slot;
}

/** Whether walking may end the unit's cast: in its recovery, from a moment that the skill sets. */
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
  if (!canCast(unit, def.isMobility, def.castableWhileCC, def.canCastWhileSilenced)) return false;
  const channel = unit.channelState;
  return (
    !channel ||
    channel.kind === 'recall' ||
    (channel.kind !== 'teleport' && channel.interruptibleByMove === true)
  );
}

export function isSpellGateOpen(unit: Unit, slot: number): boolean {
  const spellId = unit.spells?.[slot - SKILL_KEYS.length]?.spellId;
  const dash = unit.activeDash;
  switch (spellId) {
    case 's_flash':
      return canFlash(unit) && unit.channelState?.kind !== 'teleport' && dash?.dashFlash !== 'forbid';
    case 's_smite':
      return canSmite(unit);
    case 's_cleanse':
      return canUseCleanseSpell(unit) && !dash;
    default:
      return canUseTacticalSpells(unit) && !dash;
  }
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
