/*
 * Merges eight stretched balls into one geometry for a cloud. The table of centres and sizes is
 * turned into piece rows once, when the module loads, and each call writes those rows into a new
 * list.
 */
import type { BufferGeometry, Vector3Tuple } from 'three';
import { PieceList } from '#client/scenery/sky-realm/shapes/piece-list';
import { type PieceRow, writePieces } from '#client/scenery/sky-realm/shapes/piece-table';

/** A piece of cloud, 18 m wide, that is repeated for all clouds. */
export function createCloudPuffGeo(): BufferGeometry {
  const puff = new PieceList();
  writePieces(PUFFS, { puff });
  return puff.build();
}

/** Centre and size of each sphere. */
const BALLS: readonly { at: Vector3Tuple; scale: Vector3Tuple }[] = [
  { at: [0, 0.3, 0], scale: [5.2, 2.2, 3.6] },
  { at: [-4.1, -0.25, 0.7], scale: [3.8, 1.75, 2.9] },
  { at: [4.2, -0.2, -0.5], scale: [3.9, 1.85, 3] },
  { at: [-1.8, 0.85, -1.2], scale: [3.1, 1.7, 2.5] },
  { at: [2.1, 0.75, 1.1], scale: [2.9, 1.6, 2.4] },
  { at: [0.2, -0.45, 2], scale: [3.6, 1.35, 2.3] },
  { at: [-6.6, -0.55, -0.2], scale: [2.4, 1.15, 2] },
  { at: [6.8, -0.5, 0.3], scale: [2.5, 1.2, 2.1] },
];
/**
 * The ball has a radius of 1, so `scale` gives its half widths. In x, the cloud runs from -6.6 -
 * 2.4 = -9 to 6.8 + 2.5 = 9.3.
 */
const PUFFS = BALLS.map(
  (ball): PieceRow<'puff'> => ({ list: 'puff', shape: 'icosahedron', sizes: [1, 1], ...ball }),
);
