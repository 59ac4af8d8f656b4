import { copyPoint, dist, distSq, isWithin } from '#core/kernel/geometry';
import type { Team, Vec2 } from '#core/model/basics';
import { type CellRouteOptions, findCellRoute } from '#core/navigation/cell-route';
import { gridLineOfSight, isStructureOnSegment } from '#core/navigation/line-of-sight';
import {
  NAV_HERO_CLEARANCE,
  NAV_HERO_STRUCTURE_PAD,
  NAV_PATH_NODE_BUDGET,
  NAV_SMALL_CLEARANCE,
  NAV_SMALL_STRUCTURE_PAD,
} from '#core/navigation/nav-constants';
import type { NavGrid } from '#core/navigation/nav-grid';
import { structuresAround } from '#core/navigation/obstacle-distance';
import type { StructureObstacle } from '#core/navigation/obstacles';
import {
  clampIntoSquare,
  findNearestWalkable,
  isCellBlocked,
  isWalkableAt,
} from '#core/navigation/walkability';

/** Within this distance of the goal, a unit has arrived. */
const ARRIVED_DISTANCE = 10;
/** A goal this close to a structure's centre means the structure itself. */
const ON_STRUCTURE_DISTANCE = 4;
/** Maximum number of cells to visit if the goal cannot be reached anyway. */
const HOPELESS_NODE_BUDGET = 1024;

/**
 * Finds the waypoints from the start (not included) to the goal. Tries the cheapest methods first: no path,
 * a straight line, a turn around one structure, then a search over cells. If the goal cannot be reached,
 * the path ends at the closest possible point. Invalid points give an empty path.
 */
export function findPath(grid: NavGrid, start: Vec2, aim: Vec2, team: Team, small: boolean): Vec2[] {
  if (!Number.isFinite(start.x + start.y + aim.x + aim.y)) return [];
  const goal = settleGoal(grid, start, aim, team, small);
  if (isWithin(start, goal, ARRIVED_DISTANCE)) return [];
  if (gridLineOfSight(grid, start, goal, team, small)) return [goal];
  return detourAroundStructure(grid, start, goal, team, small) ?? searchPath(grid, start, goal, team, small);
}

/** Moves a goal away from the centre of a structure, towards the start, and onto walkable ground. */
function settleGoal(grid: NavGrid, start: Vec2, aim: Vec2, team: Team, small: boolean): Vec2 {
  const structures = structuresAround(grid, aim);
  let goal = aim;
  for (let i = 0; i < structures.length && goal === aim; i++) {
    const { cx, cy } = structures[i]!;
    if (distSq(aim.x, aim.y, cx, cy) >= ON_STRUCTURE_DISTANCE * ON_STRUCTURE_DISTANCE) continue;
    const length = dist(cx, cy, start.x, start.y);
    if (length <= 0.001) break;
    goal = {
      x: cx + ((start.x - cx) / length) * ON_STRUCTURE_DISTANCE,
      y: cy + ((start.y - cy) / length) * ON_STRUCTURE_DISTANCE,
    };
  }
  if (!isWalkableAt(grid, goal, team, small))
    return findNearestWalkable(grid, goal.x, goal.y, team, small, 12);
  return clampIntoSquare(grid, goal.x, goal.y, small ? NAV_SMALL_CLEARANCE : NAV_HERO_CLEARANCE);
}

/** One or two corners around the only structure on the direct way, or null. */
function detourAroundStructure(
  grid: NavGrid,
  start: Vec2,
  goal: Vec2,
  team: Team,
  small: boolean,
): Vec2[] | null {
  const structure = onlyStructureOnSegment(grid, start, goal, small);
  if (!structure) return null;
  const { cx, cy, radius } = structure;
  const reach = radius + (small ? NAV_SMALL_STRUCTURE_PAD : NAV_HERO_STRUCTURE_PAD) + DETOUR_MARGIN;
  const length = dist(start.x, start.y, goal.x, goal.y);
  const dirX = (goal.x - start.x) / length;
  const dirY = (goal.y - start.y) / length;
  // Tries the side first that is shorter because the structure's centre lies on the other side of the line.
  const firstSide = (cx - start.x) * -dirY + (cy - start.y) * dirX >= 0 ? -1 : 1;
  for (let attempt = 0; attempt < 2 * DETOURS.length; attempt++) {
    const side = attempt < DETOURS.length ? firstSide : -firstSide;
    const { corners, way } = DETOURS[attempt % DETOURS.length]!;
    for (let i = 0; i < corners.length; i++) {
      const { along, aside } = corners[i]!;
      way[i]!.x = cx + (dirX * along - dirY * (side * aside)) * reach;
      way[i]!.y = cy + (dirY * along + dirX * (side * aside)) * reach;
    }
    way[corners.length] = goal;
    if (leadsOn(grid, start, way, team, small)) return way.map(copyOfWaypoint);
  }
  return null;
}

const DETOUR_MARGIN = 18;
/**
 * Corner positions relative to the structure's centre, as shares of the distance to keep. The waypoints of
 * each list are tried together.
 */
const DETOURS = [
  [
    { along: -0.58, aside: 1.06 },
    { along: 0.58, aside: 1.06 },
  ],
  [{ along: 0, aside: 1.15 }],
].map((corners) => ({ corners, way: corners.map((): Vec2 => ({ x: 0, y: 0 })) }));

const copyOfWaypoint = (waypoint: Vec2): Vec2 => copyPoint(waypoint);

/**
 * Whether every section is clear and none leads backwards. That can happen beside the structure, or if the
 * goal is just behind it.
 */
function leadsOn(grid: NavGrid, start: Vec2, path: readonly Vec2[], team: Team, small: boolean): boolean {
  let before = start;
  let from = start;
  for (const to of path) {
    if ((to.x - from.x) * (from.x - before.x) + (to.y - from.y) * (from.y - before.y) < 0) return false;
    if (!gridLineOfSight(grid, from, to, team, small)) return false;
    before = from;
    from = to;
  }
  return true;
}

function onlyStructureOnSegment(
  grid: NavGrid,
  start: Vec2,
  goal: Vec2,
  small: boolean,
): StructureObstacle | null {
  let found: StructureObstacle | null = null;
  for (const structure of grid.structureList) {
    if (!isStructureOnSegment(structure, start, goal, small)) continue;
    if (found) return null;
    found = structure;
  }
  return found;
}

/** Both are reused by every search. */
const search: CellRouteOptions = {
  team: 'neutral',
  small: false,
  isGoalOpen: false,
  isStartBlocked: false,
  budget: 0,
};
const probe: Vec2 = { x: 0, y: 0 };

function searchPath(grid: NavGrid, from: Vec2, goal: Vec2, team: Team, small: boolean): Vec2[] {
  const start = isWalkableAt(grid, from, team, small)
    ? from
    : findNearestWalkable(grid, from.x, from.y, team, small, 6);
  const startCell = grid.worldToGridY(start.y) * grid.cols + grid.worldToGridX(start.x);
  const goalCell = grid.worldToGridY(goal.y) * grid.cols + grid.worldToGridX(goal.x);
  if (startCell === goalCell) return [goal];

  const isGoalOpen = isWalkableAt(grid, goal, team, small);
  const isStartBlocked = isCellBlocked(
    grid,
    grid.worldToGridX(start.x),
    grid.worldToGridY(start.y),
    team,
    small,
  );
  const regions = small ? grid.minionCompId : grid.heroCompId;
  const isCutOff =
    grid.ringList.length === 0 &&
    !isStartBlocked &&
    regions[startCell] !== 0 &&
    regions[goalCell] !== 0 &&
    regions[startCell] !== regions[goalCell];
  search.team = team;
  search.small = small;
  search.isGoalOpen = isGoalOpen;
  search.isStartBlocked = isStartBlocked;
  search.budget = !isGoalOpen || isCutOff ? HOPELESS_NODE_BUDGET : NAV_PATH_NODE_BUDGET;
  const length = findCellRoute(grid, startCell, goalCell, search);
  if (length === 0) return isGoalOpen && gridLineOfSight(grid, start, goal, team, small) ? [goal] : [];
  return pullTight(grid, start, length - 1, grid.heapNode[length - 1] === goalCell ? goal : null);
}

/**
 * Removes all cells of the route that can be skipped by walking straight: doubles the distance while the
 * line is clear, then searches between for the last point that is still visible.
 */
function pullTight(grid: NavGrid, start: Vec2, last: number, goal: Vec2 | null): Vec2[] {
  let from = start;
  const path: Vec2[] = [];
  for (let index = 0; index <= last; ) {
    let seen = index;
    let stride = 1;
    while (index + stride <= last && sees(grid, from, index + stride, last, goal)) {
      seen = index + stride;
      stride *= 2;
    }
    let hidden = index + stride;
    if (hidden > last) {
      if (seen < last && sees(grid, from, last, last, goal)) seen = last;
      hidden = last;
    }
    while (seen + 1 < hidden) {
      const middle = Math.floor((seen + hidden) / 2);
      if (sees(grid, from, middle, last, goal)) seen = middle;
      else hidden = middle;
    }
    from = goal && seen === last ? goal : copyPoint(centreOnRoute(grid, seen));
    path.push(from);
    index = seen + 1;
  }
  return path;
}

function sees(grid: NavGrid, from: Vec2, index: number, last: number, goal: Vec2 | null): boolean {
  const to = goal && index === last ? goal : centreOnRoute(grid, index);
  return gridLineOfSight(grid, from, to, search.team, search.small);
}

function centreOnRoute(grid: NavGrid, index: number): Readonly<Vec2> {
  const cell = grid.heapNode[index]!;
  const row = Math.floor(cell / grid.cols);
  probe.x = grid.gridToWorldX(cell - row * grid.cols);
  probe.y = grid.gridToWorldY(row);
  return probe;
}
