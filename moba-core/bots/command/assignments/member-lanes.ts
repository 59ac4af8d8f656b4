import type { CommanderTurn } from '#core/bots/command/commander-turn';
import { getLaneAnchor, pickLaneStructure } from '#core/bots/command/lane-anchors';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import { isWithin } from '#core/kernel/geometry';
import type { LaneId, PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/* Which lane each member plays; used by lane calls and member orders. */

/** A team member that is about to get an order. */
export interface Member {
  hero: Unit;
  role: SeatRole;
  lane: LaneId;
  isHuman: boolean;
  isInSiege: boolean;
}

/** The lane of a role. During a lane swap, the bottom players and the mid laner change places. */
export function laneOfRole(role: SeatRole, singleLaneMap = false, isLaneSwapOn = false): LaneId {
  if (singleLaneMap) return 'mid';
  if (role === 'top') return 'top';
  const isBottomDuo = role === 'bot' || role === 'support';
  if (isBottomDuo) return isLaneSwapOn ? 'mid' : 'bot';
  return isLaneSwapOn && role === 'mid' ? 'bot' : 'mid';
}

export function laneOfMember(
  { world, situation }: CommanderTurn,
  role: SeatRole,
  isLaneSwapOn: boolean,
): LaneId {
  return existingLane(world, laneOfRole(role, situation.singleLaneMap, isLaneSwapOn));
}

/** On maps without a middle lane, its laner plays at the bottom. */
export function existingLane({ map }: World, lane: LaneId): LaneId {
  if (map.lanes[lane].length > 0) return lane;
  return map.lanes.mid.length > 0 ? 'mid' : 'bot';
}

export function roleOf({ roleByUnitId }: CommanderTurn, hero: Unit): SeatRole {
  return roleByUnitId.get(hero.id) ?? 'mid';
}

const SIEGE_RANGE = 2100;

/** Members taking part in a siege are not sent elsewhere. */
export function isInSiege({ situation: s }: CommanderTurn, hero: Unit): boolean {
  return s.siegeWindow && s.siegeTarget !== undefined && isWithin(hero, s.siegeTarget, SIEGE_RANGE);
}

/** The team's living camp nearest to the hero. */
export function nearestOwnCamp(world: World, team: PlayTeam, hero: Unit) {
  const camps = world.jungle.getCampAliveMap();
  let nearest: World['map']['camps'][number] | undefined;
  let leastSq = Number.POSITIVE_INFINITY;
  for (const camp of world.map.camps) {
    if (camp.team !== team || !camps.get(camp.id)?.alive) continue;
    const dx = camp.pos.x - hero.x;
    const dy = camp.pos.y - hero.y;
    if (dx * dx + dy * dy >= leastSq) continue;
    leastSq = dx * dx + dy * dy;
    nearest = camp;
  }
  return nearest;
}

/** Adds the target to the assignment if there is one. */
export function aimAt(assignment: MemberAssignment, target: Unit | undefined): MemberAssignment {
  if (target) assignment.targetStructureId = target.id;
  return assignment;
}

/** A normal laning assignment; the lane's structure may be attacked. */
export function playLane(turn: CommanderTurn, lane: LaneId, urgency: number): MemberAssignment {
  const { world, team, tactical, situation } = turn;
  const anchor = getLaneAnchor(world, team, lane, tactical);
  return aimAt(
    { order: 'LANING', lane, anchor, urgency },
    pickLaneStructure(situation.enemySiegeables, lane),
  );
}
