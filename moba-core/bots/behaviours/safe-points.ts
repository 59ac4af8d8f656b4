import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { AreaEffect } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Where a bot should not stand, and where to step instead. These run for every threat near a bot. */

/** Whether the unit stands in the area, with a little room to spare. */
export function isInsideThreatZone(_unit: Unit, _zone: AreaEffect): boolean {
  return false;
}

/** Where to walk to get out of the reach of one or more turrets. */
export function findTurretEscapePoint(
  { map }: World,
  team: PlayTeam,
  _hero: Unit,
  _threateningTurrets: readonly Unit[],
  _tactical: TacticalMap,
): Vec2 {
  return map.fountain[team];
}

/** Whether minions of the team stand in the line from the threat to the point. */
export function hasMinionScreen(
  _world: World,
  _team: PlayTeam,
  _x: number,
  _y: number,
  _threatX: number,
  _threatY: number,
): boolean {
  return false;
}

/** The walkable point of least danger; the record given, not a copy. */
export function pickSafestPoint<Point extends Vec2>(
  _world: World,
  _team: PlayTeam,
  _tactical: TacticalMap,
  _candidates: readonly Point[],
  _threat?: Vec2,
): Point | undefined {
  return undefined;
}
