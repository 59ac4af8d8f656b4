/*
 * Builds a straight wall along the x axis around its own middle, then turns and moves it as a
 * whole to lie between two points on the ground. All rows are collected first and written with one
 * matrix, so the rows themselves need not know the wall's direction.
 */
import type { PieceList } from '#client/scenery/sky-realm/shapes/piece-list';
import { type PieceRow, placedAt, writePieces } from '#client/scenery/sky-realm/shapes/piece-table';

type BalustradeList = 'jade' | 'wall' | 'gold' | 'lantern';

export interface BalustradeRun {
  from: readonly [x: number, z: number];
  to: readonly [x: number, z: number];
  /**
   * The wall's body ends 0.15 above this height and extends downward from there.
   */
  y: number;
  isLow?: boolean;
}

/** A wall with a railing and a lantern on every third post. Nothing is built for lengths below 1 m. */
export function buildBalustradeWallGeos(
  lists: Record<BalustradeList, PieceList>,
  { from, to, y, isLow = false }: BalustradeRun,
): void {
  const dx = to[0] - from[0];
  const dz = to[1] - from[1];
  const length = Math.hypot(dx, dz);
  if (length < 1) return;
  const body = isLow ? 1.8 : 2.6;
  const rail = isLow ? 0.92 : 1.28;
  const rows: PieceRow<BalustradeList>[] = [
    { list: 'jade', shape: 'box', sizes: [length, body, 1.35], at: [0, 0.15 - body / 2, 0] },
    { list: 'gold', shape: 'box', sizes: [length + 0.1, 0.1, 1.44], at: [0, 0.18, 0] },
    { list: 'jade', shape: 'box', sizes: [length, 0.18, 0.32], at: [0, rail, 0] },
    { list: 'wall', shape: 'box', sizes: [length - 0.3, 0.52 * rail, 0.16], at: [0, 0.52 * rail, 0] },
  ];
  // A wall of 20 m gets floor(5.26) = 5 spans of 4 m each. Short walls still get two, so there is
  // a post in the middle.
  const spans = Math.max(2, Math.floor(length / 3.8));
  for (let i = 0; i <= spans; i += 1) {
    const x = -length / 2 + (length * i) / spans;
    // The last post is tall even when its number is no multiple of three: 5 spans give tall posts
    // 0, 3 and 5.
    const isTall = i % 3 === 0 || i === spans;
    const height = isTall ? (isLow ? 1.55 : 2.25) : rail + 0.28;
    rows.push({ list: 'jade', shape: 'box', sizes: [0.36, height, 0.36], at: [x, height / 2 + 0.15, 0] });
    if (isTall) rows.push(...lanternOn(x, height));
    else {
      const scale = [0.85, 1.35, 0.85] as const;
      rows.push({ list: 'jade', shape: 'octahedron', sizes: [0.2], scale, at: [x, height + 0.28, 0] });
    }
  }
  // A positive turn around y moves +x towards -z, hence the negated dz.
  writePieces(rows, lists, placedAt((from[0] + to[0]) / 2, y, (from[1] + to[1]) / 2, Math.atan2(-dz, dx)));
}

function lanternOn(x: number, height: number): PieceRow<BalustradeList>[] {
  return [
    { list: 'gold', shape: 'cylinder', sizes: [0.34, 0.26, 0.14, 6], at: [x, height + 0.2, 0] },
    { list: 'lantern', shape: 'cylinder', sizes: [0.24, 0.2, 0.44, 6], at: [x, height + 0.48, 0] },
    { list: 'gold', shape: 'cone', sizes: [0.4, 0.26, 6], at: [x, height + 0.8, 0] },
  ];
}
