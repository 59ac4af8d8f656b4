/*
 * Gives a default laning order to the members that earlier planning left without one. The role
 * decides the lane, and getLaneAnchor turns the lane into a position. Assignments already in the
 * map are left untouched, so this has to run after the more specific calls.
 */
import type { CommanderTurn, CommittedOrder, LaneCalls } from '#core/bots/command/commander-turn';
import { getLaneAnchor } from '#core/bots/command/lane-anchors';
import type { LaneId } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';

/** Gives every member that has none yet its assignment, in `calls.assignments`. */
export function assignMembers(turn: CommanderTurn, _committed: CommittedOrder, calls: LaneCalls): void {
  const { world, team, roleByUnitId, tactical } = turn;
  for (const hero of world.heroes) {
    if (hero.team !== team || calls.assignments.has(hero.id)) continue;
    const lane = laneOfRole(roleByUnitId.get(hero.id) ?? 'mid', turn.situation.singleLaneMap);
    const anchor = getLaneAnchor(world, team, lane, tactical);
    calls.assignments.set(hero.id, { order: 'LANING', lane, anchor, urgency: 0.55 });
  }
}

/**
 * A lane swap exchanges the bottom duo and the mid laner, while top stays. The jungler counts as
 * mid in either case.
 */
export function laneOfRole(role: SeatRole, singleLaneMap = false, isLaneSwapOn = false): LaneId {
  if (singleLaneMap) return 'mid';
  if (role === 'top') return 'top';
  const isBottomDuo = role === 'bot' || role === 'support';
  if (isBottomDuo) return isLaneSwapOn ? 'mid' : 'bot';
  return isLaneSwapOn && role === 'mid' ? 'bot' : 'mid';
}
