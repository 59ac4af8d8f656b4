/*
 * Judges positions for bots: whether a unit stands in a skill's area, where to go to leave turret
 * range, and which of several points is least dangerous. The turret escape makes its own
 * candidates around the turrets and keeps the one with the lowest score, while pickSafestPoint
 * rates candidates that the caller supplies. Both read the team's tactical map for danger and
 * refuse points at the map's border. The minion screen lowers a point's danger and uses one query
 * buffer that all calls share.
 */
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { isPointUnderEnemyTurretUnsafe } from '#core/bots/turrets/turret-cover';
import { dist, distSq, normalize, pointInCone, pointInOrientedRect, rotated } from '#core/kernel/geometry';
import { turretReach, turretReachWithMargin } from '#core/lanes/structures/turret-reach';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { AreaEffect } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Finds safe positions for bots. These functions run for every threat near a bot. */

const ROUND_MARGIN = 22;
const LENGTH_MARGIN = 20;
const CONE_SIDE_MARGIN = 15;

/** Whether the unit is in the area, including a small margin. */
export function isInsideThreatZone(
  { x, y, radius }: Pick<Unit, 'x' | 'y' | 'radius'>,
  zone: AreaEffect,
): boolean {
  const { x: zoneX, y: zoneY, dirX, dirY } = zone;
  // Used by the circle and the ring. An area of radius 250 and a unit of radius 50 give 322.
  const reach = zone.radius + radius + ROUND_MARGIN;
  switch (zone.shape) {
    case 'circle':
      return distSq(x, y, zoneX, zoneY) <= reach * reach;
    case 'ring': {
      // A unit escapes through the middle only if its whole body fits in the hole. Without the
      // lower limit of 0, a negative value would become positive when squared and open a hole that
      // does not exist.
      const hole = Math.max(0, zone.innerRadius - radius);
      const distanceSq = distSq(x, y, zoneX, zoneY);
      return distanceSq <= reach * reach && distanceSq >= hole * hole;
    }
    case 'cone': {
      const range = zone.radius + LENGTH_MARGIN;
      const pad = radius + CONE_SIDE_MARGIN;
      return pointInCone(x, y, zoneX, zoneY, dirX, dirY, range, zone.cosHalfAngle, pad);
    }
    case 'rect': {
      const halfWidth = zone.halfWidth + radius + LENGTH_MARGIN;
      return pointInOrientedRect(x, y, zoneX, zoneY, dirX, dirY, zone.length + LENGTH_MARGIN, halfWidth);
    }
    default:
      return false;
  }
}

// ---------------------------------------------------------------- leaving a turret's range

const ESCAPE_MARGIN = 175;
const ESCAPE_MARGIN_OF_SEVERAL = 250;
const ESCAPE_TURNS = [0, 0.45, -0.45, 0.9, -0.9];
const AT_TURRET = 8;
const PLAIN_ESCAPE = 650;
const BORDER = 80;

/** The point to which a hero should walk to leave the range of one or more turrets. */
export function findTurretEscapePoint(
  world: World,
  team: PlayTeam,
  hero: Unit,
  threateningTurrets: readonly Unit[],
  tactical: TacticalMap,
): Vec2 {
  const { map, navGrid } = world;
  const centre = centroid(threateningTurrets);
  const margin = threateningTurrets.length > 1 ? ESCAPE_MARGIN_OF_SEVERAL : ESCAPE_MARGIN;
  // The list must not be empty, since the first turret sets the reach for all of them. This reach
  // is laid around the centroid, from which each of several turrets may be some way off, hence the
  // larger margin in that case.
  const reach = turretReachWithMargin(threateningTurrets[0]!, hero.radius, margin);
  const { x: fountainX, y: fountainY } = map.fountain[team];
  const home = normalize(fountainX - centre.x, fountainY - centre.y);
  // On top of the centre, the offset is too short to give a useful direction, so the way home
  // replaces it.
  const isAtCentre = distSq(hero.x, hero.y, centre.x, centre.y) <= AT_TURRET * AT_TURRET;
  const away = isAtCentre ? home : normalize(hero.x - centre.x, hero.y - centre.y);
  const blend = normalize(away.x + home.x, away.y + home.y);
  // When the hero stands on the far side of the turrets, away and home nearly cancel out in the
  // blend. The two plain directions at the end still give usable candidates then.
  const directions = [...ESCAPE_TURNS.map((turn) => rotated(blend, turn)), home, away];

  const points = directions.map(({ x, y }) =>
    navGrid.clampToWalkable(centre.x + reach * x, centre.y + reach * y, team),
  );

  let best: Vec2 | undefined;
  let leastScore = Number.POSITIVE_INFINITY;
  for (const point of points) {
    if (isAtBorder(world, point)) continue;
    // How far the point lies homewards, as a share of the reach: 1 straight towards home, 0 to the
    // side, -1 on the far side.
    const progress = ((point.x - centre.x) * home.x + (point.y - centre.y) * home.y) / Math.max(1, reach);
    // Lower is better. A walk of 500 costs 1, so a full share of progress is worth a detour of
    // 900.
    const score =
      turretPenalty(world, team, hero, point) +
      1.4 * tactical.sampleDanger(point.x, point.y) +
      dist(hero.x, hero.y, point.x, point.y) / 500 -
      1.8 * progress;
    if (score >= leastScore) continue;
    best = point;
    leastScore = score;
  }
  if (best) return { x: best.x, y: best.y };
  // Reached only if each candidate lies at the border. The hero then simply walks up to 650
  // towards its fountain.
  const homeward = normalize(fountainX - hero.x, fountainY - hero.y);
  return navGrid.clampToWalkable(
    hero.x + PLAIN_ESCAPE * homeward.x,
    hero.y + PLAIN_ESCAPE * homeward.y,
    team,
  );
}

function centroid(units: readonly Unit[]): Vec2 {
  let x = 0;
  let y = 0;
  for (const unit of units) {
    x += unit.x / units.length;
    y += unit.y / units.length;
  }
  return { x, y };
}

/** Positions this close to the edge of the map are avoided. */
export function isAtBorder({ map }: World, { x, y }: Vec2): boolean {
  return x < BORDER || y < BORDER || x > map.width - BORDER || y > map.height - BORDER;
}

/** Includes all enemy turrets, not only those from which the hero is escaping. */
function turretPenalty({ allStructures }: World, team: PlayTeam, hero: Unit, { x, y }: Vec2): number {
  let penalty = 0;
  for (const turret of allStructures) {
    if (turret.kind !== 'turret' || !turret.alive || turret.team === team) continue;
    const short = turretReach(turret, hero.radius) + 60 - dist(x, y, turret.x, turret.y);
    // The fixed part makes a single turret outweigh the gain from progress, and the other part
    // prefers points nearer to the edge of the range. A point 100 too deep costs 25 + 5 = 30.
    if (short > 0) penalty += 25 + 0.05 * short;
  }
  return penalty;
}

// ---------------------------------------------------------------- positions for dodging

const LEAST_SCREEN = 120;
const MOST_SCREEN = 1250;
/**
 * Reused by each query to avoid new arrays. Only the first entries, up to the returned count,
 * belong to the current query.
 */
const around: Unit[] = [];

/** Whether allied minions stand between the threat and the point. */
export function hasMinionScreen(
  { spatialHash }: World,
  team: PlayTeam,
  x: number,
  y: number,
  threatX: number,
  threatY: number,
): boolean {
  const length = dist(threatX, threatY, x, y);
  // The lower limit also keeps the divisions below from dividing by zero.
  if (length < LEAST_SCREEN || length > MOST_SCREEN) return false;
  const dirX = (x - threatX) / length;
  const dirY = (y - threatY) / length;
  // The circle around the middle covers the whole line and 80 beyond both ends.
  const count = spatialHash.queryRadius((x + threatX) / 2, (y + threatY) / 2, length / 2 + 80, around);
  for (let i = 0; i < count; i++) {
    const unit = around[i]!;
    if (unit.kind !== 'minion' || !unit.alive || unit.team !== team) continue;
    // Position of the minion along the line from the threat, and its distance from that line. With
    // the threat at (2400, 3000), the point at (3200, 3000) and a minion at (2800, 3000), along is
    // 400 of 800 and across is 0, so it screens.
    const along = (unit.x - threatX) * dirX + (unit.y - threatY) * dirY;
    const across = Math.abs((unit.y - threatY) * dirX - (unit.x - threatX) * dirY);
    if (along > 55 && along < length - 40 && across <= unit.radius + 32) return true;
  }
  return false;
}

const TURRET_DANGER = 6;
const SCREEN_SAFETY = 1.35;
const TRAP_DANGER = 4.5;
const TRAP_REACH_SQ = 175 * 175;

/** The walkable point with the least danger; returns the given record, not a copy. */
export function pickSafestPoint<Point extends Vec2>(
  world: World,
  team: PlayTeam,
  tactical: TacticalMap,
  candidates: readonly Point[],
  threat?: Vec2,
): Point | undefined {
  let safest: Point | undefined;
  let leastDanger = Number.POSITIVE_INFINITY;
  for (let i = 0; i < candidates.length; i++) {
    const point = candidates[i]!;
    const { x, y } = point;
    // The number check is needed because comparisons with NaN are false, so such a point would
    // pass the border check.
    if (!Number.isFinite(x) || !Number.isFinite(y) || isAtBorder(world, point)) continue;
    if (!world.navGrid.isWalkable(x, y, team)) continue;
    let danger = tactical.sampleDanger(x, y);
    if (isPointUnderEnemyTurretUnsafe(world, team, x, y)) danger += TURRET_DANGER;
    if (threat && hasMinionScreen(world, team, x, y, threat.x, threat.y)) danger -= SCREEN_SAFETY;
    if (isNearTrap(tactical.blackboard.revealedEnemyTraps, point)) danger += TRAP_DANGER;
    // On a tie, the earlier candidate stays, so the order of the candidates matters.
    if (danger >= leastDanger) continue;
    safest = point;
    leastDanger = danger;
  }
  return safest;
}

function isNearTrap(traps: readonly Vec2[], { x, y }: Vec2): boolean {
  for (const trap of traps) if (distSq(trap.x, trap.y, x, y) <= TRAP_REACH_SQ) return true;
  return false;
}
