import { LANING_UNTIL_SEC } from '#core/bots/awareness/laning-phase';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { isJunglerAway } from '#core/bots/command/assignments/jungler-duty';
import { type Member, roleOf } from '#core/bots/command/assignments/member-lanes';
import type { CommanderTurn } from '#core/bots/command/commander-turn';
import { getLaneAnchor } from '#core/bots/command/lane-anchors';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { dist, isWithin } from '#core/kernel/geometry';
import type { LaneId } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** What a laner must have to set out. */
const TO_LEAVE = { health: 0.65, minions: 2 };

/**
 * In the first minutes a trip to a pit costs a laner two waves: it goes when its wave is gone, and
 * only with the jungler, for without it the monster leaves a laner too weak for whoever comes. A support goes with its
 * carry.
 */
export function isTiedToLane(turn: CommanderTurn, order: MacroOrder, member: Member): boolean {
  const { now, tactical, commander, situation } = turn;
  const { hero, role, lane } = member;
  if (now >= LANING_UNTIL_SEC || role === 'jungle' || !tactical) return false;
  const laner = role === 'support' ? findCarry(turn) : hero;
  if (!laner || turn.humanAllyIds.has(laner.id) || situation.singleLaneMap) return false;
  if (commander.getAssignment(laner.id)?.order === order) return false;
  return (
    healthRatio(laner) < TO_LEAVE.health ||
    tactical.getWave(lane).enemyMinions > TO_LEAVE.minions ||
    isJunglerAway(turn, order)
  );
}

function findCarry(turn: CommanderTurn): Unit | undefined {
  return turn.situation.aliveAllies.find((ally) => roleOf(turn, ally) === 'bot');
}

const BACK_IN_LANE = 2500;

/** An early laner who stands in for another one goes back to its own lane once that one is there again. */
export function isRelieved(turn: CommanderTurn, member: Member, lane: LaneId): boolean {
  const { now, situation } = turn;
  if (now >= LANING_UNTIL_SEC || member.lane === lane) return false;
  return situation.aliveAllies.some(
    (ally) =>
      roleOf(turn, ally) === lane && ally !== member.hero && isWithin(ally, member.hero, BACK_IN_LANE),
  );
}

/** By then the first creeps fall. */
const FIRST_CREEPS_SEC = 38;

/** Whatever the opening plan is, a laner leaves it in time for its first wave. */
export function isDueInLane({ world, team, now }: CommanderTurn, { hero, role, lane }: Member): boolean {
  if (role === 'jungle' || role === 'support') return false;
  const { x, y } = getLaneAnchor(world, team, lane, undefined);
  const walkSec = dist(hero.x, hero.y, x, y) / Math.max(1, hero.stats.ms);
  return now + walkSec >= world.mode.firstWaveSec + FIRST_CREEPS_SEC;
}
