import type { Team, Vec2 } from '#core/model/basics';
import { findCellRoute } from '#core/navigation/cell-route';
import { gridLineOfSight, isStructureOnSegment } from '#core/navigation/line-of-sight';
import {
  NAV_HERO_CLEARANCE,
  NAV_HERO_STRUCTURE_PAD,
  NAV_PATH_NODE_BUDGET,
  NAV_SMALL_CLEARANCE,
  NAV_SMALL_STRUCTURE_PAD,
} from '#core/navigation/nav-constants';
import type { NavGrid } from '#core/navigation/nav-grid';
import type { StructureObstacle } from '#core/navigation/obstacles';
import {
  clampIntoSquare,
  findNearestWalkable,
  isCellBlocked,
  isWalkable,
} from '#core/navigation/walkability';

/** Closer to the goal than this, a unit has arrived. */
const ARRIVED_DISTANCE = 10;
/** A goal this close to a structure's centre means the structure itself. */
const ON_STRUCTURE_DISTANCE = 4;
/** Cells that a search may close when the goal cannot be reached anyway. */
const HOPELESS_NODE_BUDGET = 1024;

/**
 * Waypoints from the start (left out) to the goal, cheapest way first: none, a straight line, a turn
 * round one structure, a search over the cells. When the goal cannot be reached, the path ends at the
 * place closest to it. Points that are no numbers give an empty path.
 */
export function findPath(
  grid: NavGrid,
  sx: number,
  sy: number,
  gx: number,
  gy: number,
  team: Team,
  small: boolean,
): Vec2[] {
  if (!Number.isFinite(sx + sy + gx + gy)) return [];
  const goal = settleGoal(grid, sx, sy, gx, gy, team, small);
  const dx = goal.x - sx;
  const dy = goal.y - sy;
  if (dx * dx + dy * dy <= ARRIVED_DISTANCE * ARRIVED_DISTANCE) return [];
  if (gridLineOfSight(grid, sx, sy, goal.x, goal.y, team, small)) return [goal];
  return (
    detourAroundStructure(grid, sx, sy, goal, team, small) ?? searchPath(grid, sx, sy, goal, team, small)
  );
}

/** Moves a goal off the centre of a structure, toward the start, and onto walkable ground. */
function settleGoal(
  grid: NavGrid,
  sx: number,
  sy: number,
  gx: number,
  gy: number,
  team: Team,
  small: boolean,
): Vec2 {
  let x = gx;
  let y = gy;
  for (const { cx, cy } of grid.structureList) {
    const dx = gx - cx;
    const dy = gy - cy;
    if (dx * dx + dy * dy >= ON_STRUCTURE_DISTANCE * ON_STRUCTURE_DISTANCE) continue;
    const length = Math.sqrt((sx - cx) * (sx - cx) + (sy - cy) * (sy - cy));
    if (length > 0.001) {
      x = cx + ((sx - cx) / length) * ON_STRUCTURE_DISTANCE;
      y = cy + ((sy - cy) / length) * ON_STRUCTURE_DISTANCE;
    }
    break;
  }
  if (!isWalkable(grid, x, y, team, small)) return findNearestWalkable(grid, x, y, team, small, 12);
  return clampIntoSquare(grid, x, y, small ? NAV_SMALL_CLEARANCE : NAV_HERO_CLEARANCE);
}

/** One or two corners round the only structure on the straight way, or null. */
function detourAroundStructure(
  grid: NavGrid,
  sx: number,
  sy: number,
  goal: Vec2,
  team: Team,
  small: boolean,
): Vec2[] | null {
  const structure = onlyStructureOnSegment(grid, sx, sy, goal, small);
  if (!structure) return null;
  const { cx, cy, radius } = structure;
  const reach = radius + (small ? NAV_SMALL_STRUCTURE_PAD : NAV_HERO_STRUCTURE_PAD) + 18;
  const length = Math.sqrt((goal.x - sx) * (goal.x - sx) + (goal.y - sy) * (goal.y - sy));
  const dirX = (goal.x - sx) / length;
  const dirY = (goal.y - sy) / length;
  const corner = (along: number, aside: number): Vec2 => ({
    x: cx + (dirX * along - dirY * aside) * reach,
    y: cy + (dirY * along + dirX * aside) * reach,
  });
  // First round the side that the structure's centre does not lean to.
  const leansLeft = (cx - sx) * -dirY + (cy - sy) * dirX >= 0;
  for (const side of leansLeft ? [-1, 1] : [1, -1]) {
    const twoCorners = [corner(-0.58, side * 1.06), corner(0.58, side * 1.06), goal];
    if (leadsOn(grid, sx, sy, twoCorners, team, small)) return twoCorners;
    const oneCorner = [corner(0, side * 1.15), goal];
    if (leadsOn(grid, sx, sy, oneCorner, team, small)) return oneCorner;
  }
  return null;
}

/**
 * Whether every leg is clear and none goes back: next to the structure, or with the goal close behind it,
 * a corner can lie beyond the way that it should open.
 */
function leadsOn(
  grid: NavGrid,
  sx: number,
  sy: number,
  path: readonly Vec2[],
  team: Team,
  small: boolean,
): boolean {
  let fromX = sx;
  let fromY = sy;
  let lastX = 0;
  let lastY = 0;
  for (const { x, y } of path) {
    if ((x - fromX) * lastX + (y - fromY) * lastY < 0) return false;
    if (!gridLineOfSight(grid, fromX, fromY, x, y, team, small)) return false;
    lastX = x - fromX;
    lastY = y - fromY;
    fromX = x;
    fromY = y;
  }
  return true;
}

function onlyStructureOnSegment(
  grid: NavGrid,
  sx: number,
  sy: number,
  goal: Vec2,
  small: boolean,
): StructureObstacle | null {
  let found: StructureObstacle | null = null;
  for (const structure of grid.structureList) {
    if (!isStructureOnSegment(structure, sx, sy, goal.x, goal.y, small)) continue;
    if (found) return null;
    found = structure;
  }
  return found;
}

function searchPath(grid: NavGrid, sx: number, sy: number, goal: Vec2, team: Team, small: boolean): Vec2[] {
  const start = isWalkable(grid, sx, sy, team, small)
    ? { x: sx, y: sy }
    : findNearestWalkable(grid, sx, sy, team, small, 6);
  const startCell = grid.worldToGridY(start.y) * grid.cols + grid.worldToGridX(start.x);
  const goalCell = grid.worldToGridY(goal.y) * grid.cols + grid.worldToGridX(goal.x);
  if (startCell === goalCell) return [goal];

  const isGoalOpen = isWalkable(grid, goal.x, goal.y, team, small);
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
  const budget = !isGoalOpen || isCutOff ? HOPELESS_NODE_BUDGET : NAV_PATH_NODE_BUDGET;
  const route = findCellRoute(grid, startCell, goalCell, { team, small, isGoalOpen, isStartBlocked, budget });
  if (route.length === 0) {
    const canSee = isGoalOpen && gridLineOfSight(grid, start.x, start.y, goal.x, goal.y, team, small);
    return canSee ? [goal] : [];
  }
  return pullTight(grid, start, route, route[route.length - 1] === goalCell ? goal : null, team, small);
}

/**
 * Leaves out every cell of the route that can be walked past in a straight line: doubles the stride
 * while the line is clear, then halves in on the last point that is still in sight.
 */
function pullTight(
  grid: NavGrid,
  start: Vec2,
  route: Int32Array,
  goal: Vec2 | null,
  team: Team,
  small: boolean,
): Vec2[] {
  const last = route.length - 1;
  const pointAt = (index: number): Vec2 => {
    if (goal && index === last) return goal;
    const cell = route[index]!;
    const row = Math.floor(cell / grid.cols);
    return { x: grid.gridToWorldX(cell - row * grid.cols), y: grid.gridToWorldY(row) };
  };
  let from = start;
  const sees = (index: number): boolean => {
    const to = pointAt(index);
    return gridLineOfSight(grid, from.x, from.y, to.x, to.y, team, small);
  };

  const path: Vec2[] = [];
  for (let index = 0; index <= last; ) {
    let seen = index;
    let stride = 1;
    while (index + stride <= last && sees(index + stride)) {
      seen = index + stride;
      stride *= 2;
    }
    let hidden = index + stride;
    if (hidden > last) {
      if (seen < last && sees(last)) seen = last;
      hidden = last;
    }
    while (seen + 1 < hidden) {
      const middle = Math.floor((seen + hidden) / 2);
      if (sees(middle)) seen = middle;
      else hidden = middle;
    }
    from = pointAt(seen);
    path.push(from);
    index = seen + 1;
  }
  return path;
}
