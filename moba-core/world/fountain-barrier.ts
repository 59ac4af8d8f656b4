import { dist } from '#core/kernel/geometry';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import { PLAY_TEAMS } from '#core/model/basics';
import type { FountainBarrierArc } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';
import { NAV_HERO_CLEARANCE } from '#core/navigation/nav-constants';
import type { MatchWorld } from '#core/world/match-world';

/*
 * At the start of a match, both teams are locked in their fountains. A ring wall blocks each team, and a
 * lock pulls back every hero that spawned inside. Both are removed in the same tick.
 */

const CENTRE = 1e-6;
const SMALLEST_HOLD_RADIUS = 120;

export function raiseFountainBarriers(world: MatchWorld): void {
  for (const team of PLAY_TEAMS) {
    const ring = world.fountainRings[team];
    world.fountainBarrierObstacleIds[team] = world.navGrid.addDynamicCircleWall(
      ring.cx,
      ring.cy,
      ring.innerR,
      ring.thickness,
      team,
      true,
      false,
    );
  }
}

export function isFountainBarrierActive(world: MatchWorld): boolean {
  return world.fountainBarrierDurationSec > 0 && world.timeSec < world.fountainBarrierUnlockSec;
}

/** The full duration until the intro is over, then the remaining time. */
export function getFountainBarrierRemainingSec(world: MatchWorld): number {
  if (world.fountainBarrierDurationSec <= 0) return 0;
  if (world.timeSec < world.openingIntroDurationSec) return world.fountainBarrierDurationSec;
  return Math.max(0, world.fountainBarrierUnlockSec - world.timeSec);
}

export function isUnitFountainBarrierLocked(world: MatchWorld, unit: Unit): boolean {
  return (
    unit.customState._fountainBarrierLocked === true &&
    unit.kind === 'hero' &&
    unit.team !== 'neutral' &&
    isFountainBarrierActive(world)
  );
}

/** Locks a new hero inside its team's ring while the barrier is up. */
export function lockHeroAtFountain(world: MatchWorld, hero: Unit): void {
  if (hero.team === 'neutral' || !isFountainBarrierActive(world)) return;
  const ring = world.fountainRings[hero.team];
  if (dist(ring.cx, ring.cy, hero.x, hero.y) > ring.innerR) return;
  hero.customState._fountainBarrierLocked = true;
  enforceFountainBarrierForUnit(world, hero);
}

/** A hero ordered to leave the ring waits at its edge and continues when the barrier falls. */
export function keepGoalBeyondBarrier(world: MatchWorld, unit: Unit, { x, y }: Readonly<Vec2>): void {
  const { customState } = unit;
  if (customState._goalBeyondBarrier) delete customState._goalBeyondBarrier;
  if (!isUnitFountainBarrierLocked(world, unit)) return;
  const ring = world.fountainRings[unit.team as PlayTeam];
  if (dist(ring.cx, ring.cy, x, y) > ring.innerR) customState._goalBeyondBarrier = { x, y };
}

/** Moves a locked hero back if it got past the ring's inner edge; returns whether it did. */
export function enforceFountainBarrierForUnit(world: MatchWorld, unit: Unit): boolean {
  if (!unit.alive || !isUnitFountainBarrierLocked(world, unit)) return false;
  const ring = world.fountainRings[unit.team as PlayTeam];
  const body = Math.max(unit.terrainRadius, NAV_HERO_CLEARANCE);
  const hold = Math.max(SMALLEST_HOLD_RADIUS, ring.innerR - body - 2);
  if (dist(ring.cx, ring.cy, unit.x, unit.y) <= hold) return false;

  const edge = pulledInside(ring, unit, hold);
  const { navGrid } = world;
  const ground = navGrid.isWalkable(edge.x, edge.y, unit.team)
    ? edge
    : navGrid.clampToWalkable(edge.x, edge.y, unit.team);
  const place = pulledInside(ring, ground, hold);
  unit.x = place.x;
  unit.y = place.y;
  endMotionsAtBarrier(unit, ring, hold);
  return true;
}

/** Removes both walls and all locks when the time is up. */
export function syncFountainBarrierLifecycle(world: MatchWorld): void {
  const walls = world.fountainBarrierObstacleIds;
  if ((walls.blue === null && walls.red === null) || world.timeSec < world.fountainBarrierUnlockSec) return;
  for (const team of PLAY_TEAMS) {
    const id = walls[team];
    if (id === null) continue;
    world.navGrid.removeDynamicObstacle(id);
    walls[team] = null;
  }
  for (const unit of world.units) {
    if (unit.customState._fountainBarrierLocked === undefined) continue;
    delete unit.customState._fountainBarrierLocked;
    const goal = unit.customState._goalBeyondBarrier;
    if (goal) unit.moveWaypoints = [goal];
    delete unit.customState._goalBeyondBarrier;
    unit.pathDirty = true;
  }
}

/** The point itself if inside the radius, otherwise the nearest point on the circle. */
function pulledInside(ring: FountainBarrierArc, point: Readonly<Vec2>, radius: number): Vec2 {
  const distance = dist(ring.cx, ring.cy, point.x, point.y);
  if (distance <= radius || distance <= CENTRE) return { x: point.x, y: point.y };
  const share = radius / distance;
  return { x: ring.cx + (point.x - ring.cx) * share, y: ring.cy + (point.y - ring.cy) * share };
}

/** Dashes and displacements that would leave the ring end at its edge. */
function endMotionsAtBarrier(unit: Unit, ring: FountainBarrierArc, hold: number): void {
  const dash = unit.activeDash;
  if (dash && dist(ring.cx, ring.cy, dash.targetX, dash.targetY) > hold) {
    unit.activeDash = null;
    unit.dirtyStats = true;
    dash.onWallCollide?.({ x: unit.x, y: unit.y });
  }
  const displacement = unit.activeDisplace;
  if (displacement) {
    unit.activeDisplace = null;
    displacement.onWallCollide?.({ x: unit.x, y: unit.y });
  }
}
