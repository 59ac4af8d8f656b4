import type { ScenePoint } from '#core/sessions/arena-scene';

/** Number of cells per row, more than any region needs. */
const ROW_LENGTH = 65536;

/** Finds entities in the nine cells around a point. Entities must be updated after they have moved. */
export class AoiGrid<Entity extends ScenePoint & { id: string }> {
  readonly cellSize: number;
  /** Only contains cells that are not empty. */
  readonly buckets = new Map<number, Map<string, Entity>>();
  readonly entityCell = new Map<string, number>();

  constructor(cellSize = 32) {
    this.cellSize = cellSize;
  }

  upsert(entity: Entity): void {
    const key = this.cellAt(entity.x, entity.z);
    if (this.entityCell.get(entity.id) !== key) this.remove(entity.id);
    const bucket = this.buckets.get(key) ?? new Map<string, Entity>();
    this.buckets.set(key, bucket.set(entity.id, entity));
    this.entityCell.set(entity.id, key);
  }

  remove(id: string): void {
    const key = this.entityCell.get(id);
    if (key === undefined) return;
    const bucket = this.buckets.get(key)!;
    bucket.delete(id);
    if (bucket.size === 0) this.buckets.delete(key);
    this.entityCell.delete(id);
  }

  queryNineGrid(x: number, z: number): Entity[] {
    const centre = this.cellAt(x, z);
    const found: Entity[] = [];
    for (let dx = -1; dx <= 1; dx++) {
      for (let dz = -1; dz <= 1; dz++)
        found.push(...(this.buckets.get(centre + dx + dz * ROW_LENGTH)?.values() ?? []));
    }
    return found;
  }

  clear(): void {
    this.buckets.clear();
    this.entityCell.clear();
  }

  private cellAt(x: number, z: number): number {
    return Math.floor(x / this.cellSize) + Math.floor(z / this.cellSize) * ROW_LENGTH;
  }
}
