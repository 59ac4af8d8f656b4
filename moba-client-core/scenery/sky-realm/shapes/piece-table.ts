import { Color, Matrix4, Quaternion, Vector3, type Vector3Tuple } from 'three';
import type { PieceList } from '#client/scenery/sky-realm/shapes/piece-list';
import { type ShapeName, sharedShape } from '#client/scenery/sky-realm/shapes/primitive-shapes';

/** One piece of architecture, or several alike. All lengths are metres, all angles radians. */
export interface PieceRow<List extends string = string> {
  /** Whose material it takes. */
  list: List;
  shape: ShapeName;
  sizes: readonly number[];
  /** Where its middle comes to lie; the eaves' middle for a roof. */
  at?: Readonly<Vector3Tuple>;
  /** About its own middle, axis after axis in the order written. */
  turn?: Turn;
  /** Comes before the turn. */
  scale?: Readonly<Vector3Tuple>;
  /** Shows where the list keeps colours. */
  tint?: number;
  repeat?: Repeat;
}

type Turn = Partial<Record<'x' | 'y' | 'z', number>>;

interface Repeat {
  /** 1 when absent. */
  times?: number;
  /** From one to the next, along a line. */
  step?: Readonly<Vector3Tuple>;
  /** Radius of a level circle round `at`; its first piece stands at `from`, toward +x when absent. */
  ring?: number;
  from?: number;
  /** Angle from one to the next; an even share of the circle when absent. */
  apart?: number;
  /** Their +z looks away from the circle's middle. */
  isFacingOut?: boolean;
  /** Once more on the other side of x = 0, mirrored. */
  isMirrored?: boolean;
}

/** Writes rows of pieces into the lists they name. `place` moves them all, as one building. */
export function writePieces<List extends string>(
  rows: readonly PieceRow<List>[],
  lists: Readonly<Record<List, PieceList>>,
  place?: Matrix4,
): void {
  for (const row of rows) {
    const shape = sharedShape(row.shape, row.sizes);
    const list = lists[row.list];
    const tint = row.tint === undefined ? undefined : new Color(row.tint);
    const { times = 1, isMirrored } = row.repeat ?? {};
    for (let k = 0; k < times; k += 1) {
      for (const side of isMirrored ? [-1, 1] : [1]) {
        list.add(shape, placeOf(row, k, side, place), tint);
      }
    }
  }
}

/** Where a building stands, turned about the vertical axis and scaled. */
export function placedAt(x: number, y: number, z: number, yaw = 0, scale = 1): Matrix4 {
  const turn = new Quaternion().setFromAxisAngle(AXES.y, yaw);
  return new Matrix4().compose(new Vector3(x, y, z), turn, new Vector3(scale, scale, scale));
}

function placeOf(
  { at = ORIGIN, turn, scale, repeat = {} }: PieceRow,
  k: number,
  side: number,
  all?: Matrix4,
) {
  const { times = 1, step, ring, from = 0, apart = (2 * Math.PI) / times } = repeat;
  middle.set(...at);
  if (step) middle.addScaledVector(point.set(...step), k);
  const angle = from + k * apart;
  if (ring !== undefined) middle.add(point.set(ring * Math.cos(angle), 0, ring * Math.sin(angle)));
  middle.x *= side;
  orientation.identity();
  for (const axis in turn) {
    const about = axis as keyof Turn;
    const by = turn[about]! * (about === 'x' ? 1 : side);
    orientation.premultiply(oneTurn.setFromAxisAngle(AXES[about], by));
  }
  if (repeat.isFacingOut) {
    orientation.premultiply(oneTurn.setFromAxisAngle(AXES.y, side * (Math.PI / 2 - angle)));
  }
  if (scale) size.set(...scale);
  else size.set(1, 1, 1);
  matrix.compose(middle, orientation, size);
  return all ? matrix.premultiply(all) : matrix;
}

const ORIGIN: Readonly<Vector3Tuple> = [0, 0, 0];
const AXES = { x: new Vector3(1, 0, 0), y: new Vector3(0, 1, 0), z: new Vector3(0, 0, 1) };
const middle = new Vector3();
const point = new Vector3();
const size = new Vector3();
const orientation = new Quaternion();
const oneTurn = new Quaternion();
const matrix = new Matrix4();
