/*
 * Chooses which ally walks to a turret that a wave is about to reach. Lanes are handled from most
 * to least urgent; for each, `mayDefend` filters the living allies and `defenceCost` ranks those
 * who are left. The choice is written to `calls`, where later steps see the assignment, the
 * covered lane and the count, and to the commander's order hold, which favours the same member in
 * following turns. It has to run before the remaining members get their orders, because anyone who
 * already has an assignment is refused.
 */
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { isInSiege, laneOfRole } from '#core/bots/command/assignments/member-lanes';
import type { CommanderTurn, CommittedOrder, LaneCalls } from '#core/bots/command/commander-turn';
import { dist, isWithin } from '#core/kernel/geometry';
import type { LaneId, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** How long a member keeps walking to a wave it was sent to. */
export const WAVE_HOLD_SEC = 4.5;
/**
 * Turns the wave's distance into time: 1300 from the turret gives 4 seconds.
 */
const MINION_SPEED = 325;

/** A turret that an enemy wave is about to reach. */
interface TowerCall {
  lane: LaneId;
  tower: Vec2;
  crashSec: number;
}

/** Sends the best-placed member to each undefended turret that an enemy wave is about to attack. */
export function sendTowerDefenders(turn: CommanderTurn, committed: CommittedOrder, calls: LaneCalls): void {
  const { tactical } = turn;
  if (!tactical || calls.defenceLanes.length === 0) return;
  if (calls.isBossOrder && !canSpareOne(turn, committed)) return;
  // Sorts the array inside `calls` itself, so whoever reads it afterwards sees the new order.
  sortByUrgency(calls.defenceLanes, tactical);
  // One defender during a fight for a monster, the budget during a group fight, and no limit
  // otherwise.
  const most = calls.isBossOrder
    ? 1
    : committed.order === 'GROUP_FIGHT'
      ? calls.budget
      : Number.POSITIVE_INFINITY;

  for (const lane of calls.defenceLanes) {
    const {
      unattendedTowerThreat,
      threatenedTowerPos: tower,
      frontlineX,
      frontlineY,
    } = tactical.getWave(lane);
    if (!unattendedTowerThreat || !tower) continue;
    // `sent` may already include members counted by other steps. Since the lanes are sorted, the
    // ones dropped here are the less urgent ones.
    if (calls.sent >= most) return;
    // At least 2 seconds are assumed, even when the wave already stands at the turret.
    const way = dist(frontlineX, frontlineY, tower.x, tower.y);
    sendDefender(turn, committed, calls, { lane, tower, crashSec: Math.max(2, way / MINION_SPEED) });
  }
}

/** Whether one member can leave the fight for an epic monster. */
function canSpareOne({ situation: s }: CommanderTurn, { order, turn, pullOff }: CommittedOrder): boolean {
  // `turn` is a field of the committed order here, not the commander's turn.
  if (s.allyAlive < 4 || turn || pullOff) return false;
  if (order === 'CONTEST_DRAGON') {
    const isGreat = s.soulPoint || s.elderAlive;
    return !s.humanAsksDragon && !isGreat && s.dragonHp > 0.55 && s.enemiesAtDragon < 2;
  }
  return !s.humanAsksBaron && !s.humanAsksHerald && s.baronHp > 0.65 && s.enemiesAtBaron < 2;
}

/** Waves with cannons first, then larger ones. Insertion sort, because there are at most three lanes. */
function sortByUrgency(lanes: LaneId[], tactical: TacticalMap): void {
  for (let i = 1; i < lanes.length; i++) {
    // Lanes that are equally urgent do not swap, so they keep the order they came in.
    for (let at = i; at > 0 && isMoreUrgent(tactical, lanes[at]!, lanes[at - 1]!); at--) {
      const lane = lanes[at]!;
      lanes[at] = lanes[at - 1]!;
      lanes[at - 1] = lane;
    }
  }
}

/**
 * Minions count only when cannons are equal: a wave of three with one cannon goes before a wave of
 * eight without.
 */
function isMoreUrgent(tactical: TacticalMap, lane: LaneId, other: LaneId): boolean {
  const a = tactical.getWave(lane);
  const b = tactical.getWave(other);
  return a.enemyCannons === b.enemyCannons
    ? a.enemyMinions > b.enemyMinions
    : a.enemyCannons > b.enemyCannons;
}

function sendDefender(
  turn: CommanderTurn,
  committed: CommittedOrder,
  calls: LaneCalls,
  call: TowerCall,
): void {
  const { commander, now, situation: s } = turn;
  const { lane, tower } = call;
  let chosen: Unit | undefined;
  let backup: Unit | undefined;
  let least = Number.POSITIVE_INFINITY;
  let second = Number.POSITIVE_INFINITY;
  for (const ally of s.aliveAllies) {
    if (!mayDefend(turn, committed, calls, call, ally)) continue;
    const cost = defenceCost(turn, calls, call, ally);
    // Finds the cheapest and the second cheapest in one pass. With costs 2000, 1500 and 1800, the
    // second ally replaces the first, who becomes backup until the third takes that place.
    if (cost < least) {
      backup = chosen;
      second = least;
      chosen = ally;
      least = cost;
    } else if (cost < second) {
      backup = ally;
      second = cost;
    }
  }
  // The lane is not marked as covered, so later steps can still send somebody.
  if (!chosen) {
    reportUnreachable(turn, call);
    return;
  }
  calls.assignments.set(chosen.id, {
    order: 'CATCH_WAVE',
    lane,
    anchor: { x: tower.x, y: tower.y },
    urgency: 0.92,
    taskRole: 'defender',
    expectedEtaSec: tenths(travelTime(chosen, tower)),
    assignedAtSec: now,
    ...(backup && { backupUnitId: backup.id }),
  });
  commander.memberOrderHold.set(chosen.id, { order: 'CATCH_WAVE', lane, until: now + WAVE_HOLD_SEC });
  calls.coveredLanes.add(lane);
  // Counted only under the orders that have a limit.
  if (committed.order === 'GROUP_FIGHT' || calls.isBossOrder) calls.sent++;
}

const FARTHEST = 5600;
/**
 * How long after the wave's arrival a defender may still come. With a crash in 4 seconds, a trip
 * of up to 15.5 seconds is accepted.
 */
const LATE_SEC = 11.5;
/**
 * Someone hit by an enemy hero within the last 3 seconds is not sent farther than 3200.
 */
const HURT = { range: 3200, sec: 3 };

function mayDefend(
  turn: CommanderTurn,
  { order, anchor }: CommittedOrder,
  { assignments, isBossOrder, isLaneSwapOn }: LaneCalls,
  { lane, tower, crashSec }: TowerCall,
  ally: Unit,
): boolean {
  const { situation: s, now, humanAllyIds, roleByUnitId } = turn;
  const role = roleByUnitId.get(ally.id);
  if (!role || role === 'support' || humanAllyIds.has(ally.id) || ally === s.pioneerCarrier) return false;
  if (assignments.has(ally.id) || s.baseDefenders.includes(ally) || healthRatio(ally) < 0.35) return false;

  const way = dist(ally.x, ally.y, tower.x, tower.y);
  if (way > FARTHEST || travelTime(ally, tower) > crashSec + LATE_SEC || isInSiege(turn, ally)) return false;
  if (way > HURT.range && now - ally.lastHeroDamageTakenAt <= HURT.sec) return false;
  // Whoever is within 1650 of the monster fight stays in it.
  if (isBossOrder && (way > 5100 || isWithin(ally, anchor, 1650))) return false;
  // Junglers have no lane of their own, so their answer is final here and the lane rules below are
  // skipped.
  if (role === 'jungle') return !isBossOrder && now >= 145 && way <= 3000 && !order.startsWith('PREPARE_');
  const ownLane = laneOfRole(role, false, isLaneSwapOn);
  return ownLane === lane || mayLeaveLane(turn, ownLane, way, ally);
}

const NEAR_LANE = 2200;

function mayLeaveLane(
  { world, now, tactical }: CommanderTurn,
  ownLane: LaneId,
  way: number,
  ally: Unit,
): boolean {
  if (now < world.mode.dragonFirstSpawnSec && way > 3000) return false;
  const wave = tactical!.getWave(ownLane);
  const front = { x: wave.frontlineX, y: wave.frontlineY };
  // A member near the front of its own wave stays if that wave has three or more enemy minions.
  // The next line also keeps it near a threatened turret of its own lane.
  if (wave.enemyMinions >= 3 && isWithin(ally, front, NEAR_LANE)) return false;
  return !wave.threatenedTowerPos || !isWithin(ally, wave.threatenedTowerPos, NEAR_LANE);
}

/**
 * Cost is distance with bonuses. A laner 3000 away, in its own lane and already sent, costs 800; a
 * jungler 1500 away costs 2400, so the laner keeps the job. Negative values do no harm, as costs
 * are only compared.
 */
function defenceCost(turn: CommanderTurn, calls: LaneCalls, { lane, tower }: TowerCall, ally: Unit): number {
  const { roleByUnitId, commander, now } = turn;
  const role = roleByUnitId.get(ally.id)!;
  const hold = commander.memberOrderHold.get(ally.id);
  let cost = dist(ally.x, ally.y, tower.x, tower.y);
  if (role === 'jungle') cost += 900;
  else if (laneOfRole(role, false, calls.isLaneSwapOn) === lane) cost -= 600;
  // A member already on its way continues.
  if (hold && hold.lane === lane && now < hold.until) cost -= 1600;
  return cost;
}

function travelTime(hero: Unit, { x, y }: Vec2): number {
  // A speed of 0 is replaced by 360, and anything below 300 counts as 300, so the division cannot
  // produce an endless trip.
  return dist(hero.x, hero.y, x, y) / Math.max(300, hero.stats.ms || 360);
}

function reportUnreachable(turn: CommanderTurn, { lane, crashSec }: TowerCall): void {
  const { telemetry, now, team, tactical } = turn;
  if (!telemetry?.enabled) return;
  const { enemyMinions } = tactical!.getWave(lane);
  const data = { lane, waveCrashEtaSec: tenths(crashSec), enemyMinions };
  telemetry.log(now, 'commander', `unattended_tower_unreachable_${lane}`, { team, data });
}

function tenths(value: number): number {
  return Math.round(value * 10) / 10;
}
