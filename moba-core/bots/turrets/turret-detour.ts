import { hasDurableTurretCover } from '#core/bots/turrets/turret-cover';
import { dist, distSq, pointSegmentDistSq } from '#core/kernel/geometry';
import { turretReach, turretThreatRadius } from '#core/lanes/structures/turret-reach';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';
import { NAV_HERO_CLEARANCE } from '#core/navigation/nav-constants';

/**
 * Whether an enemy turret would shoot at a passing hero: it has no other target, and the hero is not in
 * range yet.
 */
function isThreat(world: World, team: PlayTeam, turret: Unit, hero: Unit): boolean {
  if (turret.kind !== 'turret' || !turret.alive || turret.team === team) return false;
  const reach = turretReach(turret, hero.radius);
  return (
    distSq(hero.x, hero.y, turret.x, turret.y) > reach * reach &&
    !hasDurableTurretCover(world, team, turret, hero)
  );
}

const PATH_MARGIN = 35;
/** Only this part of the path is checked, because the situation farther ahead may change. */
const CHECKED_WAY = 3200;

/**
 * The first dangerous turret whose range the hero's path crosses. Runs for every accepted movement order.
 */
export function findTurretOnPath(world: World, team: PlayTeam, hero: Unit): Unit | undefined {
  const { moveWaypoints } = hero;
  const { allStructures } = world;
  let fromX = hero.x;
  let fromY = hero.y;
  let walked = 0;
  for (let i = 0; i < moveWaypoints.length && walked < CHECKED_WAY; i++) {
    const { x, y } = moveWaypoints[i]!;
    for (let k = 0; k < allStructures.length; k++) {
      const turret = allStructures[k]!;
      if (turret.kind !== 'turret' || turret.team === team) continue;
      const reach = turretThreatRadius(turret, hero.radius, PATH_MARGIN);
      if (pointSegmentDistSq(turret.x, turret.y, fromX, fromY, x, y) > reach * reach) continue;
      if (isThreat(world, team, turret, hero)) return turret;
    }
    walked += dist(fromX, fromY, x, y);
    fromX = x;
    fromY = y;
  }
  return undefined;
}

const DETOUR_MARGIN = 70;
const AT_GOAL_SQ = 300 * 300;

/**
 * Corner points of the shortest path that avoids dangerous turrets, or undefined if there is none. For the
 * search, each of these turrets is surrounded by a temporary round wall.
 */
export function findWayAroundTurrets(
  world: World,
  team: PlayTeam,
  hero: Unit,
  goal: Vec2,
): Vec2[] | undefined {
  const { navGrid, allStructures } = world;
  const walls: number[] = [];
  for (const turret of allStructures) {
    if (!isThreat(world, team, turret, hero)) continue;
    // The wall must not include the hero or the destination, even if they are close.
    const radius = Math.min(
      turretThreatRadius(turret, hero.radius, DETOUR_MARGIN),
      dist(hero.x, hero.y, turret.x, turret.y) - 1,
      dist(goal.x, goal.y, turret.x, turret.y) - 1,
    );
    const thickness = radius - NAV_HERO_CLEARANCE;
    if (thickness > 0)
      walls.push(navGrid.addDynamicCircleWall(turret.x, turret.y, 0, thickness, team, false));
  }
  const way = navGrid.findPath(hero.x, hero.y, goal.x, goal.y, team);
  for (const wall of walls) navGrid.removeDynamicObstacle(wall);
  const end = way.at(-1);
  return end && distSq(end.x, end.y, goal.x, goal.y) <= AT_GOAL_SQ ? way : undefined;
}
