import { canRankUpSkill } from '#core/combat/skill-ranks';
import { accepted, refused } from '#core/content/command-results';
import { buyItem, sellItem, swapItems } from '#core/content/items/shop';
import { undoShopAction } from '#core/content/items/shop-undo';
import { SKILL_KEYS } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { type CommandResult, FIRST_ITEM_SLOT, type UnitCommand } from '#core/model/unit-command';
import { buildShopCtx } from '#core/world/combat-contexts';
import type { MatchWorld } from '#core/world/match-world';
import { castSkillOrder } from '#core/world/orders/cast-orders';
import { buyWardOrder, itemUseOrder } from '#core/world/orders/item-orders';
import {
  attackMoveOrder,
  attackUnitOrder,
  holdOrderAtPlace,
  moveOrder,
  seekHiddenOrder,
  stopOrder,
} from '#core/world/orders/move-orders';
import { findOrderFault } from '#core/world/orders/order-checks';
import { forgetOlderOrders } from '#core/world/orders/order-flush';
import { recallOrder } from '#core/world/orders/recall';
import { castSpellOrder } from '#core/world/orders/spell-orders';

const PING_LIMIT = 6;
const PING_PERIOD_SEC = 10;

/** Handles orders from a player's seat, and tells the bots of valid ones. */
export function applyCommand(world: MatchWorld, playerId: string, command: UnitCommand): CommandResult {
  const hero = world.getHeroByPlayerId(playerId);
  if (!hero) return refused('E_NO_TARGET');
  if (!findOrderFault(command)) world.ai.onHumanCommand(playerId, command, world.timeSec, world);
  return applyUnitCommand(world, hero, command);
}

/**
 * Gives one order to a unit. It is carried out immediately if possible, otherwise buffered or stored as a
 * pending cast.
 */
export function applyUnitCommand(world: MatchWorld, unit: Unit, command: UnitCommand): CommandResult {
  const fault = findOrderFault(command);
  if (fault) return { ...refused('E_BAD_ARG'), message: fault };
  switch (command.type) {
    case 'Activity':
      return accepted();
    case 'Ping':
      return pingOrder(world, unit, command);
    case 'Emote':
      return emoteOrder(world, unit, command.emoteId);
    case 'LevelUp':
      return levelUpOrder(unit, command.slot);

    // Dead heroes can trade, and some items work while dead, so these orders do their own checks.
    case 'Buy':
      return buyItem(unit, command.itemId, buildShopCtx(world), true);
    case 'Sell':
      return sellItem(unit, command.invSlot, buildShopCtx(world));
    case 'Undo':
      return undoOrder(world, unit);
    case 'BuyWard':
      return buyWardOrder(world, unit, command.kind);
    case 'SwapItem':
      return swapItems(unit, command.a, command.b);
    default: {
      const result = directUnit(world, unit, command);
      if (result.ok) forgetOlderOrders(unit, command);
      return result;
    }
  }
}

/** Orders carried out by the unit itself, which may have to wait until it is free. */
function directUnit(world: MatchWorld, unit: Unit, command: UnitCommand): CommandResult {
  if (isAimedAtHidden(world, unit, command)) {
    return command.type === 'AttackUnit' && unit.alive
      ? seekHiddenOrder(world, unit, command)
      : refused('E_NOT_VISIBLE');
  }
  if (command.type === 'UseItem') return itemUseOrder(world, unit, command);
  if (command.type === 'Cast' && command.slot >= FIRST_ITEM_SLOT) return itemUseOrder(world, unit, command);
  if (!unit.alive) return refused('E_DEAD');
  switch (command.type) {
    case 'Move':
      return moveOrder(world, unit, command);
    case 'AttackMove':
      return attackMoveOrder(world, unit, command);
    case 'AttackUnit':
      return attackUnitOrder(world, unit, command);
    case 'Stop':
      return stopOrder(unit);
    case 'Hold':
      return holdOrderAtPlace(unit);
    case 'Recall':
      return recallOrder(world, unit, command);
    case 'Cast':
      return command.slot < SKILL_KEYS.length
        ? castSkillOrder(world, unit, command)
        : castSpellOrder(world, unit, command);
    default:
      return refused('E_BAD_ARG');
  }
}

/** Any order on a hidden unit would give away its place, even that of a skill that only takes the direction. */
function isAimedAtHidden(world: MatchWorld, { team }: Unit, command: UnitCommand): boolean {
  const target = 'targetId' in command && command.targetId ? world.getUnit(command.targetId) : undefined;
  return target?.alive === true && !world.isKnownTarget(team, target);
}

/**
 * Takes back what the trade did to health and mana, and nothing else: what was healed or lost since then remains, and
 * trading to and fro heals nobody.
 */
function undoOrder(world: MatchWorld, unit: Unit): CommandResult {
  // Otherwise it would also take back what an earlier trade of this very tick does.
  if (unit.dirtyStats) world.recalcUnitStats(unit);
  const { hp, mp, stats } = unit;
  const { maxHp, maxMp } = stats;
  const trade = unit.undoStack.at(-1);
  const result = undoShopAction(unit, buildShopCtx(world));
  if (!trade || !result.ok) return result;
  world.recalcUnitStats(unit);
  unit.hp = Math.min(unit.hp, mostAfterUndo(hp, stats.maxHp - maxHp, trade.prevHp - maxHp));
  unit.mp = Math.min(unit.mp, mostAfterUndo(mp, stats.maxMp - maxMp, trade.prevMp - maxMp));
  return result;
}

/** `growth` is what the undo adds to the maximum, `cut` what the trade took from a value above the new maximum. */
function mostAfterUndo(current: number, growth: number, cut: number): number {
  return growth > 0 ? current + Math.max(0, cut) : Math.max(1, current + growth);
}

/** Each unit can send only a few pings within ten seconds. */
function pingOrder(
  world: MatchWorld,
  unit: Unit,
  command: Extract<UnitCommand, { type: 'Ping' }>,
): CommandResult {
  const now = world.timeSec;
  const recent = (world.pingCounters.get(unit.id) ?? []).filter((at) => now - at < PING_PERIOD_SEC);
  if (recent.length >= PING_LIMIT) return refused('E_PING_LIMIT');
  recent.push(now);
  world.pingCounters.set(unit.id, recent);
  const { pingType, x, y, targetId } = command;
  world.events.emit({
    type: 'Ping',
    tick: world.tick,
    timeSec: now,
    senderId: unit.id,
    team: unit.team,
    pingType,
    x,
    y,
    ...(targetId ? { targetId } : undefined),
  });
  return accepted();
}

function emoteOrder(world: MatchWorld, unit: Unit, emoteId: number): CommandResult {
  world.events.emit({
    type: 'Emote',
    tick: world.tick,
    timeSec: world.timeSec,
    senderId: unit.id,
    team: unit.team,
    emoteId,
  });
  return accepted();
}

function levelUpOrder(unit: Unit, slot: number): CommandResult {
  const skill = unit.skills?.[SKILL_KEYS[slot]!];
  if (!skill) return refused('E_BAD_ARG');
  if (unit.skillPoints <= 0) return refused('E_NO_POINTS');
  if (!canRankUpSkill(unit.level, slot, skill.rank, skill.def.maxRank)) return refused('E_STATE');
  skill.rank++;
  unit.skillPoints--;
  unit.dirtyStats = true;
  return accepted();
}
