import { BufferAttribute, BufferGeometry } from 'three';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { shareSheetProgram } from '#client/render/glow-material';

/** In scene metres. */
type FlatPoint = readonly [x: number, z: number];

/**
 * A grid of quads over the map at height 0. The texture coordinate `u` runs along its columns and `v` across
 * its rows.
 */
export function createBandGeometry(
  columns: number,
  rows: number,
  pointAt: (column: number, row: number) => FlatPoint,
): BufferGeometry {
  const positions = new Float32Array(columns * rows * 3);
  const uvs = new Float32Array(columns * rows * 2);
  const index: number[] = [];
  for (let row = 0; row < rows; row++) {
    for (let column = 0; column < columns; column++) {
      const at = row * columns + column;
      const [x, z] = pointAt(column, row);
      positions.set([x, 0, z], 3 * at);
      uvs.set([column / (columns - 1), row / (rows - 1)], 2 * at);
      if (row === 0 || column === 0) continue;
      const below = at - columns;
      index.push(below - 1, below, at, below - 1, at, at - 1);
    }
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(positions, 3));
  geometry.setAttribute('uv', new BufferAttribute(uvs, 2));
  shareSheetProgram(geometry);
  return geometry.setIndex(index);
}

/** Moves every vertex to its distance above the ground. */
export function seatOnGround(geometry: BufferGeometry, liftOf: (vertex: number) => number): void {
  const position = geometry.getAttribute('position') as BufferAttribute;
  for (let vertex = 0; vertex < position.count; vertex++) {
    const ground = terrainElevationAtCore(100 * position.getX(vertex), -100 * position.getZ(vertex));
    position.setY(vertex, ground + liftOf(vertex));
  }
  position.needsUpdate = true;
}
