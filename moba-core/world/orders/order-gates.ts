/*
 * Decides from a unit's state whether an order can be carried out now or has to wait in the
 * buffer, without changing anything. The order's type, and for casts its slot, leads to the rule
 * for walking, recalling, skills, spells or items. These rules combine the running cast, dash and
 * channel with crowd control and the permissions of the hero model. The flush of the buffer asks
 * again for each waiting order, so an answer holds only for the present moment.
 */
import { getItemDef } from '#core/catalogs/item-catalog';
import { SKILL_KEYS, TIME_SLACK } from '#core/model/basics';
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
import { FIRST_ITEM_SLOT, type UnitCommand } from '#core/model/unit-command';
import type { MatchWorld } from '#core/world/match-world';

// Which orders a unit can carry out now. The others wait.

/** Crowd control that forces the hero to move. */
const CC_MASK_POSSESSED = CC_FLAGS.taunt | CC_FLAGS.charm | CC_FLAGS.fear | CC_FLAGS.suppression;

/** Whether the unit can carry out the order now. */
export function isOrderGateOpen(world: MatchWorld, unit: Unit, command: UnitCommand): boolean {
  // A displacement closes the gate for every order, also for those that a dash would let through.
  if (unit.activeDisplace) return false;
  switch (command.type) {
    case 'Move':
    case 'AttackMove':
      // Where canMove refuses, the walk still passes unless the unit is dead or under one of the
      // possessing effects.
      return isFreeToWalk(world, unit) && (canMove(unit) || !rejectsOrderUnderCc(unit));
    case 'AttackUnit':
      return isFreeToWalk(world, unit);
    case 'Recall':
      return !unit.castState && !unit.activeDash && mayRecall(unit);
    case 'UseItem':
      return isItemGateOpen(unit, inventorySlotOf(command.slot));
    case 'Cast':
      // Item slots must be tested first, since they also exceed the number of skills. With four
      // skills, 8 is inventory slot 2, 5 is the second spell and 3 the last skill.
      if (command.slot >= FIRST_ITEM_SLOT) return isItemGateOpen(unit, inventorySlotOf(command.slot));
      if (command.slot >= SKILL_KEYS.length && unit.spells) return isSpellGateOpen(unit, command.slot);
      if (command.slot < SKILL_KEYS.length && unit.skills) return isSkillGateOpen(world, unit, command.slot);
      return !unit.castState && !unit.activeDash;
    default:
      return !unit.castState && !unit.activeDash;
  }
}

export function rejectsOrderUnderCc(unit: Unit): boolean {
  return !unit.alive || (unit.ccMask & CC_MASK_POSSESSED) !== 0;
}

/** In "Cast" orders, items start at slot 6; smaller numbers are item slots already. */
export function inventorySlotOf(slot: number): number {
  return slot >= FIRST_ITEM_SLOT ? slot - FIRST_ITEM_SLOT : slot;
}

/** Whether a move order can cancel the cast: only during recovery, from a time defined by the skill. */
export function canLeaveCastByWalking(world: MatchWorld, unit: Unit): boolean {
  const cast = unit.castState;
  if (!cast || unit.activeDash) return false;
  // The slack keeps a rounding error in the clock from delaying the walk by a tick.
  return cast.phase === 'recovery' && world.timeSec + TIME_SLACK >= cast.moveCancelableAt;
}

export function isFreeToWalk(world: MatchWorld, unit: Unit): boolean {
  return !unit.activeDash && (!unit.castState || canLeaveCastByWalking(world, unit));
}

function isSkillGateOpen(world: MatchWorld, unit: Unit, slot: number): boolean {
  const key = SKILL_KEYS[slot]!;
  const def = unit.skills![key].def;
  const isDoublecast = unit.doublecastWindowUntil >= world.timeSec - TIME_SLACK;
  if (unit.activeDash && !def.castableWhileDashing && !(isDoublecast && def.doublecastable)) return false;

  const cast = unit.castState;
  if (cast) {
    // During the windup no skill gets through, not even a follow-up of a doublecast.
    if (cast.phase !== 'recovery') return false;
    const isFollowup = isDoublecast && (def.doublecastable || def.doublecastFollowup);
    if (!cast.skillCancelableBy?.includes(key) && !isFollowup) return false;
  }
  if (!mayCastSkill(unit, def)) return false;
  // A Flash that waits for the end of a root would take the windup back.
  if (def.castTime > 0 && !def.flashBufferable && isFlashWaiting(unit)) return false;
  const channel = unit.channelState;
  // A skill may break a recall but never a teleport; other channels give way only if moving could
  // interrupt them.
  return (
    !channel ||
    channel.kind === 'recall' ||
    (channel.kind !== 'teleport' && channel.interruptibleByMove === true)
  );
}

function isFlashWaiting({ bufferedCmds, spells }: Unit): boolean {
  // Slots below the spells give a negative index here, which finds nothing.
  return bufferedCmds.some(
    ({ cmd }) => cmd.type === 'Cast' && spells?.[cmd.slot - SKILL_KEYS.length]?.spellId === 's_flash',
  );
}

export function isSpellGateOpen(unit: Unit, slot: number): boolean {
  const spellId = unit.spells?.[slot - SKILL_KEYS.length]?.spellId;
  if (!mayCastSpell(unit, spellId)) return false;
  const dash = unit.activeDash;
  // Flash may be used in the middle of a dash unless that dash forbids it.
  if (spellId === 's_flash') return unit.channelState?.kind !== 'teleport' && dash?.dashFlash !== 'forbid';
  return spellId === 's_smite' || !dash;
}

function isItemGateOpen(unit: Unit, slot: number): boolean {
  if (unit.castState || unit.activeDash) return false;
  const item = slot === TRINKET_INDEX ? unit.trinket : unit.inventory[slot];
  // An empty slot gives undefined and falls to the default rule; it does not close the gate by
  // itself.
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
