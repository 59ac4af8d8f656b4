/*
 * Tells a member where to stand at an epic monster or in a group. Both functions answer with the
 * point they are given, so members given the same point share one position.
 */
import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

export interface ObjectiveSlotAnchor {
  anchor: Vec2;
  /** 0 for none. */
  holdBushId: number;
}

/** Where a member stands around an epic monster. */
export function computeObjectiveSlotAnchor(
  _world: World,
  _role: SeatRole,
  _hero: Unit,
  objectivePoint: Vec2,
  _zoner: boolean,
  _order: MacroOrder,
  _enemyTeam: PlayTeam,
  _visibleEnemies: readonly Unit[],
  _tacticalMap: TacticalMap | undefined,
): ObjectiveSlotAnchor {
  // The anchor is the caller's own object and not a copy, so a later change to either shows in
  // both.
  return { anchor: objectivePoint, holdBushId: 0 };
}

/** Where a member stands when the team groups. */
export function computeGroupFormationAnchor(
  _world: World,
  _role: SeatRole,
  _hero: Unit,
  groupAnchor: Vec2,
  _enemyTeam: PlayTeam,
  _siegeTarget: Unit | undefined,
  _singleLaneMap: boolean,
): Vec2 {
  return groupAnchor;
}
