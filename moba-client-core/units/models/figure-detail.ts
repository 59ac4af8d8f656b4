import type { BufferGeometry, Mesh } from 'three';
import { FigureGeometry } from '#client/assets/fallback/figure-library';
import { coarseIndexOf } from '#client/units/models/coarse-shape';
import {
  LOD_SWAP_COOLDOWN_SEC,
  swapRecordLod,
  upgradeRecordToRealGlb,
} from '#client/units/models/model-installer';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';

/** Between these distances from the camera, in metres, a figure keeps its current level of detail. */
const NEAR_M = 32;
const FAR_M = 36;
/** For distant figures, vertices within cells of this size are merged. It is a share of the figure's size. */
const CELL_SHARE = 0.1;

const distantShapes = new WeakMap<BufferGeometry, FigureGeometry>();

/** Sculpted figures are drawn with far fewer triangles while they are small on the screen. */
export function updateDetail(stage: UnitStage, record: UnitVisualRecord): void {
  if (!record.isFallback) {
    chooseModelLod(stage, record);
    return;
  }
  askAgainForModel(stage, record);
  const isDistant = stage.sight.isFartherThan(record.isDistant ? NEAR_M : FAR_M, record.root.position);
  if (isDistant !== record.isDistant && stage.sight.mayChangeDetail()) {
    record.isDistant = isDistant;
    for (const { mesh, near } of record.figureParts) mesh.geometry = isDistant ? distantShapeOf(near) : near;
  }
}

/**
 * Model files change with the quality only. A swap builds the hero anew, which would hold a frame whenever the
 * camera flies out for a moment.
 */
function chooseModelLod(stage: UnitStage, record: UnitVisualRecord): void {
  const lod = stage.assets.getPreferredHighLod();
  if (record.currentLod === lod || record.lodCooldownSec > 0) return;
  if (stage.assets.hasDistinctLods(record.assetId)) void swapRecordLod(stage, record, lod);
}

/** A hero whose file failed to load would otherwise be a sculpted figure until the end of the match. */
function askAgainForModel(stage: UnitStage, record: UnitVisualRecord): void {
  if (record.upgradingModel || record.lodCooldownSec > 0) return;
  if (!stage.assets.mayLoadModelFile(record.assetId)) return;
  record.lodCooldownSec = LOD_SWAP_COOLDOWN_SEC;
  void upgradeRecordToRealGlb(stage, record);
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

function simplify(near: BufferGeometry): FigureGeometry {
  const distant = new FigureGeometry();
  for (const name of Object.keys(near.attributes)) distant.setAttribute(name, near.getAttribute(name));
  const limb = near.getAttribute('limb');
  const limbOf = (vertex: number) => 4 * Math.round(100 * limb.getZ(vertex) + 200) + limb.getW(vertex);
  distant.setIndex(coarseIndexOf(near, CELL_SHARE, limb ? limbOf : () => 0));
  distant.boundingSphere = near.boundingSphere;
  return distant;
}
