/*
 * Picks single members to walk to a lane and stop an enemy wave there; each choice ends in a
 * `CATCH_WAVE` assignment or undefined. catchWave and catchOwnTowerThreat start such a trip and
 * store a timed hold with the commander, and catchHeldWave reads that hold in later decisions to
 * let the trip go on. All three mark the lane in calls.coveredLanes and pass over lanes already
 * marked, so members asked earlier in a decision limit those asked later.
 */
import { LANES, type LaneWaveState } from '#core/bots/awareness/lanes/lane-waves';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { Member } from '#core/bots/command/assignments/member-lanes';
import { WAVE_HOLD_SEC } from '#core/bots/command/assignments/tower-defenders';
import type { CommanderTurn, CommittedOrder, LaneCalls } from '#core/bots/command/commander-turn';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import { dist, isWithin } from '#core/kernel/geometry';
import type { LaneId, Vec2 } from '#core/model/basics';

/* Members who leave the group to stop an enemy wave. */

const JUNGLER_HOLD_SEC = 4;

/**
 * Within this many map units of the wave's front a member counts as there: it may finish a wave
 * that is no longer urgent, and its hold is renewed.
 */
const AT_WAVE = 1800;

/**
 * A member recently sent to a wave continues, and stays there until it is cleared. Otherwise the member would
 * turn back as soon as it is near enough to count as a guard, again and again.
 */
export function catchHeldWave(
  turn: CommanderTurn,
  committed: CommittedOrder,
  calls: LaneCalls,
  member: Member,
): MemberAssignment | undefined {
  const { tactical, commander, now } = turn;
  const held = commander.memberOrderHold.get(member.hero.id);
  // The hold is over at the very second of `until`. A lane already covered in this decision also
  // ends the trip, so that two members do not walk to one wave.
  if (!held || now >= held.until || calls.coveredLanes.has(held.lane)) return undefined;
  if (!tactical || !mayCatchWaves(committed, calls, member)) return undefined;
  const wave = tactical.getWave(held.lane);
  const tower = wave.threatenedTowerPos;
  const isThere = isWithin(member.hero, frontOf(wave), AT_WAVE);
  const isUrgent = tower !== null || wave.needsJunglerCover || wave.pushDepth <= -0.18;
  // With fewer than two enemy minions the trip ends even if a turret is threatened. At three
  // minions, depth -0.1 and no threat or call for cover, a member 2500 away gives up while one
  // 1000 away goes on.
  if (wave.enemyMinions < 2 || !(isThere || isUrgent)) return undefined;
  if (member.role === 'jungle' && wave.hasAllyLanerNear) return undefined;
  // On the way the old deadline keeps running, so a member that does not arrive in time is
  // released unless it is sent again.
  if (isThere) hold(turn, member, held.lane, WAVE_HOLD_SEC);
  cover(committed, calls, held.lane);
  const anchor = tower ? { x: tower.x, y: tower.y } : frontOf(wave);
  return { order: 'CATCH_WAVE', lane: held.lane, anchor, urgency: 0.88 };
}

/** The first lane that needs help and that the member can take over. */
export function catchWave(
  turn: CommanderTurn,
  committed: CommittedOrder,
  calls: LaneCalls,
  member: Member,
): MemberAssignment | undefined {
  const { tactical, situation: s } = turn;
  const isGroupFight = committed.order === 'GROUP_FIGHT';
  if (!tactical || calls.defenceLanes.length === 0 || !mayCatchWaves(committed, calls, member))
    return undefined;
  // A jungler can start a trip through catchOwnTowerThreat instead. In a group fight, three
  // visible enemies or an own buff keep the others together.
  if (member.role === 'jungle' || (isGroupFight && (s.visibleEnemies.length >= 3 || s.ownBuffed)))
    return undefined;
  for (const lane of calls.defenceLanes) {
    const wave = tactical.getWave(lane);
    if (calls.coveredLanes.has(lane) || wave.unattendedTowerThreat) continue;
    if (lane !== member.lane && !mayTakeOver(turn, committed, member, wave)) continue;
    // Depth alone justifies leaving a group fight, but no other order: -0.25 with four minions is
    // enough, with three it is not.
    const isPushedFar = isGroupFight && wave.pushDepth <= -0.22 && wave.enemyMinions >= 4;
    if (!wave.threatenedTowerPos && !wave.needsJunglerCover && !isPushedFar) return undefined;
    cover(committed, calls, lane);
    hold(turn, member, lane, WAVE_HOLD_SEC);
    return { order: 'CATCH_WAVE', lane, anchor: frontOf(wave), urgency: 0.86 };
  }
  return undefined;
}

function mayCatchWaves({ order }: CommittedOrder, calls: LaneCalls, member: Member): boolean {
  if (member.isHuman || member.isInSiege || !member.hero.alive || member.role === 'support') return false;
  // The budget limits departures from a group fight only. With a budget of 2, the third member is
  // refused.
  return !calls.isBossOrder && !(order === 'GROUP_FIGHT' && calls.sent >= calls.budget);
}

function mayTakeOver(
  turn: CommanderTurn,
  { order }: CommittedOrder,
  member: Member,
  wave: LaneWaveState,
): boolean {
  const { situation: s, now, tactical, world, team } = turn;
  const { hero, lane } = member;
  if (s.tempoSkill < 0.65 || (now < 720 && order === 'LANING')) return false;
  // The assertion holds because catchWave has already returned when there is no tactical map.
  const own = tactical!.getWave(lane);
  // Three minions at the member's own front, if it is near them, come before any other lane.
  if (own.enemyMinions >= 3 && isWithin(hero, frontOf(own), 2200)) return false;
  // A member close to its own fountain may take any lane, however far away the front is.
  return isWithin(hero, frontOf(wave), 5800) || isWithin(hero, world.map.fountain[team], 2400);
}

/** Sends the jungler to the nearest undefended turret, and later to large waves in empty lanes. */
export function catchOwnTowerThreat(
  turn: CommanderTurn,
  calls: LaneCalls,
  member: Member,
): MemberAssignment | undefined {
  const { tactical, situation: s, now } = turn;
  const { hero } = member;
  if (!tactical || s.tempoSkill < 0.28 || now < 145 || healthRatio(hero) < 0.42) return undefined;
  let nearest: LaneWaveState | undefined;
  // Starts as the range limit and shrinks with each find. Waves 3000 and then 2500 away leave the
  // second; one at exactly 3600 is refused.
  let least = 3600;
  for (const lane of LANES) {
    const wave = tactical.getWave(lane);
    const isLoose = wave.needsJunglerCover && now >= 330 && wave.enemyMinions >= 5;
    if (calls.coveredLanes.has(lane) || !(wave.unattendedTowerThreat || isLoose)) continue;
    const { x, y } = wave.threatenedTowerPos ?? frontOf(wave);
    const way = dist(hero.x, hero.y, x, y);
    if (way >= least) continue;
    least = way;
    nearest = wave;
  }
  if (!nearest) return undefined;
  const { lane } = nearest;
  // Marked directly and not through cover(), so the jungler's trip does not use up the budget of a
  // group fight.
  calls.coveredLanes.add(lane);
  hold(turn, member, lane, JUNGLER_HOLD_SEC);
  return { order: 'CATCH_WAVE', lane, anchor: frontOf(nearest), urgency: 0.84 };
}

/**
 * Replaces any earlier hold of the hero. A hold of 4 seconds set at 600 is honoured by
 * catchHeldWave until just before 604.
 */
export function hold(
  { commander, now }: CommanderTurn,
  { hero }: Member,
  lane: LaneId,
  seconds: number,
): void {
  commander.memberOrderHold.set(hero.id, { order: 'CATCH_WAVE', lane, until: now + seconds });
}

export function frontOf({ frontlineX, frontlineY }: LaneWaveState): Vec2 {
  return { x: frontlineX, y: frontlineY };
}

function cover({ order }: CommittedOrder, calls: LaneCalls, lane: LaneId): void {
  calls.coveredLanes.add(lane);
  if (order === 'GROUP_FIGHT') calls.sent++;
}
