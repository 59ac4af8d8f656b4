import type { Polygon } from '#core/kernel/geometry';
import { pointInPolygon } from '#core/kernel/geometry';
import { isFullClassicMap } from '#core/map/layout-geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapVariant, MapWall } from '#core/model/map-layout';
import type { EdgeMeasurement } from '#core/navigation/edge-distances';
import { EDGE_STRIDE, measureEdgeDistances } from '#core/navigation/edge-distances';
import {
  NAV_BOUNDARY_EDGE_PAD,
  NAV_CELL_HERO_BLOCKED,
  NAV_CELL_OUTSIDE,
  NAV_CELL_SIZE,
  NAV_CELL_SMALL_BLOCKED,
  NAV_CELL_THICK,
  NAV_CELL_THIN,
  NAV_CELL_WALL,
  NAV_HERO_CLEARANCE,
  NAV_SMALL_CLEARANCE,
  NAV_WALL_BUCKET_SIZE,
} from '#core/navigation/nav-constants';
import { surveyFromAfar } from '#core/navigation/spot-survey';

/** The static terrain of a map, prepared for movement queries. Never changes afterwards. */
export interface TerrainBake {
  /** `NAV_CELL_...` bits of each cell. */
  readonly staticGrid: Uint8Array;
  /**
   * Signed distance from each cell's centre to the nearest wall or playable edge, rounded; negative inside.
   * Values above 148 are only lower limits.
   */
  readonly wallSdf: Int16Array;
  /** Min x, min y, max x, max y of each wall. */
  readonly wallAabbs: Float32Array;
  /** Where each wall's edges start in `wallEdges`, and how many it has (none with fewer than 3 corners). */
  readonly wallEdgeOffset: Int32Array;
  readonly wallEdgeCount: Int32Array;
  /** Start x, start y, delta x, delta y and squared length of every wall edge, then of every boundary edge. */
  readonly wallEdges: Float64Array;
  /** Where the boundary's edges start in `wallEdges`; edge i runs from corner i to the next. */
  readonly outerEdgeOffset: number;
  readonly wallBucketCols: number;
  readonly wallBucketRows: number;
  /** For each bucket, the walls near it, ascending. */
  readonly wallBuckets: readonly Uint16Array[];
  /** For each bucket, the boundary edges near it. */
  readonly outerEdgeBuckets: readonly Uint16Array[] | null;
  /** For each row of buckets, the boundary edges that reach into it. */
  readonly outerYBands: readonly Uint16Array[] | null;
  /**
   * Offsets in `wallEdges` of the edges that may be within a hero's clearance of some point of a cell.
   * Those of cell i are in `cellEdges` from `cellEdgeStart[i]` up to `cellEdgeStart[i + 1]`.
   */
  readonly cellEdgeStart: Int32Array;
  readonly cellEdges: Int32Array;
  /** Where in each cell units can stand; see `surveySpots`. Each grid continues on its own copy. */
  readonly heroSpots: Int32Array;
  readonly smallSpots: Int32Array;
  /** Connected region of each cell, 0 for blocked cells, and the largest region. */
  readonly heroCompId: Uint16Array;
  readonly minionCompId: Uint16Array;
  readonly mainHeroComp: number;
  readonly mainMinionComp: number;
  /** All zero: the obstacle counts of a grid without obstacles. */
  readonly noObstacles: Uint8Array;
}

export interface TerrainSource {
  readonly width: number;
  readonly height: number;
  readonly cols: number;
  readonly rows: number;
  readonly cellCount: number;
  readonly outerWallInset: number;
  readonly outerBoundary: Polygon | null;
  readonly walls: readonly MapWall[];
}

const WALL_BUCKET_PAD = 200;
/** Distance around a wall within which cells are measured. */
const BAKE_REACH = NAV_HERO_CLEARANCE + 100;
const MAX_STORED_DISTANCE = 32000;
/** All regions beyond this number share it. */
const LAST_LABEL = 65535;
/** A point of a cell lies at most half a diagonal, 35.4, from its centre. */
const CELL_EDGE_REACH = NAV_HERO_CLEARANCE + 35.5;

export function outerWallInsetOf(variant: MapVariant, hasBoundary: boolean): number {
  if (hasBoundary) return 10;
  return isFullClassicMap({ variant }) ? 215 : 35;
}

export function bakeTerrain(map: TerrainSource): TerrainBake {
  const edges = listEdges(map);
  const buckets = fillBuckets(map);
  const measurement: EdgeMeasurement = {
    edges: edges.wallEdges,
    cols: map.cols,
    distances: new Float64Array(map.cellCount),
    nearPairs: [],
    nearReach: CELL_EDGE_REACH,
  };
  const cells: CellLayers = {
    staticGrid: new Uint8Array(map.cellCount),
    wallSdf: new Int16Array(map.cellCount),
  };
  bakePlayableEdge(map, edges, buckets, measurement, cells);
  map.walls.forEach((wall, index) => {
    if (wall.polygon.length >= 3) bakeWall(map, wall, edges.wallEdgeOffset[index]!, measurement, cells);
  });
  const hero = labelRegions(map, cells.staticGrid, NAV_CELL_HERO_BLOCKED);
  const minion = labelRegions(map, cells.staticGrid, NAV_CELL_SMALL_BLOCKED);
  return {
    ...cells,
    ...edges,
    ...buckets,
    ...listCellEdges(map.cellCount, measurement.nearPairs),
    heroSpots: surveyFromAfar(cells.wallSdf, false),
    smallSpots: surveyFromAfar(cells.wallSdf, true),
    heroCompId: hero.labels,
    mainHeroComp: hero.main,
    minionCompId: minion.labels,
    mainMinionComp: minion.main,
    noObstacles: new Uint8Array(map.cellCount),
  };
}

type CellLayers = Pick<TerrainBake, 'staticGrid' | 'wallSdf'>;
type EdgeTable = Pick<
  TerrainBake,
  'wallAabbs' | 'wallEdgeOffset' | 'wallEdgeCount' | 'wallEdges' | 'outerEdgeOffset'
>;

function listEdges({ walls, outerBoundary }: TerrainSource): EdgeTable {
  const wallAabbs = new Float32Array(walls.length * 4);
  const wallEdgeOffset = new Int32Array(walls.length);
  const wallEdgeCount = new Int32Array(walls.length);
  let outerEdgeOffset = 0;
  walls.forEach(({ polygon }, wall) => {
    wallAabbs.set(boxOf(polygon), wall * 4);
    wallEdgeOffset[wall] = outerEdgeOffset;
    wallEdgeCount[wall] = polygon.length >= 3 ? polygon.length : 0;
    outerEdgeOffset += wallEdgeCount[wall]! * EDGE_STRIDE;
  });
  const wallEdges = new Float64Array(outerEdgeOffset + (outerBoundary?.length ?? 0) * EDGE_STRIDE);
  walls.forEach(({ polygon }, wall) => {
    for (let i = 0; i < wallEdgeCount[wall]!; i++) {
      const from = polygon[i === 0 ? polygon.length - 1 : i - 1]!;
      writeEdge(wallEdges, wallEdgeOffset[wall]! + i * EDGE_STRIDE, from, polygon[i]!);
    }
  });
  outerBoundary?.forEach((from, i) => {
    const to = outerBoundary[(i + 1) % outerBoundary.length]!;
    writeEdge(wallEdges, outerEdgeOffset + i * EDGE_STRIDE, from, to);
  });
  return { wallAabbs, wallEdgeOffset, wallEdgeCount, wallEdges, outerEdgeOffset };
}

function writeEdge(edges: Float64Array, offset: number, from: Vec2, to: Vec2): void {
  const dx = to.x - from.x;
  const dy = to.y - from.y;
  edges[offset] = from.x;
  edges[offset + 1] = from.y;
  edges[offset + 2] = dx;
  edges[offset + 3] = dy;
  edges[offset + 4] = dx * dx + dy * dy;
}

type Box = [minX: number, minY: number, maxX: number, maxY: number];

function boxOf(polygon: Polygon): Box {
  const box: Box = [
    Number.POSITIVE_INFINITY,
    Number.POSITIVE_INFINITY,
    Number.NEGATIVE_INFINITY,
    Number.NEGATIVE_INFINITY,
  ];
  for (const { x, y } of polygon) {
    box[0] = Math.min(box[0], x);
    box[1] = Math.min(box[1], y);
    box[2] = Math.max(box[2], x);
    box[3] = Math.max(box[3], y);
  }
  return box;
}

type Buckets = Pick<
  TerrainBake,
  'wallBucketCols' | 'wallBucketRows' | 'wallBuckets' | 'outerEdgeBuckets' | 'outerYBands'
>;

function fillBuckets({ width, height, walls, outerBoundary }: TerrainSource): Buckets {
  const wallBucketCols = Math.ceil(width / NAV_WALL_BUCKET_SIZE);
  const wallBucketRows = Math.ceil(height / NAV_WALL_BUCKET_SIZE);
  const bucketOf = (coordinate: number, count: number): number =>
    Math.max(0, Math.min(count - 1, Math.floor(coordinate / NAV_WALL_BUCKET_SIZE)));
  const addToBuckets = (buckets: number[][], item: number, box: Box, pad: number): void => {
    const lastRow = bucketOf(box[3] + pad, wallBucketRows);
    const lastCol = bucketOf(box[2] + pad, wallBucketCols);
    for (let row = bucketOf(box[1] - pad, wallBucketRows); row <= lastRow; row++) {
      for (let col = bucketOf(box[0] - pad, wallBucketCols); col <= lastCol; col++) {
        buckets[row * wallBucketCols + col]!.push(item);
      }
    }
  };
  const emptyLists = (count: number): number[][] => Array.from({ length: count }, () => []);
  const packed = (lists: number[][]): Uint16Array[] => lists.map((list) => Uint16Array.from(list));

  const wallLists = emptyLists(wallBucketCols * wallBucketRows);
  walls.forEach(({ polygon }, wall) => {
    if (polygon.length > 0) addToBuckets(wallLists, wall, boxOf(polygon), WALL_BUCKET_PAD);
  });
  const common = { wallBucketCols, wallBucketRows, wallBuckets: packed(wallLists) };
  if (!outerBoundary) return { ...common, outerEdgeBuckets: null, outerYBands: null };

  const edgeLists = emptyLists(wallBucketCols * wallBucketRows);
  const bandLists = emptyLists(wallBucketRows);
  outerBoundary.forEach((from, edge) => {
    const box = boxOf([from, outerBoundary[(edge + 1) % outerBoundary.length]!]);
    addToBuckets(edgeLists, edge, box, NAV_BOUNDARY_EDGE_PAD);
    const lastBand = bucketOf(box[3], wallBucketRows);
    for (let band = bucketOf(box[1], wallBucketRows); band <= lastBand; band++) bandLists[band]!.push(edge);
  });
  return { ...common, outerEdgeBuckets: packed(edgeLists), outerYBands: packed(bandLists) };
}

function bakePlayableEdge(
  map: TerrainSource,
  edges: EdgeTable,
  buckets: Buckets,
  measurement: EdgeMeasurement,
  { staticGrid, wallSdf }: CellLayers,
): void {
  const { width, height, cols, rows, outerWallInset: inset, outerBoundary } = map;
  if (outerBoundary) measureBoundary(map, edges, buckets, measurement);
  const inside = new Uint8Array(cols);
  for (let row = 0; row < rows; row++) {
    const cy = centreOf(row);
    if (outerBoundary) markInside(outerBoundary, cy, cols - 1, inside);
    for (let col = 0; col < cols; col++) {
      const cell = row * cols + col;
      const cx = centreOf(col);
      let distance = Math.min(cx - inset, width - inset - cx, cy - inset, height - inset - cy);
      if (outerBoundary) {
        const edgeDistance = measurement.distances[cell]!;
        if (inside[col] === 1) {
          distance = Math.min(distance, edgeDistance);
        } else {
          distance = Math.min(distance, -edgeDistance);
          staticGrid[cell] = NAV_CELL_OUTSIDE;
        }
      }
      wallSdf[cell] = storedDistance(distance);
      if (distance <= 0) staticGrid[cell]! |= NAV_CELL_WALL;
      if (distance < NAV_SMALL_CLEARANCE) staticGrid[cell]! |= NAV_CELL_SMALL_BLOCKED;
      if (distance < NAV_HERO_CLEARANCE) staticGrid[cell]! |= NAV_CELL_HERO_BLOCKED | NAV_CELL_THICK;
    }
  }
}

/** Distance of every cell to nearby boundary edges, or just "far away" if there are none. */
function measureBoundary(
  map: TerrainSource,
  { outerEdgeOffset }: EdgeTable,
  { wallBucketCols, wallBucketRows, outerEdgeBuckets }: Buckets,
  measurement: EdgeMeasurement,
): void {
  const boundary = map.outerBoundary!;
  const cellsPerBucket = NAV_WALL_BUCKET_SIZE / NAV_CELL_SIZE;
  for (let row = 0; row < wallBucketRows; row++) {
    for (let col = 0; col < wallBucketCols; col++) {
      const area = {
        firstCol: col * cellsPerBucket,
        firstRow: row * cellsPerBucket,
        lastCol: Math.min(map.cols, (col + 1) * cellsPerBucket) - 1,
        lastRow: Math.min(map.rows, (row + 1) * cellsPerBucket) - 1,
      };
      let near: ArrayLike<number> = outerEdgeBuckets![row * wallBucketCols + col]!;
      if (near.length === 0) {
        // Without edges nearby, the whole square is on one side of the boundary.
        if (pointInPolygon(centreOf(area.firstCol), centreOf(area.firstRow), boundary)) {
          for (let r = area.firstRow; r <= area.lastRow; r++) {
            const start = r * map.cols;
            const end = start + area.lastCol + 1;
            measurement.distances.fill(NAV_BOUNDARY_EDGE_PAD, start + area.firstCol, end);
          }
          continue;
        }
        near = boundary.map((_, edge) => edge);
      }
      const offsets = Array.from(near, (edge) => outerEdgeOffset + edge * EDGE_STRIDE);
      measureEdgeDistances(measurement, offsets, area);
    }
  }
}

function bakeWall(
  map: TerrainSource,
  { polygon, thin }: MapWall,
  edgeOffset: number,
  measurement: EdgeMeasurement,
  { staticGrid, wallSdf }: CellLayers,
): void {
  const { cols, rows } = map;
  const [minX, minY, maxX, maxY] = boxOf(polygon);
  const area = {
    firstCol: cellOf(minX - BAKE_REACH, cols),
    firstRow: cellOf(minY - BAKE_REACH, rows),
    lastCol: cellOf(maxX + BAKE_REACH, cols),
    lastRow: cellOf(maxY + BAKE_REACH, rows),
  };
  // Only the nearest obstacle of a cell is stored, so walls farther away than the current ones do not
  // matter.
  let farthest = 0;
  for (let row = area.firstRow; row <= area.lastRow; row++) {
    for (let col = area.firstCol; col <= area.lastCol; col++) {
      farthest = Math.max(farthest, wallSdf[row * cols + col]!);
    }
  }
  const offsets = polygon.map((_, edge) => edgeOffset + edge * EDGE_STRIDE);
  measureEdgeDistances(measurement, offsets, area, farthest);

  const insideRow = new Uint8Array(cols);
  for (let row = area.firstRow; row <= area.lastRow; row++) {
    markInside(polygon, centreOf(row), area.lastCol, insideRow);
    for (let col = area.firstCol; col <= area.lastCol; col++) {
      const cell = row * cols + col;
      const inside = insideRow[col] === 1;
      const distance = inside ? -measurement.distances[cell]! : measurement.distances[cell]!;
      if (distance < wallSdf[cell]!) wallSdf[cell] = storedDistance(distance);
      if (distance >= NAV_HERO_CLEARANCE) continue;

      let flags = staticGrid[cell]! | NAV_CELL_HERO_BLOCKED;
      if (inside) flags |= NAV_CELL_WALL;
      if (inside || distance < NAV_SMALL_CLEARANCE) flags |= NAV_CELL_SMALL_BLOCKED;
      if (!thin) flags = (flags | NAV_CELL_THICK) & ~NAV_CELL_THIN;
      else if ((flags & NAV_CELL_THICK) === 0) flags |= NAV_CELL_THIN;
      staticGrid[cell] = flags;
    }
  }
}

/** Marks the columns, up to `lastCol`, whose centres on the horizontal line lie inside the outline. */
function markInside(polygon: Polygon, y: number, lastCol: number, inside: Uint8Array): void {
  inside.fill(0);
  let from = polygon[polygon.length - 1]!;
  for (let i = 0; i < polygon.length; i++) {
    const to = polygon[i]!;
    if (to.y > y !== from.y > y) {
      // Each crossing toggles all centres to its left, so it is recorded at the last of them.
      const x = ((from.x - to.x) * (y - to.y)) / (from.y - to.y) + to.x;
      const turned = Math.ceil(x / NAV_CELL_SIZE - 0.5) - 1;
      if (turned >= 0) inside[Math.min(turned, lastCol)]! ^= 1;
    }
    from = to;
  }
  for (let col = lastCol - 1; col >= 0; col--) inside[col]! ^= inside[col + 1]!;
}

function listCellEdges(
  cellCount: number,
  pairs: readonly number[],
): Pick<TerrainBake, 'cellEdgeStart' | 'cellEdges'> {
  const cellEdgeStart = new Int32Array(cellCount + 1);
  for (let i = 0; i < pairs.length; i += 2) cellEdgeStart[pairs[i]! + 1]!++;
  for (let cell = 0; cell < cellCount; cell++) cellEdgeStart[cell + 1]! += cellEdgeStart[cell]!;
  const next = cellEdgeStart.slice();
  const cellEdges = new Int32Array(pairs.length / 2);
  for (let i = 0; i < pairs.length; i += 2) cellEdges[next[pairs[i]!]!++] = pairs[i + 1]!;
  return { cellEdgeStart, cellEdges };
}

/**
 * Numbers the connected regions of cells without the flag, in the order of their first cells. Diagonal
 * steps require both adjacent cells to be free, so it is enough to look at straight neighbours: runs of
 * free cells that touch runs in the row above.
 */
function labelRegions(
  { cols, rows, cellCount }: TerrainSource,
  staticGrid: Uint8Array,
  blockedFlag: number,
): { labels: Uint16Array; main: number } {
  const starts: number[] = [];
  const ends: number[] = [];
  /** The first run of each region refers to itself; all others lead to it. */
  const parents: number[] = [];
  const firstRunOf = (run: number): number => {
    let first = run;
    while (parents[first] !== first) first = parents[first]!;
    parents[run] = first;
    return first;
  };
  let rowAbove = 0;
  for (let row = 0; row < rows; row++) {
    const thisRow = starts.length;
    const rowEnd = (row + 1) * cols;
    for (let cell = row * cols; cell < rowEnd; cell++) {
      if ((staticGrid[cell]! & blockedFlag) !== 0) continue;
      const run = starts.length;
      const start = cell;
      while (cell < rowEnd && (staticGrid[cell]! & blockedFlag) === 0) cell++;
      starts.push(start);
      ends.push(cell);
      parents.push(run);
      while (rowAbove < thisRow && ends[rowAbove]! <= start - cols) rowAbove++;
      for (let above = rowAbove; above < thisRow && starts[above]! < cell - cols; above++) {
        const one = firstRunOf(run);
        const other = firstRunOf(above);
        parents[Math.max(one, other)] = Math.min(one, other);
      }
    }
    rowAbove = thisRow;
  }

  const labels = new Uint16Array(cellCount);
  const sizes: number[] = [0];
  const labelOfRun: number[] = [];
  for (let run = 0; run < starts.length; run++) {
    const first = firstRunOf(run);
    if (first === run) labelOfRun[run] = sizes.push(0) - 1;
    const label = labelOfRun[first]!;
    labelOfRun[run] = label;
    sizes[label]! += ends[run]! - starts[run]!;
    labels.fill(Math.min(label, LAST_LABEL), starts[run]!, ends[run]!);
  }
  const main = sizes.indexOf(sizes.reduce((a, b) => Math.max(a, b)));
  return { labels, main: Math.min(main, LAST_LABEL) };
}

function storedDistance(distance: number): number {
  return Math.round(Math.max(-MAX_STORED_DISTANCE, Math.min(MAX_STORED_DISTANCE, distance)));
}

function centreOf(index: number): number {
  return index * NAV_CELL_SIZE + NAV_CELL_SIZE / 2;
}

function cellOf(coordinate: number, count: number): number {
  return Math.max(0, Math.min(count - 1, Math.floor(coordinate / NAV_CELL_SIZE)));
}
