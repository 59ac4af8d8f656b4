import { type Mesh, Vector3 } from 'three';
import { SCENE_MAP_EXTENT_M } from '#client/platform/scene-coordinates';

/** Triangles outside this range of heights are not part of the ground. */
const BUILD_LOWEST = -3;
const BUILD_HIGHEST = 3;
/** Faces steeper than about 52 degrees are walls. */
const LEAST_UPWARD = 0.62;
const RESULT_LOWEST = -2.8;
const RESULT_HIGHEST = 2.5;
const MARGIN_M = 5;
const RECORD_SIZE = 10;
const TOLERANCE = 1e-4;

export type PackedSurface = object;

/**
 * Returns the height of the walkable ground at a point. The upward faces of the ground's meshes are sorted
 * into a grid once. A query then tests only the few triangles of one cell and allocates nothing.
 */
export class TerrainSurfaceSampler {
  private minX = -MARGIN_M;
  private minZ = -(SCENE_MAP_EXTENT_M + MARGIN_M);
  private invCellSize = 0.5;
  private cols = 0;
  private rows = 0;
  private triCount = 0;
  /**
   * Ten numbers for each triangle A, B, C: x, z, y of A; x, z, y of AB; x, z, y of AC; and 1 divided by twice
   * its area as seen from above.
   */
  private triData = new Float32Array(0);
  /** Where the triangles of each cell start in `cellTriIndices`. The last entry is the total. */
  private cellOffsets = new Uint32Array(0);
  private cellTriIndices = new Uint32Array(0);

  constructor(meshes?: readonly Mesh[], mapSideM?: number, cellSideM?: number) {
    if (meshes && meshes.length > 0) this.buildFromMeshes(meshes, mapSideM, cellSideM);
  }

  /** Plain data that can be sent between threads. */
  pack(): PackedSurface {
    return { ...this };
  }

  static unpack(packed: PackedSurface): TerrainSurfaceSampler {
    return Object.assign(new TerrainSurfaceSampler(), packed);
  }

  get triangleCount(): number {
    return this.triCount;
  }

  buildFromMeshes(meshes: readonly Mesh[], mapSideM = SCENE_MAP_EXTENT_M, cellSideM = 2): this {
    const side = Math.max(0.25, cellSideM);
    this.minX = -MARGIN_M;
    this.minZ = -(mapSideM + MARGIN_M);
    this.invCellSize = 1 / side;
    this.cols = Math.max(1, Math.ceil((mapSideM + 2 * MARGIN_M) / side));
    this.rows = this.cols;
    const most = meshes.reduce((sum, mesh) => sum + countTriangles(mesh), 0);
    const records = new Float64Array(most * RECORD_SIZE);
    let end = 0;
    for (const mesh of meshes) end = collectGroundTriangles(mesh, records, end);
    this.fillCells(records.subarray(0, end));
    return this;
  }

  /** The highest ground at a scene point, or null if there is none. */
  sampleElevationAtThree(x: number, z: number): number | null {
    if (this.triCount === 0) return null;
    const column = Math.floor((x - this.minX) * this.invCellSize);
    const row = Math.floor((z - this.minZ) * this.invCellSize);
    if (!(column >= 0 && column < this.cols && row >= 0 && row < this.rows)) return null;
    const cell = row * this.cols + column;
    const { triData: data } = this;
    const end = this.cellOffsets[cell + 1]!;
    let highest = Number.NEGATIVE_INFINITY;
    for (let k = this.cellOffsets[cell]!; k < end; k += 1) {
      const at = this.cellTriIndices[k]! * RECORD_SIZE;
      const dx = x - data[at]!;
      const dz = z - data[at + 1]!;
      let u = (dx * data[at + 7]! - dz * data[at + 6]!) * data[at + 9]!;
      if (u < -TOLERANCE || u > 1 + TOLERANCE) continue;
      let v = (data[at + 3]! * dz - data[at + 4]! * dx) * data[at + 9]!;
      if (v < -TOLERANCE || u + v > 1 + TOLERANCE) continue;
      u = Math.max(0, u);
      v = Math.max(0, v);
      const sum = Math.max(1, u + v);
      const y = data[at + 2]! + (u * data[at + 5]! + v * data[at + 8]!) / sum;
      if (y > highest && y >= RESULT_LOWEST && y <= RESULT_HIGHEST) highest = y;
    }
    return highest === Number.NEGATIVE_INFINITY ? null : highest;
  }

  sampleElevationAtCore(coreX: number, coreY: number): number | null {
    return this.sampleElevationAtThree(coreX / 100, -coreY / 100);
  }

  /** Counts the triangles of each cell first, so that they can be stored in flat lists. */
  private fillCells(records: Float64Array): void {
    const total = records.length / RECORD_SIZE;
    const ranges = new Int32Array(total * 4);
    const counts = new Uint32Array(this.cols * this.rows);
    this.triData = new Float32Array(records.length);
    this.triCount = 0;
    for (let at = 0; at < records.length; at += RECORD_SIZE) {
      const kept = this.triCount * 4;
      if (!this.findCells(records, at, ranges, kept)) continue;
      const to = this.triCount * RECORD_SIZE;
      for (let k = 0; k < RECORD_SIZE; k += 1) this.triData[to + k] = records[at + k]!;
      for (let row = ranges[kept + 2]!; row <= ranges[kept + 3]!; row += 1) {
        const first = row * this.cols;
        for (let c = ranges[kept]!; c <= ranges[kept + 1]!; c += 1)
          counts[first + c] = counts[first + c]! + 1;
      }
      this.triCount += 1;
    }
    this.triData = this.triData.slice(0, this.triCount * RECORD_SIZE);
    this.cellOffsets = new Uint32Array(counts.length + 1);
    for (let cell = 0; cell < counts.length; cell += 1) {
      this.cellOffsets[cell + 1] = this.cellOffsets[cell]! + counts[cell]!;
    }
    this.cellTriIndices = new Uint32Array(this.cellOffsets[counts.length]!);
    const next = this.cellOffsets.slice();
    for (let tri = 0; tri < this.triCount; tri += 1) {
      const at = tri * 4;
      for (let row = ranges[at + 2]!; row <= ranges[at + 3]!; row += 1) {
        const first = row * this.cols;
        for (let c = ranges[at]!; c <= ranges[at + 1]!; c += 1) {
          const place = next[first + c]!;
          this.cellTriIndices[place] = tri;
          next[first + c] = place + 1;
        }
      }
    }
  }

  /** Writes the range of columns and rows that a triangle touches. Returns false outside the grid. */
  private findCells(records: Float64Array, at: number, ranges: Int32Array, to: number): boolean {
    for (let axis = 0; axis < 2; axis += 1) {
      const corner = records[at + axis]! - (axis === 0 ? this.minX : this.minZ);
      const edge1 = records[at + 3 + axis]!;
      const edge2 = records[at + 6 + axis]!;
      const cells = axis === 0 ? this.cols : this.rows;
      const first = Math.floor((corner + Math.min(0, edge1, edge2)) * this.invCellSize);
      const last = Math.floor((corner + Math.max(0, edge1, edge2)) * this.invCellSize);
      if (last < 0 || first >= cells) return false;
      ranges[to + axis * 2] = Math.max(0, first);
      ranges[to + axis * 2 + 1] = Math.min(cells - 1, last);
    }
    return true;
  }
}

function countTriangles({ geometry }: Mesh): number {
  const position = geometry?.getAttribute('position');
  return position && position.count >= 3 ? Math.floor((geometry.index?.count ?? position.count) / 3) : 0;
}

/** Writes the data of a mesh's upward faces near the level of the map, and returns the end position. */
function collectGroundTriangles(mesh: Mesh, records: Float64Array, start: number): number {
  const corners = countTriangles(mesh) * 3;
  if (corners === 0) return start;
  let end = start;
  mesh.updateWorldMatrix(true, false);
  // In a mirrored mesh, the order of the corners is reversed.
  const side = mesh.matrixWorld.determinant() < 0 ? -1 : 1;
  const points = worldPoints(mesh);
  const { index } = mesh.geometry;
  for (let k = 0; k < corners; k += 3) {
    const a = (index ? index.getX(k) : k) * 3;
    const b = (index ? index.getX(k + 1) : k + 1) * 3;
    const c = (index ? index.getX(k + 2) : k + 2) * 3;
    const ay = points[a + 1]!;
    const by = points[b + 1]!;
    const cy = points[c + 1]!;
    if (Math.min(ay, by, cy) < BUILD_LOWEST || Math.max(ay, by, cy) > BUILD_HIGHEST) continue;
    const ux = points[b]! - points[a]!;
    const uy = by - ay;
    const uz = points[b + 2]! - points[a + 2]!;
    const vx = points[c]! - points[a]!;
    const vy = cy - ay;
    const vz = points[c + 2]! - points[a + 2]!;
    const nx = uy * vz - uz * vy;
    const ny = uz * vx - ux * vz;
    const nz = ux * vy - uy * vx;
    const lengthSq = nx * nx + ny * ny + nz * nz;
    if (!(lengthSq >= 1e-12) || (side * ny) / Math.sqrt(lengthSq) <= LEAST_UPWARD) continue;
    const area = ux * vz - uz * vx;
    if (Math.abs(area) < 1e-8) continue;
    records[end] = points[a]!;
    records[end + 1] = points[a + 2]!;
    records[end + 2] = ay;
    records[end + 3] = ux;
    records[end + 4] = uz;
    records[end + 5] = uy;
    records[end + 6] = vx;
    records[end + 7] = vz;
    records[end + 8] = vy;
    records[end + 9] = 1 / area;
    end += RECORD_SIZE;
  }
  return end;
}

function worldPoints({ geometry, matrixWorld }: Mesh): Float64Array {
  const position = geometry.getAttribute('position');
  const points = new Float64Array(position.count * 3);
  const point = new Vector3();
  for (let i = 0; i < position.count; i += 1) {
    point
      .fromBufferAttribute(position, i)
      .applyMatrix4(matrixWorld)
      .toArray(points, i * 3);
  }
  return points;
}
