/*
 * Chooses the spot a retreating hero should head for in order to recall. Own turrets are tried
 * first and the nearest acceptable one sets how far a bush may be, so a bush has to be clearly
 * closer to win. Both kinds of place must pass the same test against enemy turrets, living enemies
 * and the optional threat. If neither is found, the result is a step of limited length towards the
 * own fountain, which does not go through that test. Nothing is stored between calls.
 */
import { FOUNTAIN_RADIUS } from '#core/bots/awareness/lanes/lane-queries';
import { turretSafeDistance } from '#core/bots/turrets/turret-cover';
import { dist, distSq, normalize } from '#core/kernel/geometry';
import { enemyTeam, type PlayTeam, type Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const ENEMY_RADIUS = 1350;
const SAFE_FROM_THREAT = 1150;
const BEYOND_THREAT = 80;

const TURRET_DETOUR = 450;
const BEHIND_TURRET = 340;
const TURRET_RADIUS = 2600;

const BUSH_RADIUS = 1350;
const LONE_BUSH_RADIUS = 1650;
/** A bush is preferred if its distance is below this share of the turret's. */
const BUSH_ADVANTAGE = 0.72;
const BUSH_DETOUR = 260;
const OWN_HALF_SLACK = 150;

const SHORTEST_STEP = 450;
const LONGEST_STEP = 1150;

/** A turret or bush on the way home where the hero can recall; if there is none, a point on the way. */
export function computeRetreatPoint(
  world: World,
  hero: Unit,
  team: PlayTeam,
  enemies: readonly Unit[],
  threat?: Vec2,
): Vec2 {
  const { map, navGrid, allStructures } = world;
  const home = map.fountain[team];
  const abroad = map.fountain[enemyTeam(team)];
  const wayHome = dist(hero.x, hero.y, home.x, home.y);
  const isAcceptable = (x: number, y: number) => isSafePlace(world, hero, team, enemies, threat, x, y);

  let turretPoint: Vec2 | undefined;
  // Starts as the largest allowed distance and shrinks with each accepted turret, so the nearest
  // one remains.
  let turretDistance = TURRET_RADIUS;
  for (const turret of allStructures) {
    if (turret.kind !== 'turret' || !turret.alive || turret.team !== team) continue;
    // A turret may lie at most 450 farther from home than the hero, which keeps the hero from
    // running forward to reach cover.
    if (dist(turret.x, turret.y, home.x, home.y) > wayHome + TURRET_DETOUR) continue;
    const back = normalize(home.x - turret.x, home.y - turret.y);
    const point = navGrid.clampToWalkable(
      turret.x + back.x * BEHIND_TURRET,
      turret.y + back.y * BEHIND_TURRET,
      team,
    );
    const distance = dist(hero.x, hero.y, point.x, point.y);
    if (distance >= turretDistance || !isAcceptable(point.x, point.y)) continue;
    turretPoint = point;
    turretDistance = distance;
  }

  let bushPoint: Vec2 | undefined;
  // With a turret point 1000 away, a bush must be closer than 720; with one 2400 away, the cap of
  // 1350 applies. Without a turret the search reaches 1650.
  let searchRadius = turretPoint ? Math.min(BUSH_RADIUS, BUSH_ADVANTAGE * turretDistance) : LONE_BUSH_RADIUS;
  for (const { center } of map.bushes) {
    const distance = dist(hero.x, hero.y, center.x, center.y);
    if (distance >= searchRadius) continue;
    const toHome = dist(center.x, center.y, home.x, home.y);
    // A bush near the middle is still allowed: at 5000 from home it is rejected once it is less
    // than 4850 from the enemy fountain.
    const isAbroad = dist(center.x, center.y, abroad.x, abroad.y) < toHome - OWN_HALF_SLACK;
    if (isAbroad || toHome > wayHome + BUSH_DETOUR || !isAcceptable(center.x, center.y)) continue;
    const point = navGrid.clampToWalkable(center.x, center.y, team);
    // Clamping can move the point away from the bush centre, so the result is tested again.
    if (!isAcceptable(point.x, point.y)) continue;
    bushPoint = point;
    searchRadius = distance;
  }
  if (bushPoint) return bushPoint;
  if (turretPoint) return turretPoint;

  // The step aims for the edge of the fountain area but stays between 450 and 1150.
  const step = Math.min(LONGEST_STEP, Math.max(SHORTEST_STEP, wayHome - FOUNTAIN_RADIUS));
  const ahead = normalize(home.x - hero.x, home.y - hero.y);
  return navGrid.clampToWalkable(hero.x + ahead.x * step, hero.y + ahead.y * step, team);
}

/**
 * Whether the point is far from enemies and their turrets, and can be reached without passing the threat.
 */
function isSafePlace(
  { allStructures, navGrid }: World,
  hero: Unit,
  team: PlayTeam,
  enemies: readonly Unit[],
  threat: Vec2 | undefined,
  x: number,
  y: number,
): boolean {
  // Turrets and enemies are checked before the threat because they matter even when no threat is
  // given.
  for (const turret of allStructures) {
    if (turret.kind !== 'turret' || !turret.alive || turret.team === team) continue;
    const distance = turretSafeDistance(turret, hero.radius);
    if (distSq(turret.x, turret.y, x, y) <= distance * distance) return false;
  }
  for (const enemy of enemies) {
    if (enemy.alive && distSq(enemy.x, enemy.y, x, y) <= ENEMY_RADIUS * ENEMY_RADIUS) return false;
  }
  if (!threat) return true;
  // A hero 600 from the threat needs a place at least 680 from it; from 1070 on, the requirement
  // stays at 1150. A hero that is already close can therefore still find a place, provided it
  // gains some distance.
  const needed = Math.min(SAFE_FROM_THREAT, dist(hero.x, hero.y, threat.x, threat.y) + BEYOND_THREAT);
  if (dist(x, y, threat.x, threat.y) < needed) return false;
  // With a threat, the straight line from the hero to the place must also be free of walls, since
  // a detour would cost time.
  return !navGrid.raycastWall(hero.x, hero.y, x, y, team, 'none', hero.terrainRadius).hit;
}
