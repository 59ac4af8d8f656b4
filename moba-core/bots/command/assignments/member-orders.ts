/*
 * Gives each roster ally one assignment by trying sources in falling priority: emergencies, calls
 * from bots or people, waves to catch, and last the team's committed order. A source returns
 * undefined to pass the member on, and only `followOrder` must return something, so the chain
 * cannot end empty. Results go into the map shared through `calls`, where earlier entries win.
 * Steps that pick particular members, such as `sendTowerDefenders`, therefore have to write their
 * choice before this loop runs.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { liveNote } from '#core/bots/awareness/team/team-notes';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { orderToGroup } from '#core/bots/command/assignments/group-orders';
import {
  aimAt,
  isInSiege,
  laneOfMember,
  type Member,
  nearestOwnCamp,
  playLane,
  roleOf,
} from '#core/bots/command/assignments/member-lanes';
import { findOpenLaneFor } from '#core/bots/command/assignments/open-lanes';
import { orderToBaronPit, orderToDragon, orderToHerald } from '#core/bots/command/assignments/pit-orders';
import { catchHeldWave, catchOwnTowerThreat, catchWave } from '#core/bots/command/assignments/wave-orders';
import type { CommanderTurn, CommittedOrder, LaneCalls } from '#core/bots/command/commander-turn';
import { getLaneAnchor, pickLaneStructure } from '#core/bots/command/lane-anchors';
import { approachPoint } from '#core/bots/command/situation/siege-targets';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import { findPromise } from '#core/bots/people/pings';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { isWithin } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** Gives an assignment to every member that does not have one yet; stored in `calls.assignments`. */
export function assignMembers(turn: CommanderTurn, committed: CommittedOrder, calls: LaneCalls): void {
  for (const hero of turn.situation.rosterAllies) {
    if (calls.assignments.has(hero.id)) continue;
    const role = roleOf(turn, hero);
    const member = {
      hero,
      role,
      lane: laneOfMember(turn, role, calls.isLaneSwapOn),
      isHuman: turn.humanAllyIds.has(hero.id),
      isInSiege: isInSiege(turn, hero),
    };
    // `??` stops at the first step that returns an assignment. Later steps do not run for that
    // member, so they cannot count it in `calls` for a job it will not do.
    const assignment =
      urgentTask(turn, committed, member) ??
      calledTask(turn, committed, member) ??
      catchHeldWave(turn, committed, calls, member) ??
      catchWave(turn, committed, calls, member) ??
      followOrder(turn, committed, calls, member);
    calls.assignments.set(hero.id, assignment);
  }
}

/** Tasks that take priority over everything else. */
function urgentTask(
  turn: CommanderTurn,
  committed: CommittedOrder,
  member: Member,
): MemberAssignment | undefined {
  const { situation: s } = turn;
  const { order, anchor } = committed;
  const { hero, lane } = member;
  // Tested before the base defenders, so a carrier who is also listed there still goes with the
  // push. Under the two excluded orders the carrier is handled by the checks below like everybody
  // else.
  if (hero === s.pioneerCarrier && order !== 'DEFEND_BASE' && order !== 'BACKDOOR') {
    return aimAt(
      { order: 'GROUP_FIGHT', lane: s.pushLane, anchor: s.groupAnchor, urgency: 0.95 },
      s.siegeTarget,
    );
  }
  if (order === 'DEFEND_BASE') return { order, lane, anchor, urgency: 1 };
  // Only the listed defenders go home; the others keep the team's order. This has to come before
  // the BACKDOOR case, which returns for everyone and would take the defenders along.
  if (s.defenseAnchor && s.baseDefenders.includes(hero)) {
    return { order: 'DEFEND_BASE', lane, anchor: s.defenseAnchor, urgency: 0.96 };
  }
  if (order === 'BACKDOOR') {
    return aimAt(
      { order, lane: s.pushLane, anchor, urgency: 1, fetchesWave: true },
      s.siegeTarget ?? s.enemyNexus,
    );
  }
  return undefined;
}

// ---------------------------------------------------------------- requests of bots and human players

function calledTask(
  turn: CommanderTurn,
  committed: CommittedOrder,
  member: Member,
): MemberAssignment | undefined {
  // The promise comes first and does not receive the team's order, so it holds under whichever
  // order gets this far. The other three look at the order and step back for some of them.
  return (
    keepPromisedSiege(turn, member) ??
    joinBuffRaid(turn, committed.order, member) ??
    joinHumanSiege(turn, committed.order, member) ??
    joinSkirmish(turn, committed.order, member)
  );
}

function keepPromisedSiege(turn: CommanderTurn, { hero }: Member): MemberAssignment | undefined {
  const { world, team, now, situation } = turn;
  const promise = findPromise(world.ai.siegePromises, hero.id, now);
  const target = promise && pickLaneStructure(situation.enemySiegeables, promise.lane);
  // Covers both a missing promise and a promised lane with nothing left to attack; the member then
  // moves on to the next kind of call.
  if (!target) return undefined;
  const anchor = approachPoint(world, team, target);
  return aimAt({ order: 'CROSS_MAP_TRADE', lane: promise.lane, anchor, urgency: 0.9 }, target);
}

/**
 * Covers preparing for a pit as well as fighting at it. Under these orders nobody leaves for a
 * buff raid or a skirmish.
 */
function isObjectiveOrder(order: MacroOrder): boolean {
  switch (order) {
    case 'CONTEST_BARON':
    case 'CONTEST_DRAGON':
    case 'CONTEST_HERALD':
    case 'PREPARE_DRAGON':
    case 'PREPARE_BARON':
      return true;
    default:
      return false;
  }
}

function joinBuffRaid(
  { tactical, now }: CommanderTurn,
  order: MacroOrder,
  { hero, lane }: Member,
): MemberAssignment | undefined {
  const raid = liveNote(tactical?.blackboard.buffRaid, now);
  // Without a live raid the optional chain gives undefined, so this one test rejects both a
  // missing raid and a member who is not on its list.
  if (!raid?.participants.includes(hero.id) || isObjectiveOrder(order)) return undefined;
  if (now < botMemory(hero)._postGankShoveUntil) return undefined;
  return { order: 'INVADE_BUFF', lane, anchor: raid.pos, urgency: 0.88 };
}

/**
 * Farthest distance between a member and the called point at which the member still answers.
 */
const CALL_RANGE = 2800;
const CALLED_STRUCTURE_RANGE = 850;
/**
 * Lowest health ratio for joining a siege or a skirmish; exactly 0.45 is still enough.
 */
const FIT = 0.45;

function joinHumanSiege(
  turn: CommanderTurn,
  order: MacroOrder,
  { hero, lane }: Member,
): MemberAssignment | undefined {
  const { world, team, tactical, now } = turn;
  // Only the two contest orders block a person's call. Members preparing for a monster, or
  // contesting the herald, may still answer it.
  if (!tactical || order === 'CONTEST_BARON' || order === 'CONTEST_DRAGON') return undefined;
  if (!hero.alive || healthRatio(hero) < FIT) return undefined;
  const { humanObjectiveAssist, humanPing } = tactical.blackboard;
  const attacked = humanObjectiveAssist?.kind === 'turret' ? humanObjectiveAssist : undefined;
  const ping = liveNote(humanPing, now);
  const point = attacked ?? (ping?.intent === 'siege' ? ping : undefined);
  if (!point || !isWithin(hero, point, CALL_RANGE)) return undefined;
  // An attacked turret is looked up by its id. A ping names no unit, so it takes the first
  // siegeable structure within 850 of the point, in list order and not by distance.
  const structure =
    (attacked && world.getUnit(attacked.unitId)) ?? firstWithin(turn.situation.enemySiegeables, point);
  // Without a structure the member walks to the point itself. Copying x and y keeps the other
  // fields of the note out of the anchor.
  const anchor = structure ? approachPoint(world, team, structure) : { x: point.x, y: point.y };
  return aimAt({ order: 'GROUP_FIGHT', lane, anchor, urgency: 0.9 }, structure);
}

function firstWithin(structures: readonly Unit[], point: Vec2): Unit | undefined {
  for (const structure of structures)
    if (isWithin(structure, point, CALLED_STRUCTURE_RANGE)) return structure;
  return undefined;
}

function joinSkirmish(turn: CommanderTurn, order: MacroOrder, member: Member): MemberAssignment | undefined {
  const { situation: s, tactical, commander } = turn;
  const { hero, lane } = member;
  const skirmish = tactical?.blackboard.activeSkirmish;
  if (!skirmish || !hero.alive || healthRatio(hero) < FIT) return undefined;
  const { isJungleInvade } = skirmish;
  // While laning, any skirmish passes. Under other orders only a jungle invade does, and only if
  // the own team has no buff and the order is not about a monster. With GROUP_FIGHT, an invade may
  // pass but another skirmish never does.
  if (order !== 'LANING' && !(isJungleInvade && !s.ownBuffed && !isObjectiveOrder(order))) return undefined;
  if (s.tempoSkill < 0.25 && !isJungleInvade) return undefined;
  const wasOnIt = commander.getAssignment(hero.id)?.order === 'JOIN_SKIRMISH';
  // Someone already on the way gets 450 more, so that a small step across the edge does not cancel
  // the trip. A mid laner with a quiet wave joins from 2450 and stays with it up to 2900.
  const radius = joinRadius(turn, member, isJungleInvade) + (wasOnIt ? 450 : 0);
  if (!isWithin(hero, skirmish, radius)) return undefined;
  const anchor = { x: skirmish.x, y: skirmish.y };
  return { order: 'JOIN_SKIRMISH', lane, anchor, urgency: isJungleInvade ? 0.94 : 0.91 };
}

const EARLY_SEC = 600;

/** Members who are clearing minions join only from a short distance. */
function joinRadius(turn: CommanderTurn, member: Member, isJungleInvade: boolean): number {
  const { tactical, now } = turn;
  const { hero, role, lane } = member;
  if (isJungleInvade || role === 'support') return 2750;
  if (role === 'jungle') return now < 300 ? 1950 : 2550;
  // `tactical` is present here, because `joinSkirmish` found the skirmish on its blackboard.
  const wave = tactical!.getWave(lane);
  const front = { x: wave.frontlineX, y: wave.frontlineY };
  const isBusy = wave.enemyMinions >= 3 && isWithin(hero, front, 1150);
  // Before 600 seconds, four enemy minions at a push depth of 0.05 or less allow 900, while three
  // allow 950. From then on the limits are 1150 and 1350.
  if (isBusy && wave.enemyMinions >= 4 && wave.pushDepth <= 0.05) return now < EARLY_SEC ? 900 : 1150;
  if (isBusy) return now < EARLY_SEC ? 950 : 1350;
  return role === 'mid' ? 2450 : 1950;
}

// ---------------------------------------------------------------- the team's order

function followOrder(
  turn: CommanderTurn,
  committed: CommittedOrder,
  calls: LaneCalls,
  member: Member,
): MemberAssignment {
  switch (committed.order) {
    case 'CONTEST_BARON':
    case 'PREPARE_BARON':
      return orderToBaronPit(turn, committed.order, member);
    case 'CONTEST_DRAGON':
    case 'PREPARE_DRAGON':
      return orderToDragon(turn, committed.order, member);
    case 'CONTEST_HERALD':
      return orderToHerald(turn, member);
    case 'CROSS_MAP_TRADE': {
      const { enemySiegeables, siegeTarget } = turn.situation;
      // The trade lane's own structure comes first; the general siege target stands in if that
      // lane has none. Lane and anchor stay those of the committed order.
      const target = pickLaneStructure(enemySiegeables, committed.tradeLane) ?? siegeTarget;
      const { order, tradeLane: lane, anchor } = committed;
      return aimAt({ order, lane, anchor, urgency: 0.84 }, target);
    }
    case 'GROUP_FIGHT':
      return orderToGroup(turn, committed, calls, member);
    default:
      // DEFEND_BASE and BACKDOOR do not get here, since `urgentTask` answers them for every
      // member. Opening assignments, where they exist, go before farming.
      return calls.openingAssignments?.get(member.hero.id) ?? farm(turn, calls, member);
  }
}

function farm(turn: CommanderTurn, calls: LaneCalls, member: Member): MemberAssignment {
  const openLane = findOpenLaneFor(turn, member);
  if (openLane) return playLane(turn, openLane, 0.7);
  // From here on only junglers remain, on maps with several lanes. They look for a threatened
  // turret, then the nearest own camp, and without a camp they stand at their lane's anchor.
  if (member.role !== 'jungle' || turn.situation.singleLaneMap) return playLane(turn, member.lane, 0.55);
  const { world, team, tactical } = turn;
  const threat = catchOwnTowerThreat(turn, calls, member);
  if (threat) return threat;
  const camp = nearestOwnCamp(world, team, member.hero);
  const { lane } = member;
  const anchor = camp ? { x: camp.pos.x, y: camp.pos.y } : getLaneAnchor(world, team, lane, tactical);
  return { order: 'LANING', lane, anchor, urgency: 0.65 };
}
