import { farmPace, LANING_UNTIL_SEC } from '#core/bots/awareness/farm-pace';
import { healthRatio } from '#core/bots/behaviours/toolkit/unit-ratios';
import type { CommanderTurn } from '#core/bots/command/commander-turn';
import { type Member, roleOf } from '#core/bots/command/member-lanes';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import type { Unit } from '#core/model/unit';

/** What a laner must have to set out, and to go on. */
const TO_LEAVE = { pace: 1, health: 0.65, minions: 2 };
const TO_GO_ON = { pace: 0.85 };

/**
 * In the first minutes a trip to a pit costs a laner two waves: it goes when it has farmed well and its wave is gone. A
 * support goes with its carry.
 */
export function isTiedToLane(turn: CommanderTurn, order: MacroOrder, { hero, role, lane }: Member): boolean {
  const { world, now, tactical, profile, commander, situation } = turn;
  if (now >= LANING_UNTIL_SEC || role === 'jungle' || !tactical) return false;
  const laner = role === 'support' ? findCarry(turn) : hero;
  if (!laner || turn.humanAllyIds.has(laner.id) || situation.singleLaneMap) return false;
  const pace = farmPace(world, laner, profile);
  if (commander.getAssignment(laner.id)?.order === order) return pace < TO_GO_ON.pace;
  return (
    pace < TO_LEAVE.pace ||
    healthRatio(laner) < TO_LEAVE.health ||
    tactical.getWave(lane).enemyMinions > TO_LEAVE.minions
  );
}

function findCarry(turn: CommanderTurn): Unit | undefined {
  return turn.situation.aliveAllies.find((ally) => roleOf(turn, ally) === 'bot');
}
