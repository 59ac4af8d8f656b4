import type { BufferGeometry, Object3D, SkinnedMesh } from 'three';

/** More than any figure has, however far it stands from its origin. */
const CELLS_PER_AXIS = 256;
/** Finer than the blur of a shadow's edge. */
const SHADOW_CELL_SHARE = 0.05;

/**
 * Merges the vertices within cells of this size, a share of the figure's, and returns the triangles that are
 * left. Parts of the body that move separately are not merged.
 */
export function coarseIndexOf(
  geometry: BufferGeometry,
  cellShare: number,
  partOf: (vertex: number) => number,
): number[] {
  const position = geometry.getAttribute('position');
  const index = geometry.getIndex();
  if (!geometry.boundingSphere) geometry.computeBoundingSphere();
  const cell = geometry.boundingSphere!.radius * cellShare;
  const chosen = new Map<number, number>();
  const standIn = new Uint32Array(position.count);
  for (let i = 0; i < position.count; i += 1) {
    // One number for the cell and the part. Texts would take several times as long, within a frame.
    let key = partOf(i);
    for (let axis = 0; axis < 3; axis += 1)
      key = key * CELLS_PER_AXIS + Math.round(position.getComponent(i, axis) / cell) + CELLS_PER_AXIS / 2;
    const known = chosen.get(key);
    if (known === undefined) chosen.set(key, i);
    standIn[i] = known ?? i;
  }
  const kept: number[] = [];
  const count = index?.count ?? position.count;
  for (let i = 0; i + 2 < count; i += 3) {
    const a = standIn[index?.getX(i) ?? i]!;
    const b = standIn[index?.getX(i + 1) ?? i + 1]!;
    const c = standIn[index?.getX(i + 2) ?? i + 2]!;
    if (a !== b && b !== c && c !== a) kept.push(a, b, c);
  }
  return kept;
}

/**
 * From now on the model's body casts the shadow of a coarse shape. Its triangles lie behind the others in the
 * same index, which all copies of the model share.
 */
export function castCoarseShadow(model: Object3D): void {
  const body = model.getObjectByProperty('isSkinnedMesh', true) as SkinnedMesh | undefined;
  const index = body?.geometry.index;
  if (!index) return;
  const { geometry } = body;
  if (geometry.drawRange.count === Infinity) {
    const bones = geometry.getAttribute('skinIndex');
    const coarse = coarseIndexOf(geometry, SHADOW_CELL_SHARE, (vertex) => bones.getX(vertex));
    geometry.setIndex([...index.array, ...coarse]).setDrawRange(0, index.count);
  }
  const { count } = geometry.drawRange;
  // Hands and sleeves may give the body a geometry of its own.
  body.onBeforeShadow = () => body.geometry.setDrawRange(count, Infinity);
  body.onAfterShadow = () => body.geometry.setDrawRange(0, count);
}
