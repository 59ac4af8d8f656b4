import type { Team } from '#core/model/basics';
import { NAV_DIR_COST, NAV_DIR_DX, NAV_DIR_DY } from '#core/navigation/nav-constants';
import type { NavGrid } from '#core/navigation/nav-grid';
import { blockingFlags } from '#core/navigation/walkability';

export interface CellRouteOptions {
  team: Team;
  small: boolean;
  /** The goal point is walkable, so its cell may be entered whatever its flags say. */
  isGoalOpen: boolean;
  /** A unit that stands in a blocked cell may leave it over any corner. */
  isStartBlocked: boolean;
  /** Most cells to close. */
  budget: number;
}

const HEAP_CAPACITY = 32768;
const LAST_SEARCH_ID = 4294967294;
/** For each diagonal direction, the bits of the two straight ones beside it. */
const CORNER_BITS: readonly number[] = [0, 0, 0, 0, 0b0101, 0b1001, 0b0110, 0b1010];

/**
 * A* over the cells: the cells after the start, up to the goal or else to the cell that came closest
 * to it; none when that is the start. Returns their number; they stand at the front of the grid's `heapNode`
 * until the next search.
 *
 * Keys are whole numbers that prefer, among equals, cells near the straight line to the goal. The
 * order of the heap decides between equal keys, so it is part of what makes two runs alike.
 */
export function findCellRoute(
  grid: NavGrid,
  startCell: number,
  goalCell: number,
  options: CellRouteOptions,
): number {
  const searchId = beginSearch(grid);
  const { cols, rows, cellFlags, gScore, parent, openStamp, heapNode, heapF } = grid;
  const { isGoalOpen, isStartBlocked, budget } = options;
  const blocking = blockingFlags(options.team, options.small);

  const startRow = Math.floor(startCell / cols);
  const startCol = startCell - startRow * cols;
  const goalRow = Math.floor(goalCell / cols);
  const goalCol = goalCell - goalRow * cols;
  const lineX = startCol - goalCol;
  const lineY = startRow - goalRow;

  let bestCell = startCell;
  let bestHeuristic = octileDistance(lineX, lineY);
  gScore[startCell] = 0;
  parent[startCell] = -1;
  openStamp[startCell] = searchId;
  heapNode[0] = startCell;
  heapF[0] = 1001 * bestHeuristic;
  let heapSize = 1;

  for (let closed = 0; heapSize > 0 && closed < budget; ) {
    const cell: number = heapNode[0]!;
    heapSize = removeFirst(heapNode, heapF, heapSize);
    const cost = gScore[cell]!;
    // No way to a closed cell is ever shorter than none, so a cost of 0 keeps it closed.
    if (cost === 0 && closed > 0) continue;
    gScore[cell] = 0;
    closed++;
    if (cell === goalCell) {
      bestCell = cell;
      break;
    }
    const row = Math.floor(cell / cols);
    const col = cell - row * cols;
    const heuristic = octileDistance(col - goalCol, row - goalRow);
    if (heuristic < bestHeuristic) {
      bestHeuristic = heuristic;
      bestCell = cell;
    }

    const cutsCorners = isStartBlocked && cell === startCell;
    let freeStraights = 0;
    for (let direction = 0; direction < 8; direction++) {
      const nextCol = col + NAV_DIR_DX[direction]!;
      const nextRow = row + NAV_DIR_DY[direction]!;
      if (nextCol < 0 || nextRow < 0 || nextCol >= cols || nextRow >= rows) continue;
      const next = nextRow * cols + nextCol;
      const isFree = (cellFlags[next]! & blocking) === 0;
      if (direction < 4 && isFree) freeStraights |= 1 << direction;
      if (!isGoalOpen || next !== goalCell) {
        if (!isFree) continue;
        const corners = CORNER_BITS[direction]!;
        if (!cutsCorners && (freeStraights & corners) !== corners) continue;
      }
      const nextCost = cost + NAV_DIR_COST[direction]!;
      if (openStamp[next] === searchId && nextCost >= gScore[next]!) continue;
      gScore[next] = nextCost;
      parent[next] = cell;
      openStamp[next] = searchId;
      if (heapSize >= HEAP_CAPACITY) continue;
      const toGoalX = nextCol - goalCol;
      const toGoalY = nextRow - goalRow;
      const offLine = Math.min(999, Math.abs(toGoalX * lineY - toGoalY * lineX));
      const key = 1000 * nextCost + 1001 * octileDistance(toGoalX, toGoalY) + offLine;
      heapSize = insert(heapNode, heapF, heapSize, next, key);
    }
  }
  return traceBack(grid, startCell, bestCell);
}

/** Gives this search a stamp of its own, so that nothing needs to be cleared but once in four billion searches. */
function beginSearch(grid: NavGrid): number {
  if (grid.gScore.length === 0) {
    grid.gScore = new Uint32Array(grid.cellCount);
    grid.parent = new Int32Array(grid.cellCount);
    grid.openStamp = new Uint32Array(grid.cellCount);
    grid.heapNode = new Int32Array(HEAP_CAPACITY);
    grid.heapF = new Int32Array(HEAP_CAPACITY);
  }
  grid.searchId++;
  if (grid.searchId >= LAST_SEARCH_ID) {
    grid.openStamp.fill(0);
    grid.searchId = 1;
  }
  return grid.searchId;
}

/** Least cost between two cells of an open grid, in tenths of a cell. */
function octileDistance(dx: number, dy: number): number {
  const absX = Math.abs(dx);
  const absY = Math.abs(dy);
  return 10 * (absX + absY) - 6 * Math.min(absX, absY);
}

function insert(nodes: Int32Array, keys: Int32Array, size: number, node: number, key: number): number {
  let index = size;
  while (index > 0) {
    const above = (index - 1) >> 1;
    if (keys[above]! <= key) break;
    nodes[index] = nodes[above]!;
    keys[index] = keys[above]!;
    index = above;
  }
  nodes[index] = node;
  keys[index] = key;
  return size + 1;
}

/**
 * Fills the gap at the top with the smaller of its two children, down to the bottom, and lets the last
 * entry rise from there. It nearly always belongs near the bottom, so this compares less than letting
 * it sink from the top, and ends in the same order.
 */
function removeFirst(nodes: Int32Array, keys: Int32Array, size: number): number {
  const last = size - 1;
  const node = nodes[last]!;
  const key = keys[last]!;
  let gap = 0;
  let child = 1;
  while (child + 1 < last) {
    // The sign of the difference picks the right child if it is smaller. A branch here would be a coin toss.
    child += (keys[child + 1]! - keys[child]!) >>> 31;
    nodes[gap] = nodes[child]!;
    keys[gap] = keys[child]!;
    gap = child;
    child = 2 * gap + 1;
  }
  if (child < last) {
    nodes[gap] = nodes[child]!;
    keys[gap] = keys[child]!;
    gap = child;
  }
  while (gap > 0) {
    const above = (gap - 1) >> 1;
    if (keys[above]! < key) break;
    nodes[gap] = nodes[above]!;
    keys[gap] = keys[above]!;
    gap = above;
  }
  nodes[gap] = node;
  keys[gap] = key;
  return last;
}

/** Writes the route over the heap, which the finished search no longer needs. */
function traceBack({ heapNode, parent }: NavGrid, startCell: number, endCell: number): number {
  let index = HEAP_CAPACITY;
  for (let cell = endCell; cell !== startCell; cell = parent[cell]!) heapNode[--index] = cell;
  heapNode.copyWithin(0, index);
  return HEAP_CAPACITY - index;
}
