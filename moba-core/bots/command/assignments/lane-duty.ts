import { isLaningPhase } from '#core/bots/awareness/lanes/laning-phase';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { isJunglerAway } from '#core/bots/command/assignments/jungler-duty';
import { type Member, roleOf } from '#core/bots/command/assignments/member-lanes';
import type { CommanderTurn } from '#core/bots/command/commander-turn';
import { getLaneAnchor } from '#core/bots/command/lane-anchors';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { dist, isWithin } from '#core/kernel/geometry';
import type { LaneId } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** Minimum health for a laner to leave its lane, and the number of allied minions that should be there. */
const TO_LEAVE = { health: 0.65, minions: 2 };

/**
 * In the first minutes, a trip to a pit costs a laner two waves. It therefore only goes when its wave is
 * cleared, and together with the jungler, because the monster would weaken it too much. A support goes
 * together with its marksman.
 */
export function isTiedToLane(turn: CommanderTurn, order: MacroOrder, member: Member): boolean {
  const { tactical, commander, situation } = turn;
  const { hero, role, lane } = member;
  if (!isLaningPhase(turn.world) || role === 'jungle' || !tactical) return false;
  const laner = role === 'support' ? findCarry(turn) : hero;
  if (!laner || situation.singleLaneMap) return false;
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

/** In the early game, a laner who covers another lane returns once that lane's own player is back. */
export function isRelieved(turn: CommanderTurn, member: Member, lane: LaneId): boolean {
  const { situation } = turn;
  if (!isLaningPhase(turn.world) || member.lane === lane) return false;
  return situation.aliveAllies.some(
    (ally) =>
      roleOf(turn, ally) === lane && ally !== member.hero && isWithin(ally, member.hero, BACK_IN_LANE),
  );
}

/** Time of the first possible last hits. */
const FIRST_CREEPS_SEC = 38;

/** Laners leave the opening plan in time for their first wave. */
export function isDueInLane({ world, team, now }: CommanderTurn, { hero, role, lane }: Member): boolean {
  if (role === 'jungle' || role === 'support') return false;
  const { x, y } = getLaneAnchor(world, team, lane, undefined);
  const walkSec = dist(hero.x, hero.y, x, y) / Math.max(1, hero.stats.ms);
  return now + walkSec >= world.mode.firstWaveSec + FIRST_CREEPS_SEC;
}
