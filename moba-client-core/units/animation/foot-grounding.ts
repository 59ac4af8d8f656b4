import { type Bone, Box3, type Object3D, Vector3 } from 'three';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';

const FOOT_BONE = /foot|toe|ankle/i;
/**
 * In metres: how deep a foot may sink without being noticed, how high the sole of a raised foot is, and the
 * limits for raising the model.
 */
const FEET = { sunk: 0.015, sole: 0.025, mostLift: 1.25, leastLift: 0.002 };
/** Models that are sunk into the ground rise quickly and settle down slowly. */
const SETTLE_RATE = { rising: 28, sinking: 10 };
/** A model without clips that reaches this far below the ground, in metres, has its origin at its centre. */
const MISPLACED = { from: 0.02, to: 1.5 };

/** Feet are measured only every few frames. */
export const FOOT_FRAMES = 4;

const FOOT = new Vector3();

export function collectFootBones(model: Object3D): Bone[] {
  return bonesOf(model).filter(({ name }) => FOOT_BONE.test(name));
}

export function bonesOf(model: Object3D): Bone[] {
  return model.getObjectsByProperty('isBone', true) as Bone[];
}

/** How far a model must be raised so that its feet stand on the ground, or 0. */
function measureFootGroundLiftY({ footBones, modelRoot, root, modelHolder }: UnitVisualRecord): number {
  if (footBones.length === 0) return 0;
  modelRoot.updateWorldMatrix(true, true);
  let lowest = Infinity;
  for (const bone of footBones) lowest = Math.min(lowest, FOOT.setFromMatrixPosition(bone.matrixWorld).y);
  const depth = root.position.y + modelHolder.position.y - lowest;
  return depth > FEET.sunk ? Math.min(FEET.mostLift, FEET.sole + depth) : 0;
}

export function standOnFeet(record: UnitVisualRecord): void {
  raiseBy(record, measureFootGroundLiftY(record));
}

/**
 * Raises or lowers the model gradually to the height that its feet need. `stepSec` is the last time step of
 * the clips.
 */
export function settleFeet(record: UnitVisualRecord, stepSec: number): void {
  const way = measureFootGroundLiftY(record) - record.footGroundLiftY;
  const rate = way > 0 ? SETTLE_RATE.rising : SETTLE_RATE.sinking;
  record.footGroundLiftY += way * Math.min(1, stepSec * FOOT_FRAMES * rate);
  if (record.footGroundLiftY < FEET.leastLift) record.footGroundLiftY = 0;
}

export function standOnLowestPoint(record: UnitVisualRecord): void {
  record.root.updateWorldMatrix(true, true);
  const depth = record.root.position.y - new Box3().setFromObject(record.modelRoot).min.y;
  if (depth >= MISPLACED.from && depth <= MISPLACED.to) raiseBy(record, depth);
}

function raiseBy(record: UnitVisualRecord, liftM: number): void {
  record.footGroundLiftY = liftM;
  record.modelHolder.position.y = liftM;
}
