import type { Polygon } from '#core/kernel/geometry';
import type { Team, Vec2 } from '#core/model/basics';
import type { MapLayout, MapWall } from '#core/model/map-layout';
import { resolveBlinkPoint } from '#core/navigation/blink-landing';
import { gridLineOfSight } from '#core/navigation/line-of-sight';
import type { ThinWallDashTarget, WallRaycastHit } from '#core/navigation/motion-queries';
import {
  classifyStaticTerrainHit,
  findDynamicRingBlock,
  raycastWall,
  resolveThinWallDashTarget,
} from '#core/navigation/motion-queries';
import {
  NAV_CELL_SIZE,
  NAV_CELL_THIN,
  NAV_CELL_WALL,
  NAV_HERO_CLEARANCE,
} from '#core/navigation/nav-constants';
import type { ObstacleSdfSample } from '#core/navigation/obstacle-distance';
import {
  newObstacleSample,
  sampleStaticObstacleSdfInto,
  structuresAround,
} from '#core/navigation/obstacle-distance';
import type { DynamicRingObstacle, StructureObstacle } from '#core/navigation/obstacles';
import {
  addDynamicCircleWall,
  addStructureObstacle,
  isBlockedByDynamicRing,
  removeDynamicObstacle,
  removeStructureObstacle,
} from '#core/navigation/obstacles';
import { findPath } from '#core/navigation/path-search';
import { bakeTerrain, outerWallInsetOf, type TerrainBake } from '#core/navigation/terrain-bake';
import {
  clampToWalkable,
  findNearestWalkable,
  isCellBlocked,
  isInBounds,
  isWalkable,
  pointInOuterBoundary,
} from '#core/navigation/walkability';
import type { WallSlideResult } from '#core/navigation/wall-slide';
import { getWallSlideNormal, tryMoveWithWallSlide } from '#core/navigation/wall-slide';

/**
 * Where units can stand and walk on a map. The terrain is prepared once and can be shared by many grids;
 * structures and ring walls belong to a single grid. Queries take a team, because ring walls can block only
 * one team, and a size: `small` for minions, monsters and summoned units, otherwise hero size. Invalid
 * points and points outside the map give the nearest valid result instead of an error. Queries share
 * temporary records, so they must not be nested.
 */
export class NavGrid implements TerrainBake {
  readonly cellSize = NAV_CELL_SIZE;
  readonly width: number;
  readonly height: number;
  // Initialised with a number so that engines store these fields efficiently for `isWalkable`.
  readonly centreX: number = Number.NaN;
  readonly centreY: number = Number.NaN;
  readonly cols: number = 0;
  readonly rows: number;
  readonly cellCount: number;
  /** Width of the border outside the playable area on all four sides of the map. */
  readonly outerWallInset: number;
  readonly outerBoundary: Polygon | null;
  readonly walls: readonly MapWall[];

  private readonly bake: TerrainBake;
  // Prepared terrain, never changed afterwards; see `TerrainBake`.
  readonly staticGrid: Uint8Array;
  readonly wallSdf: Int16Array;
  readonly wallAabbs: Float32Array;
  readonly wallEdgeOffset: Int32Array;
  readonly wallEdgeCount: Int32Array;
  readonly wallEdges: Float64Array;
  readonly outerEdgeOffset: number;
  readonly wallBucketCols: number;
  readonly wallBucketRows: number;
  readonly wallBuckets: readonly Uint16Array[];
  readonly outerEdgeBuckets: readonly Uint16Array[] | null;
  readonly outerYBands: readonly Uint16Array[] | null;
  readonly cellEdgeStart: Int32Array;
  readonly cellEdges: Int32Array;
  readonly heroCompId: Uint16Array;
  readonly minionCompId: Uint16Array;
  readonly mainHeroComp: number;
  readonly mainMinionComp: number;
  readonly noObstacles: Uint8Array;

  // Data derived from obstacles. Until a grid gets its first obstacle, it shares these arrays with other
  // grids on the same terrain.
  /** Number of obstacles on each cell, for both teams; counts stop at 255. */
  dynCountBlue: Uint8Array;
  dynCountRed: Uint8Array;
  structHeroCount: Uint8Array;
  structMinionCount: Uint8Array;
  structNearCount: Uint8Array;
  /** `staticGrid` combined with the cells blocked by this grid's obstacles. */
  cellFlags: Uint8Array;
  /** Where in each cell units can stand; filled by `surveySpots` when first needed. */
  heroSpots: Int32Array;
  smallSpots: Int32Array;

  readonly dynamicObstacles = new Map<number, DynamicRingObstacle>();
  /** The ring walls of `dynamicObstacles`, oldest first. */
  readonly ringList: DynamicRingObstacle[] = [];
  readonly structureObstacles = new Map<number | string, StructureObstacle>();
  readonly structureList: StructureObstacle[] = [];
  /** Structures near each square of the wall index; filled when first needed. */
  readonly structureBuckets: (StructureObstacle[] | undefined)[];
  nextDynamicId = 1;

  // Memory for path searches, allocated by the first one.
  gScore = new Uint32Array(0);
  parent = new Int32Array(0);
  openStamp = new Uint32Array(0);
  heapNode = new Int32Array(0);
  heapF = new Int32Array(0);
  searchId = 0;

  readonly rayHitsScratch: number[] = [];
  readonly cpScratch: Vec2 = { x: 0, y: 0 };
  readonly sdfScratch: ObstacleSdfSample = newObstacleSample();

  /** Reuses the terrain of `prebuilt` if that was made from exactly the same walls and boundary. */
  constructor(layout: NavMapLayout, prebuilt?: NavGrid) {
    this.width = layout.width;
    this.height = layout.height;
    this.centreX = layout.width / 2;
    this.centreY = layout.height / 2;
    this.cols = Math.ceil(layout.width / NAV_CELL_SIZE);
    this.rows = Math.ceil(layout.height / NAV_CELL_SIZE);
    this.cellCount = this.cols * this.rows;
    this.outerBoundary =
      layout.outerBoundary && layout.outerBoundary.length >= 3 ? layout.outerBoundary : null;
    this.outerWallInset = outerWallInsetOf(layout.variant, this.outerBoundary !== null);
    this.walls = layout.walls;

    const bake = prebuilt && this.hasTerrainOf(prebuilt) ? prebuilt.bake : bakeTerrain(this);
    this.bake = bake;
    this.staticGrid = bake.staticGrid;
    this.wallSdf = bake.wallSdf;
    this.dynCountBlue = bake.noObstacles;
    this.dynCountRed = bake.noObstacles;
    this.structHeroCount = bake.noObstacles;
    this.structMinionCount = bake.noObstacles;
    this.structNearCount = bake.noObstacles;
    this.cellFlags = bake.staticGrid;
    this.heroSpots = bake.heroSpots;
    this.smallSpots = bake.smallSpots;
    this.wallAabbs = bake.wallAabbs;
    this.wallEdgeOffset = bake.wallEdgeOffset;
    this.wallEdgeCount = bake.wallEdgeCount;
    this.wallEdges = bake.wallEdges;
    this.outerEdgeOffset = bake.outerEdgeOffset;
    this.wallBucketCols = bake.wallBucketCols;
    this.wallBucketRows = bake.wallBucketRows;
    this.wallBuckets = bake.wallBuckets;
    this.structureBuckets = bake.wallBuckets.map(() => undefined);
    this.outerEdgeBuckets = bake.outerEdgeBuckets;
    this.outerYBands = bake.outerYBands;
    this.cellEdgeStart = bake.cellEdgeStart;
    this.cellEdges = bake.cellEdges;
    this.heroCompId = bake.heroCompId;
    this.minionCompId = bake.minionCompId;
    this.mainHeroComp = bake.mainHeroComp;
    this.mainMinionComp = bake.mainMinionComp;
    this.noObstacles = bake.noObstacles;
  }

  /** Copies the shared arrays; must be called before the first change to obstacles. */
  takeOwnSurvey(): void {
    if (this.heroSpots !== this.bake.heroSpots) return;
    this.dynCountBlue = new Uint8Array(this.cellCount);
    this.dynCountRed = new Uint8Array(this.cellCount);
    this.structHeroCount = new Uint8Array(this.cellCount);
    this.structMinionCount = new Uint8Array(this.cellCount);
    this.structNearCount = new Uint8Array(this.cellCount);
    this.cellFlags = this.cellFlags.slice();
    this.heroSpots = this.heroSpots.slice();
    this.smallSpots = this.smallSpots.slice();
  }

  private hasTerrainOf(other: NavGrid): boolean {
    return (
      other.width === this.width &&
      other.height === this.height &&
      other.walls === this.walls &&
      other.outerBoundary === this.outerBoundary &&
      other.outerWallInset === this.outerWallInset
    );
  }

  // ---------------------------------------------------------------- cells and bounds

  worldToGridX(x: number): number {
    return cellIndex(x, this.cols);
  }

  worldToGridY(y: number): number {
    return cellIndex(y, this.rows);
  }

  /** The x of a column's centre. */
  gridToWorldX(column: number): number {
    return column * NAV_CELL_SIZE + NAV_CELL_SIZE / 2;
  }

  gridToWorldY(row: number): number {
    return row * NAV_CELL_SIZE + NAV_CELL_SIZE / 2;
  }

  pointInOuterBoundary(x: number, y: number): boolean {
    return pointInOuterBoundary(this, x, y);
  }

  /** Whether a circle of that radius is inside the playable area. */
  isInBounds(x: number, y: number, radius = NAV_HERO_CLEARANCE): boolean {
    return isInBounds(this, x, y, radius);
  }

  /** Whether the centre of the point's cell lies in a wall; true off the map. */
  isRawWall(x: number, y: number): boolean {
    if (!(x >= 0 && x < this.width && y >= 0 && y < this.height)) return true;
    return (this.staticGrid[this.worldToGridY(y) * this.cols + this.worldToGridX(x)]! & NAV_CELL_WALL) !== 0;
  }

  isThinWallCell(column: number, row: number): boolean {
    if (column < 0 || row < 0 || column >= this.cols || row >= this.rows) return false;
    return (this.staticGrid[row * this.cols + column]! & NAV_CELL_THIN) !== 0;
  }

  // ---------------------------------------------------------------- structures and ring walls

  /** Adds a round structure, replacing any earlier one with the same id. */
  addStructureObstacle(id: number | string, cx: number, cy: number, radius: number): void {
    addStructureObstacle(this, id, cx, cy, radius);
  }

  removeStructureObstacle(id: number | string): boolean {
    return removeStructureObstacle(this, id);
  }

  /** The grid's own list; callers must not change it. */
  getStructureObstacles(): readonly StructureObstacle[] {
    return this.structureList;
  }

  getStructuresAround(point: Readonly<Vec2>): readonly StructureObstacle[] {
    return structuresAround(this, point);
  }

  /**
   * Adds a ring-shaped wall and returns its id. Units can move inside and outside the ring, but not across
   * it.
   */
  addDynamicCircleWall(
    cx: number,
    cy: number,
    innerR: number,
    thickness: number,
    blockedTeam: 'blue' | 'red' | 'all',
    blocksDash = true,
    blocksVision = false,
  ): number {
    return addDynamicCircleWall(this, { cx, cy, innerR, thickness, blockedTeam, blocksDash, blocksVision });
  }

  removeDynamicObstacle(id: number): boolean {
    return removeDynamicObstacle(this, id);
  }

  /** The grid's own list of ring walls, oldest first; callers must not change it. */
  getDynamicObstacles(): readonly DynamicRingObstacle[] {
    return this.ringList;
  }

  isBlockedByDynamicRing(x: number, y: number, team: Team, clearance: number): boolean {
    return isBlockedByDynamicRing(this, x, y, team, clearance);
  }

  // ---------------------------------------------------------------- standing positions

  /** Whether a unit's centre may be at the point. Called more often than any other query. */
  isWalkable(x: number, y: number, team: Team = 'blue', small = false): boolean {
    return isWalkable(this, x, y, team, small);
  }

  isCellBlocked(column: number, row: number, team: Team = 'blue', small = false): boolean {
    return isCellBlocked(this, column, row, team, small);
  }

  /** The point itself if walkable, otherwise a nearby one connected to the main part of the map. */
  findNearestWalkable(x: number, y: number, team: Team = 'blue', small = false, maxRing = 16): Vec2 {
    return findNearestWalkable(this, x, y, team, small, maxRing);
  }

  clampToWalkable(x: number, y: number, team: Team = 'blue', small = false): Vec2 {
    return clampToWalkable(this, x, y, team, small);
  }

  /** Signed distance to the nearest obstacle and the direction away from it, in a new record. */
  sampleStaticObstacleSdf(
    x: number,
    y: number,
    includeStructures = true,
    small = false,
    team: Team = 'neutral',
  ): ObstacleSdfSample {
    const out = newObstacleSample();
    sampleStaticObstacleSdfInto(this, x, y, out, includeStructures, small, team);
    return out;
  }

  sampleStaticObstacleSdfInto(
    x: number,
    y: number,
    out: ObstacleSdfSample,
    includeStructures = true,
    small = false,
    team: Team = 'neutral',
  ): void {
    sampleStaticObstacleSdfInto(this, x, y, out, includeStructures, small, team);
  }

  // ---------------------------------------------------------------- walking

  /** Waypoints from the start (not included) to the goal, or to the closest point that can be reached. */
  findPath(sx: number, sy: number, gx: number, gy: number, team: Team = 'blue', small = false): Vec2[] {
    return findPath(this, place(from, sx, sy), place(to, gx, gy), team, small);
  }

  /** Whether a unit could walk straight from A to B. */
  gridLineOfSight(
    ax: number,
    ay: number,
    bx: number,
    by: number,
    team: Team = 'blue',
    small = false,
  ): boolean {
    return gridLineOfSight(this, place(from, ax, ay), place(to, bx, by), team, small);
  }

  /** Unit direction away from the nearest obstacle, (0, 0) far from all. */
  getWallSlideNormal(x: number, y: number, includeStructures = true, small = false): Vec2 {
    return getWallSlideNormal(this, x, y, includeStructures, small);
  }

  /**
   * Moves by a small step and slides along obstacles. With `orbitStructures`, a unit circles a structure
   * that blocks it. The returned record is reused by the next call.
   */
  tryMoveWithWallSlide(
    x: number,
    y: number,
    dx: number,
    dy: number,
    team: Team = 'blue',
    small = false,
    orbitStructures = false,
  ): WallSlideResult {
    return tryMoveWithWallSlide(this, x, y, dx, dy, team, small, orbitStructures);
  }

  // ---------------------------------------------------------------- dashes and blinks

  /** The point just before a dash or blink of the team hits a ring wall, or null. */
  findDynamicRingBlock(ax: number, ay: number, bx: number, by: number, team: Team, radius = 35): Vec2 | null {
    return findDynamicRingBlock(this, ax, ay, bx, by, team, radius);
  }

  /** 0: free; 1: only thin walls within the radius; 2: a thick wall, or outside the playable area. */
  classifyStaticTerrainHit(x: number, y: number, radius: number): 0 | 1 | 2 {
    return classifyStaticTerrainHit(this, x, y, radius);
  }

  /**
   * How far a straight motion gets. Terrain mode "thin" crosses thin walls, "all" crosses all walls and
   * structures; `thinCrossResolved` means that `resolveThinWallDashTarget` has already allowed the
   * crossing.
   */
  raycastWall(
    ax: number,
    ay: number,
    bx: number,
    by: number,
    team: Team = 'blue',
    terrainMode: 'none' | 'thin' | 'all' = 'none',
    radius = 35,
    thinCrossResolved = false,
  ): WallRaycastHit {
    return raycastWall(this, ax, ay, bx, by, team, terrainMode, radius, thinCrossResolved);
  }

  /** Whether a dash may cross the thin walls on its way, and where it then lands. */
  resolveThinWallDashTarget(
    ax: number,
    ay: number,
    bx: number,
    by: number,
    team: Team = 'blue',
    radius = 35,
    maxCross = 110,
  ): ThinWallDashTarget {
    return resolveThinWallDashTarget(this, ax, ay, bx, by, team, radius, maxCross);
  }

  /**
   * Where a blink lands: at its target, behind a wall if the target is at least half way through it, or in
   * front of the wall.
   */
  resolveBlinkPoint(
    x: number,
    y: number,
    targetX: number,
    targetY: number,
    range: number,
    radius: number,
    team: Team = 'blue',
    search = 250,
  ): Vec2 {
    return resolveBlinkPoint(this, x, y, targetX, targetY, range, radius, team, search);
  }
}

/** The parts of a map layout that a grid uses. */
export type NavMapLayout = Pick<MapLayout, 'width' | 'height' | 'variant' | 'walls' | 'outerBoundary'>;

/** Start and end of the current query. */
const from: Vec2 = { x: 0, y: 0 };
const to: Vec2 = { x: 0, y: 0 };

function place(point: Vec2, x: number, y: number): Vec2 {
  point.x = x;
  point.y = y;
  return point;
}

function cellIndex(coordinate: number, count: number): number {
  const index = Math.floor(coordinate / NAV_CELL_SIZE);
  return index > 0 ? Math.min(index, count - 1) : 0;
}
