import { pointInCone, pointInOrientedRect, pointSegmentDistSq } from '#core/kernel/geometry';
import { truncate } from '#core/kernel/reused-list';
import type { Unit } from '#core/model/unit';

export interface SpatialItem {
  id: number;
  x: number;
  y: number;
  radius: number;
  alive: boolean;
}

/**
 * Items up to this radius are searched as small ones. The few larger ones (structures, epic monsters) are
 * handled separately, because they would enlarge every search.
 */
const SMALL_RADIUS = 130;
const NO_ID = -2147483648;
/**
 * Centre x and y, radius and padding of the current query. Kept in an array because some engines allocate
 * for every fraction passed as an argument.
 */
const circle = new Float64Array(4);

/**
 * Finds units near a point or line, or inside a cone or rectangle. It holds a snapshot: queries use the
 * positions and radii of the last rebuild, in single precision. Results are sorted by row and column of the
 * grid's cells, and within a cell the last inserted item comes first; callers that keep the first of equal
 * results rely on this. Every query overwrites the caller's list and returns its length. With
 * `includeItemRadius` an item counts as soon as its body touches the shape, otherwise its centre must be
 * inside. Nothing allocates once the arrays have grown to the match's size.
 */
export class SpatialHashGrid<Item extends SpatialItem = Unit> {
  readonly cellSize: number;
  readonly cols: number;
  readonly rows: number;
  readonly bucketCount: number;
  capacity: number;
  count = 0;
  maxRadius = 0;
  /** Largest radius among the small items. */
  maxSmallRadius = 0;
  /** Largest id among the large items, -1 if there are none. */
  maxLargeId = -1;

  private readonly invCellSize: number;
  /** First slot of each cell's linked list, -1 for an empty cell. */
  private readonly bucketHead: Int32Array;
  private readonly touchedBuckets: Int32Array;
  private touchedCount = 0;
  /**
   * Whether the items were inserted in the order of their ids, as a world's units are. Every cell then
   * lists them from high to low ids.
   */
  private isAscending = true;
  private nextIdx: Int32Array;
  private itemId: Int32Array;
  private itemX: Float32Array;
  private itemY: Float32Array;
  private itemR: Float32Array;
  private readonly items: Item[] = [];
  /** Slots found by the last `gather`. */
  private gathered: Int32Array;
  private readonly single: Item[] = [];

  constructor(width = 14870, height = 14870, cellSize = 500, initialCapacity = 1024) {
    this.cellSize = cellSize;
    this.invCellSize = 1 / cellSize;
    this.cols = Math.max(1, Math.ceil(width / cellSize));
    this.rows = Math.max(1, Math.ceil(height / cellSize));
    this.bucketCount = this.cols * this.rows;
    this.bucketHead = new Int32Array(this.bucketCount).fill(-1);
    this.touchedBuckets = new Int32Array(this.bucketCount);
    this.capacity = initialCapacity;
    this.nextIdx = new Int32Array(initialCapacity);
    this.itemId = new Int32Array(initialCapacity);
    this.itemX = new Float32Array(initialCapacity);
    this.itemY = new Float32Array(initialCapacity);
    this.itemR = new Float32Array(initialCapacity);
    this.gathered = new Int32Array(initialCapacity);
  }

  get size(): number {
    return this.count;
  }

  insert(item: Item): void {
    this.single[0] = item;
    this.insertAll(this.single, false);
    this.single.pop();
  }

  /** Indexes the items of the list, whether alive or not. */
  rebuild(list: readonly Item[]): void {
    this.clear();
    this.insertAll(list, false);
  }

  rebuildAlive(list: readonly Item[]): void {
    this.clear();
    this.insertAll(list, true);
  }

  clear(): void {
    for (let i = 0; i < this.touchedCount; i++) this.bucketHead[this.touchedBuckets[i]!] = -1;
    this.touchedCount = 0;
    this.count = 0;
    this.maxRadius = 0;
    this.maxSmallRadius = 0;
    this.maxLargeId = -1;
    this.isAscending = true;
  }

  ensureCapacity(n: number): void {
    if (n <= this.capacity) return;
    let capacity = Math.max(1, this.capacity);
    while (capacity < n) capacity *= 2;
    this.capacity = capacity;
    this.nextIdx = grown(this.nextIdx, new Int32Array(capacity));
    this.itemId = grown(this.itemId, new Int32Array(capacity));
    this.itemX = grown(this.itemX, new Float32Array(capacity));
    this.itemY = grown(this.itemY, new Float32Array(capacity));
    this.itemR = grown(this.itemR, new Float32Array(capacity));
    this.gathered = new Int32Array(capacity);
  }

  /** The column that contains this place, which may be a fraction. */
  clampCol(c: number): number {
    return Math.min(Math.max(c, 0), this.cols - 1) | 0;
  }

  clampRow(r: number): number {
    return Math.min(Math.max(r, 0), this.rows - 1) | 0;
  }

  queryRadius(x: number, y: number, radius: number, out: Item[], includeItemRadius = true): number {
    circle[0] = x;
    circle[1] = y;
    circle[2] = radius;
    circle[3] = this.maxRadius;
    return this.collectCircle(NO_ID, out, includeItemRadius);
  }

  /**
   * Returns only items whose id is higher than `id`, so that a loop over all items finds every pair once.
   */
  queryRadiusHigherId(
    x: number,
    y: number,
    radius: number,
    id: number,
    out: Item[],
    includeItemRadius = true,
  ): number {
    circle[0] = x;
    circle[1] = y;
    circle[2] = radius;
    return this.collectHigherIds(id, out, includeItemRadius);
  }

  /** `queryRadiusHigherId` with the item's own position and radius. */
  queryTouchingHigherId(item: Item, out: Item[]): number {
    circle[0] = item.x;
    circle[1] = item.y;
    circle[2] = item.radius;
    return this.collectHigherIds(item.id, out, true);
  }

  /** Items within `radius` of the segment AB. */
  querySegment(
    ax: number,
    ay: number,
    bx: number,
    by: number,
    radius: number,
    out: Item[],
    includeItemRadius = true,
  ): number {
    const found = this.gather(ax, ay, bx, by, radius + (includeItemRadius ? this.maxRadius : 0));
    let n = 0;
    for (let i = 0; i < found; i++) {
      const slot = this.gathered[i]!;
      const reach = includeItemRadius ? radius + this.itemR[slot]! : radius;
      const d2 = pointSegmentDistSq(this.itemX[slot]!, this.itemY[slot]!, ax, ay, bx, by);
      if (d2 <= reach * reach) out[n++] = this.items[slot]!;
    }
    truncate(out, n);
    return n;
  }

  queryCone(
    x: number,
    y: number,
    dirX: number,
    dirY: number,
    range: number,
    cosHalfAngle: number,
    out: Item[],
    includeItemRadius = true,
  ): number {
    const found = this.gather(x, y, x, y, range + (includeItemRadius ? this.maxRadius : 0));
    let n = 0;
    for (let i = 0; i < found; i++) {
      const slot = this.gathered[i]!;
      const pad = includeItemRadius ? this.itemR[slot]! : 0;
      const itemX = this.itemX[slot]!;
      const itemY = this.itemY[slot]!;
      if (pointInCone(itemX, itemY, x, y, dirX, dirY, range, cosHalfAngle, pad)) {
        out[n++] = this.items[slot]!;
      }
    }
    truncate(out, n);
    return n;
  }

  queryRect(
    x: number,
    y: number,
    dirX: number,
    dirY: number,
    length: number,
    halfWidth: number,
    out: Item[],
    includeItemRadius = true,
  ): number {
    const reach = halfWidth + (includeItemRadius ? this.maxRadius : 0);
    const found = this.gather(x, y, x + dirX * length, y + dirY * length, reach);
    let n = 0;
    for (let i = 0; i < found; i++) {
      const slot = this.gathered[i]!;
      const pad = includeItemRadius ? this.itemR[slot]! : 0;
      const itemX = this.itemX[slot]!;
      const itemY = this.itemY[slot]!;
      if (pointInOrientedRect(itemX, itemY, x, y, dirX, dirY, length, halfWidth, pad)) {
        out[n++] = this.items[slot]!;
      }
    }
    truncate(out, n);
    return n;
  }

  private insertAll(list: readonly Item[], onlyAlive: boolean): void {
    this.ensureCapacity(this.count + list.length);
    const { bucketHead, nextIdx, itemId, itemX, itemY, itemR, items } = this;
    let slot = this.count;
    for (let i = 0; i < list.length; i++) {
      const item = list[i]!;
      if (onlyAlive && !item.alive) continue;
      const { id, x, y, radius } = item;
      if (items[slot] !== item) items[slot] = item;
      if (slot > 0 && id < itemId[slot - 1]!) this.isAscending = false;
      itemId[slot] = id;
      itemX[slot] = x;
      itemY[slot] = y;
      itemR[slot] = radius;
      if (radius > this.maxRadius) this.maxRadius = radius;
      if (radius > SMALL_RADIUS) {
        if (id > this.maxLargeId) this.maxLargeId = id;
      } else if (radius > this.maxSmallRadius) {
        this.maxSmallRadius = radius;
      }
      const bucket = this.clampRow(y * this.invCellSize) * this.cols + this.clampCol(x * this.invCellSize);
      const head = bucketHead[bucket]!;
      if (head === -1) this.touchedBuckets[this.touchedCount++] = bucket;
      nextIdx[slot] = head;
      bucketHead[bucket] = slot++;
    }
    this.count = slot;
    truncate(items, slot);
  }

  private collectHigherIds(id: number, out: Item[], includeItemRadius: boolean): number {
    circle[3] = id >= this.maxLargeId ? this.maxSmallRadius : this.maxRadius;
    return this.collectCircle(id, out, includeItemRadius);
  }

  private collectCircle(aboveId: number, out: Item[], includeItemRadius: boolean): number {
    const x = circle[0]!;
    const y = circle[1]!;
    const radius = circle[2]!;
    const widening = circle[3]!;
    const { bucketHead, nextIdx, itemId, itemX, itemY, itemR, items, isAscending, cols } = this;
    const reach = includeItemRadius ? radius + widening : radius;
    const firstCol = this.clampCol((x - reach) * this.invCellSize);
    const lastCol = this.clampCol((x + reach) * this.invCellSize);
    const firstRow = this.clampRow((y - reach) * this.invCellSize);
    const lastRow = this.clampRow((y + reach) * this.invCellSize);
    let n = 0;
    for (let row = firstRow; row <= lastRow; row++) {
      for (let col = firstCol; col <= lastCol; col++) {
        let slot = bucketHead[row * cols + col]!;
        while (slot !== -1) {
          if (itemId[slot]! > aboveId) {
            const dx = itemX[slot]! - x;
            const dy = itemY[slot]! - y;
            const limit = includeItemRadius ? radius + itemR[slot]! : radius;
            if (dx * dx + dy * dy <= limit * limit) out[n++] = items[slot]!;
          } else if (isAscending) break;
          slot = nextIdx[slot]!;
        }
      }
    }
    truncate(out, n);
    return n;
  }

  /** Fills `gathered` with all items in cells that the box around AB, enlarged by `reach`, touches. */
  private gather(ax: number, ay: number, bx: number, by: number, reach: number): number {
    const { bucketHead, nextIdx, gathered } = this;
    const firstCol = this.clampCol((Math.min(ax, bx) - reach) * this.invCellSize);
    const lastCol = this.clampCol((Math.max(ax, bx) + reach) * this.invCellSize);
    const firstRow = this.clampRow((Math.min(ay, by) - reach) * this.invCellSize);
    const lastRow = this.clampRow((Math.max(ay, by) + reach) * this.invCellSize);
    let n = 0;
    for (let row = firstRow; row <= lastRow; row++) {
      for (let col = firstCol; col <= lastCol; col++) {
        let slot = bucketHead[row * this.cols + col]!;
        while (slot !== -1) {
          gathered[n++] = slot;
          slot = nextIdx[slot]!;
        }
      }
    }
    return n;
  }
}

function grown<T extends Int32Array | Float32Array>(from: T, to: T): T {
  to.set(from);
  return to;
}
