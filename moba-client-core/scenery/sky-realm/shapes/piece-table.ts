import { Color, Matrix4, Quaternion, Vector3, type Vector3Tuple } from 'three';
import type { PieceList } from '#client/scenery/sky-realm/shapes/piece-list';
import { type ShapeName, sharedShape } from '#client/scenery/sky-realm/shapes/primitive-shapes';

/** One piece of a building, or several equal ones. Lengths are in metres, angles in radians. */
export interface PieceRow<List extends string = string> {
  /** The list whose material it uses. */
  list: List;
  shape: ShapeName;
  sizes: readonly number[];
  /** Position of its centre. For a roof, that of the centre of the eaves. */
  at?: Readonly<Vector3Tuple>;
  /** Rotation about its own centre, axis by axis in the order in which they are written. */
  turn?: Turn;
  /** Applied before the rotation. */
  scale?: Readonly<Vector3Tuple>;
  /** Only visible if the list keeps colours. */
  tint?: number;
  repeat?: Repeat;
}

type Turn = Partial<Record<'x' | 'y' | 'z', number>>;

interface Repeat {
  /** Number of pieces. Defaults to 1. */
  times?: number;
  /** Offset from one piece to the next, along a line. */
  step?: Readonly<Vector3Tuple>;
  /**
   * Radius of a horizontal circle around `at`. The first piece is at the angle `from`, which defaults to +x.
   */
  ring?: number;
  from?: number;
  /** Angle between neighbours. By default they are spread evenly over the whole circle. */
  apart?: number;
  /** Their +z axis points away from the centre of the circle. */
  isFacingOut?: boolean;
  /** Adds a mirrored copy on the other side of x = 0. */
  isMirrored?: boolean;
}

/** Adds the pieces to the lists that they name. `place` moves all of them together, as one building. */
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

/** Position of a building, with its rotation about the vertical axis and its scale. */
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
