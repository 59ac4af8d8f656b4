import { BufferAttribute, type BufferGeometry, DynamicDrawUsage, type Mesh, Sphere, Vector3 } from 'three';
import type { ViewedPart, WideView } from '#client/render/visible-instances';

const TILE_M = 10;

/** A part of a large mesh: a range of its index, and the sphere around its triangles. */
export interface Tile {
  start: number;
  count: number;
  centre: { x: number; y: number; z: number };
  radius: number;
}

/** Sorts the triangles by the square of the map that they are in. They keep their vertices, so no seams appear. */
export function sortIntoTiles(geometry: BufferGeometry): Tile[] {
  const position = geometry.getAttribute('position');
  const index = geometry.index?.array ?? Uint32Array.from({ length: position.count }, (_, at) => at);
  const corner = new Vector3();
  const middle = new Vector3();
  const squares = new Map<string, number[]>();
  for (let at = 0; at < index.length; at += 3) {
    middle.set(0, 0, 0);
    for (let k = 0; k < 3; k += 1) middle.add(corner.fromBufferAttribute(position, index[at + k]!));
    const square = `${Math.floor(middle.x / 3 / TILE_M)},${Math.floor(middle.z / 3 / TILE_M)}`;
    const corners = squares.get(square);
    if (corners) corners.push(index[at]!, index[at + 1]!, index[at + 2]!);
    else squares.set(square, [index[at]!, index[at + 1]!, index[at + 2]!]);
  }
  const sorted = position.count > 0xffff ? new Uint32Array(index.length) : new Uint16Array(index.length);
  const tiles: Tile[] = [];
  let start = 0;
  for (const corners of squares.values()) {
    sorted.set(corners, start);
    const points = corners.map((vertex) => new Vector3().fromBufferAttribute(position, vertex));
    const { center: centre, radius } = new Sphere().setFromPoints(points);
    tiles.push({ start, count: corners.length, centre: { ...centre }, radius });
    start += corners.length;
  }
  geometry.setIndex(new BufferAttribute(sorted, 1));
  return tiles;
}

/** A large mesh that is drawn in a single call with only the tiles in view. Without a view it is complete. */
export class VisibleTiles implements ViewedPart {
  /** The index of the complete mesh. */
  private readonly whole: BufferAttribute['array'];
  private readonly ball = new Sphere();
  private shownRevision = -1;

  constructor(
    private readonly mesh: Mesh,
    private readonly tiles: readonly Tile[],
  ) {
    const index = mesh.geometry.index!;
    index.setUsage(DynamicDrawUsage);
    this.whole = index.array.slice();
  }

  show(view: WideView): void {
    if (view.revision === this.shownRevision) return;
    this.shownRevision = view.revision;
    const { mesh, whole, ball } = this;
    const index = mesh.geometry.index!;
    let end = 0;
    for (const { start, count, centre, radius } of this.tiles) {
      ball.center.copy(centre as Vector3);
      ball.radius = radius;
      if (!view.sees(ball, mesh.castShadow)) continue;
      for (let k = 0; k < count; k += 1) index.array[end + k] = whole[start + k]!;
      end += count;
    }
    mesh.visible = end > 0;
    if (end === 0) return;
    mesh.geometry.setDrawRange(0, end);
    index.clearUpdateRanges();
    index.addUpdateRange(0, end);
    index.needsUpdate = true;
  }
}
