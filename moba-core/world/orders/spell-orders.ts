import { SUMMONER_SPELL_RUNTIME } from '#core/catalogs/spell-catalog';
import { isCleansableAt } from '#core/combat/crowd-control-effects';
import { ORDER_WAIT_SEC } from '#core/combat/order-buffer';
import { accepted, refused } from '#core/content/command-results';
import { castSummonerSpell } from '#core/content/spells/cast-spell';
import { getSummonerSpellCooldown } from '#core/content/spells/spell-cooldowns';
import { SKILL_KEYS } from '#core/model/basics';
import { mayCastSpell } from '#core/model/cast-permission';
import type { Unit } from '#core/model/unit';
import type { CastCommand, CommandResult, UseItemCommand } from '#core/model/unit-command';
import { buildSpellCtx } from '#core/world/combat-contexts';
import type { MatchWorld } from '#core/world/match-world';
import { forgetWayBack, holdOrder } from '#core/world/orders/order-flush';
import { isSpellGateOpen } from '#core/world/orders/order-gates';
import { getRemainingBlockingCcSec, isInCastReach, queuePendingCast } from '#core/world/orders/pending-casts';

/**
 * Handles an order to use a summoner spell. It can be used during casts. If the target is out of range, the
 * hero walks there first.
 */
export function castSpellOrder(world: MatchWorld, unit: Unit, command: CastCommand): CommandResult {
  const slot = unit.spells?.[command.slot - SKILL_KEYS.length];
  if (!slot) return refused('E_BAD_ARG');
  const { spellId } = slot;
  const isTeleporting = unit.channelState?.kind === 'teleport';
  if (!isSpellGateOpen(unit, command.slot)) {
    const now = world.timeSec;
    const controlledSec = getRemainingBlockingCcSec(unit, now, (state) => mayCastSpell(state, spellId));
    // A hero who arrives by teleport forgets the orders that waited.
    if (isTeleporting || controlledSec > ORDER_WAIT_SEC) return refused('E_STATE');
    // Once a hero has landed again there may be nothing left to cleanse.
    const isInVain =
      spellId === 's_cleanse' && controlledSec > 0 && !isCleansableAt(unit, now + controlledSec);
    return isInVain ? refused('E_STATE') : holdOrder(world, unit, command);
  }
  const spellCtx = buildSpellCtx(world);
  // Ordering a running teleport again can only end it, so nothing is cast.
  const givesUpTeleport = isTeleporting && spellId === 's_tp';
  const from = { x: unit.x, y: unit.y };
  const result = castSummonerSpell(unit, slot, command, spellCtx);
  if (result.code === 'E_OUT_OF_RANGE') {
    const target = command.targetKind === 'unit' ? world.getUnit(command.targetId!) : undefined;
    const range = SUMMONER_SPELL_RUNTIME.get(spellId)?.range;
    if (target && range !== undefined && !isInCastReach(unit, target, range)) {
      queuePendingCast(world, unit, command, target, range);
      return accepted();
    }
  }
  if (result.ok && !givesUpTeleport) {
    // However far the player has aimed, the point of a flash is where the hero lands.
    const aim = spellId === 's_flash' ? { ...command, x: unit.x, y: unit.y } : command;
    reportCast(world, unit, command.slot, spellId, aim);
    if (spellId === 's_flash') {
      forgetWayBack(unit, from, unit);
      world.ai.onObservedHeroCast(world, unit, 'flash', slot.cooldownRemaining);
    }
    if (spellId === 's_tp') {
      world.ai.onObservedHeroCast(world, unit, 'tp', getSummonerSpellCooldown(unit, spellId, spellCtx));
    }
  }
  return result;
}

/** Reports the use of a spell or item; the slot number identifies which. */
export function reportCast(
  world: MatchWorld,
  unit: Unit,
  slot: number,
  skillId: string,
  aim: CastCommand | UseItemCommand,
): void {
  const target = aim.targetId === undefined ? undefined : world.getUnit(aim.targetId);
  world.events.emit({
    type: 'Cast',
    tick: world.tick,
    timeSec: world.timeSec,
    casterId: unit.id,
    slot,
    skillId,
    x: aim.x ?? target?.x,
    y: aim.y ?? target?.y,
    angle: ('angle' in aim ? aim.angle : undefined) ?? unit.facing,
    targetId: target?.id,
  });
}
