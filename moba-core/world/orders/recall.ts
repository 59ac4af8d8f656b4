/*
 * Takes a recall from order to arrival. recallOrder turns away or holds orders that cannot start
 * now, then puts a channel record on the unit whose callbacks decide what follows: completion
 * moves the hero to its fountain, while interruption only reports. Team and empowerment are fixed
 * when the channel starts and handed to completeRecall, so they do not depend on later changes to
 * the unit. Start, interruption and completion are all announced through reportRecall.
 */
import { applyHeal } from '#core/combat/heals-and-shields';
import { clearBufferedCommands, ORDER_WAIT_SEC } from '#core/combat/order-buffer';
import { clearAttackOrders, clearRoute } from '#core/combat/standing-orders';
import { applyBuff } from '#core/content/buffs/apply-buff';
import { accepted, refused } from '#core/content/command-results';
import { RECALL_SEC } from '#core/model/balance-rules';
import type { PlayTeam } from '#core/model/basics';
import { mayRecall } from '#core/model/cast-permission';
import type { RecallEvent } from '#core/model/match-events';
import type { Unit } from '#core/model/unit';
import type { CommandResult, UnitCommand } from '#core/model/unit-command';
import type { MatchWorld } from '#core/world/match-world';
import { breakOffForWalking } from '#core/world/orders/move-orders';
import { holdOrder } from '#core/world/orders/order-flush';
import { isOrderGateOpen } from '#core/world/orders/order-gates';
import { getRemainingBlockingCcSec } from '#core/world/orders/pending-casts';

const EMPOWERED_RECALL_SEC = 4;
const EMPOWERED_RESTORE = 0.5;

/** Starts the recall channel. With the baron's buff it is faster and restores the hero. */
export function recallOrder(world: MatchWorld, unit: Unit, command: UnitCommand): CommandResult {
  if (!world.mode.allowRecall) return refused('E_FORBIDDEN_MODE');
  // Repeating the order during a recall succeeds without touching the channel, so its end time
  // does not move.
  if (unit.channelState?.kind === 'recall') return accepted();
  const controlledSec = getRemainingBlockingCcSec(unit, world.timeSec, mayRecall);
  // Control lasting longer than ORDER_WAIT_SEC is refused at once, while shorter control can still
  // lead to a held order below. Excluding neutral units here also guarantees a team with a
  // fountain.
  if (controlledSec > ORDER_WAIT_SEC || unit.team === 'neutral') return refused('E_STATE');
  if (!isOrderGateOpen(world, unit, command)) return holdOrder(world, unit, command);
  breakOffForWalking(unit);
  // A channel that is still there after breaking off must not be overwritten by the new record.
  if (unit.channelState) return refused('E_STATE');

  clearAttackOrders(unit);
  clearRoute(unit);
  const now = world.timeSec;
  const { team } = unit;
  const isEmpowered = world.jungle.hasBaronBuff(unit, now);
  // A channel started at 100 s with the buff ends at 104 s. Losing the buff on the way does not
  // lengthen it.
  unit.channelState = {
    kind: 'recall',
    startTime: now,
    endTime: now + (isEmpowered ? EMPOWERED_RECALL_SEC : RECALL_SEC),
    interruptibleByMove: true,
    interruptibleByDamage: true,
    onComplete: () => completeRecall(world, unit, team, isEmpowered),
    onInterrupt: () => reportRecall(world, unit, 'interrupted'),
  };
  reportRecall(world, unit, 'start');
  return accepted();
}

function completeRecall(world: MatchWorld, hero: Unit, team: PlayTeam, isEmpowered: boolean): void {
  const fountain = world.map.fountain[team];
  hero.x = fountain.x;
  hero.y = fountain.y;
  hero.vx = 0;
  hero.vy = 0;
  clearRoute(hero);
  clearBufferedCommands(hero);
  hero.autoAttack.targetId = null;
  hero.autoAttack.attackMovePos = null;
  // The buff counts if the hero had it at the start or has it on landing.
  if (isEmpowered || world.jungle.hasBaronBuff(hero, world.timeSec)) restoreAfterRecall(world, hero);
  world.vision.updateUnitSpatialVisionMeta(hero, world.timeSec);
  world.visionDirty = true;
  reportRecall(world, hero, 'complete');
}

function restoreAfterRecall(world: MatchWorld, hero: Unit): void {
  const { timeSec: now, tick, events } = world;
  const { maxHp, maxMp } = hero.stats;
  if (hero.hp < maxHp) {
    applyHeal(hero, hero, EMPOWERED_RESTORE * maxHp, now, { ignoreGrievous: true, events, tick });
  }
  // With 1000 maximum mana, 300 becomes 800 and 700 stops at 1000. Other resources stay as they
  // are.
  if (hero.resourceType === 'mana') hero.mp = Math.min(maxMp, hero.mp + EMPOWERED_RESTORE * maxMp);
  applyBuff(hero, {
    key: 'i_ench_home_ms',
    sourceId: hero.id,
    now,
    duration: 8,
    modifiers: { msPct: 0.5 },
  });
  hero.dirtyStats = true;
}

function reportRecall(
  { events, tick, timeSec }: MatchWorld,
  { id: unitId }: Unit,
  state: RecallEvent['state'],
): void {
  events.emit({ type: 'Recall', tick, timeSec, unitId, state });
}
