import type { Team } from '#core/model/basics';
import { NAV_DIR_COST, NAV_DIR_DX, NAV_DIR_DY } from '#core/navigation/nav-constants';
import type { NavGrid } from '#core/navigation/nav-grid';
import { blockingFlags } from '#core/navigation/walkability';

export interface CellRouteOptions {
  team: Team;
  small: boolean;
  /** The goal point was checked separately, so its cell may be entered regardless of its flags. */
  isGoalOpen: boolean;
  /** A unit inside a blocked cell may leave it in any direction. */
  isStartBlocked: boolean;
  /** Maximum number of cells to visit. */
  budget: number;
}

const HEAP_CAPACITY = 32768;
const LAST_SEARCH_ID = 4294967294;
/** For each diagonal direction, the bits of the two adjacent straight ones. */
const CORNER_BITS: readonly number[] = [0, 0, 0, 0, 0b0101, 0b1001, 0b0110, 0b1010];

/**
 * A* search over cells. Returns the number of cells after the start, up to the goal or the reachable cell
 * closest to it; 0 if that is the start. The cells themselves are at the start of the grid's `heapNode`
 * until the next search. Among equal costs, cells near the straight line to the goal are preferred. Ties
 * are decided by the order of the heap, so changing it changes the outcome of matches.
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
    // A closed cell can never be reached more cheaply, so a cost of 0 can mark it as closed.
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

    const isStart = cell === startCell;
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
        const cutsCorner = (freeStraights & corners) !== corners;
        // Without another way out, the unit could never leave.
        if (cutsCorner && !(isStart && (isStartBlocked || freeStraights === 0))) continue;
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

/** Gives this search a new stamp, so that the arrays need clearing only once in four billion searches. */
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

/** Minimum cost between two cells without obstacles, in tenths of a cell. */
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
 * Removes the heap's first entry: moves the smaller child up at each level, then inserts the last entry at
 * the bottom and lets it rise. It usually belongs near the bottom, so this needs fewer comparisons than
 * sinking it from the top, with the same result.
 */
function removeFirst(nodes: Int32Array, keys: Int32Array, size: number): number {
  const last = size - 1;
  const node = nodes[last]!;
  const key = keys[last]!;
  let gap = 0;
  let child = 1;
  while (child + 1 < last) {
    // Selects the smaller child by the sign of the difference; a branch would be unpredictable and slower.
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

/** Writes the route into the heap's memory, which is no longer needed. */
function traceBack({ heapNode, parent }: NavGrid, startCell: number, endCell: number): number {
  let index = HEAP_CAPACITY;
  for (let cell = endCell; cell !== startCell; cell = parent[cell]!) heapNode[--index] = cell;
  heapNode.copyWithin(0, index);
  return HEAP_CAPACITY - index;
}
