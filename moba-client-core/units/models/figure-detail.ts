import type { BufferGeometry, Mesh } from 'three';
import { FigureGeometry } from '#client/assets/fallback/figure-library';
import { swapRecordLod } from '#client/units/models/model-installer';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';

/** Between these distances from the camera, in metres, a figure keeps its current level of detail. */
const NEAR_M = 32;
const FAR_M = 36;
/** For distant figures, vertices within cells of this size are merged. It is a share of the figure's size. */
const CELL_SHARE = 0.1;
/** More than any figure has, however far it stands from its origin. */
const CELLS_PER_AXIS = 256;

const distantShapes = new WeakMap<BufferGeometry, FigureGeometry>();

/**
 * Sculpted figures are drawn with far fewer triangles while they are small on the screen, and other models
 * switch to their simplified version.
 */
export function updateDetail(stage: UnitStage, record: UnitVisualRecord): void {
  const isDistant = stage.sight.isFartherThan(record.isDistant ? NEAR_M : FAR_M, record.root.position);
  if (!record.isFallback) chooseModelLod(stage, record, isDistant);
  else if (isDistant !== record.isDistant && stage.sight.mayChangeDetail()) {
    record.isDistant = isDistant;
    for (const { mesh, near } of record.figureParts) mesh.geometry = isDistant ? distantShapeOf(near) : near;
  }
}

function chooseModelLod(stage: UnitStage, record: UnitVisualRecord, isDistant: boolean): void {
  // Outside the view, a new model would only cost a download and time.
  if (stage.attentionTo(record) !== 'shown') return;
  record.isDistant = isDistant;
  const lod = isDistant ? 'lod1' : stage.assets.getPreferredHighLod();
  if (record.currentLod === lod || record.lodCooldownSec > 0) return;
  if (stage.assets.hasDistinctLods(record.assetId)) void swapRecordLod(stage, record, lod);
}

/** A mesh of a sculpted figure, with the geometry and material that it has while it is close and opaque. */
export interface FigurePart {
  mesh: Mesh;
  near: BufferGeometry;
  castsShadow: boolean;
}

function distantShapeOf(near: BufferGeometry): BufferGeometry {
  // Its shape has not come yet.
  if (!near.index) return near;
  let distant = distantShapes.get(near);
  if (!distant) {
    distant = simplify(near);
    distantShapes.set(near, distant);
    const release = (): void => {
      near.removeEventListener('dispose', release);
      distantShapes.get(near)?.release();
      distantShapes.delete(near);
    };
    near.addEventListener('dispose', release);
  }
  return distant;
}

/** Uses only one vertex of each small cell. Parts of the body that move separately are not merged. */
function simplify(near: BufferGeometry): FigureGeometry {
  const position = near.getAttribute('position');
  const limb = near.getAttribute('limb');
  const index = near.getIndex();
  const distant = new FigureGeometry();
  for (const name of Object.keys(near.attributes)) distant.setAttribute(name, near.getAttribute(name));
  if (!near.boundingSphere) near.computeBoundingSphere();
  distant.boundingSphere = near.boundingSphere;
  const cell = near.boundingSphere!.radius * CELL_SHARE;
  const chosen = new Map<number, number>();
  const standIn = new Uint32Array(position.count);
  for (let i = 0; i < position.count; i += 1) {
    // One number for the cell and the movement. Texts would take several times as long, within a frame.
    let key = limb ? 4 * Math.round(100 * limb.getZ(i) + 200) + limb.getW(i) : 0;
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
  distant.setIndex(kept);
  return distant;
}
