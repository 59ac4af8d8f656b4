/*
 * Describes an archway as a table of rows, each naming a list, a shape, its sizes and its
 * position, and passes that table to `writePieces` with the matrix that places the whole arch. The
 * tables are built once, when the module loads, and a call only reads them. The measures belong to
 * the arch's own space, with the ground at y = 0 and the middle at x = 0.
 */
import type { Matrix4 } from 'three';
import type { PieceList } from '#client/scenery/sky-realm/shapes/piece-list';
import { type PieceRow, writePieces } from '#client/scenery/sky-realm/shapes/piece-table';

type ArchList = 'jade' | 'pillar' | 'roof' | 'gold' | 'lantern';

/** A memorial archway of four posts and three roofs, 15 m wide along x. */
export function buildPaifangArchGeos(lists: Record<ArchList, PieceList>, place: Matrix4): void {
  writePieces(ARCH, lists, place);
}

/**
 * For rows that give only the piece at positive x. Pieces in the middle, at x = 0, go without it.
 */
const BOTH_SIDES = { isMirrored: true };

/** The inner posts are higher. */
const POSTS = [
  { x: 6, height: 6.2 },
  { x: 2.5, height: 8.2 },
].flatMap(({ x, height }): PieceRow<ArchList>[] => [
  { list: 'jade', shape: 'box', sizes: [1.15, 1.4, 1.8], at: [x, 1.7, 0], repeat: BOTH_SIDES },
  {
    list: 'pillar',
    shape: 'cylinder',
    sizes: [0.34, 0.4, height, 8],
    at: [x, 1.1 + height / 2, 0],
    repeat: BOTH_SIDES,
  },
  {
    list: 'gold',
    shape: 'cylinder',
    sizes: [0.54, 0.38, 0.36, 8],
    at: [x, 1 + height, 0],
    repeat: BOTH_SIDES,
  },
]);

/**
 * Has to come after `POSTS`, which is spread here while the module loads. The heights depend on
 * each other: an inner post is centred at 1.1 + 8.2 / 2 = 5.2, so it runs from the slab's top at
 * 1.1 up to 9.3, where the middle roof is placed.
 */
const ARCH: PieceRow<ArchList>[] = [
  { list: 'jade', shape: 'box', sizes: [15.2, 1.1, 4.2], at: [0, 0.55, 0] },
  ...POSTS,
  // Lintels and plaque
  { list: 'gold', shape: 'box', sizes: [13.2, 0.68, 0.72], at: [0, 7.2, 0] },
  { list: 'gold', shape: 'box', sizes: [6.2, 0.78, 0.78], at: [0, 8.9, 0] },
  { list: 'gold', shape: 'box', sizes: [2.9, 1.5, 0.44], at: [0, 8.15, 0.28] },
  { list: 'pillar', shape: 'box', sizes: [2.3, 1, 0.52], at: [0, 8.15, 0.3] },
  { list: 'lantern', shape: 'octahedron', sizes: [0.32], at: [0, 8.15, 0.6] },
  // Roofs
  { list: 'roof', shape: 'hallRoof', sizes: [7.6, 3.8, 2.3, 1.28, 0.82], at: [0, 9.3, 0] },
  { list: 'gold', shape: 'box', sizes: [4.2, 0.32, 0.32], at: [0, 11.65, 0] },
  { list: 'gold', shape: 'octahedron', sizes: [0.52], scale: [0.85, 1.55, 0.85], at: [0, 12.15, 0] },
  {
    list: 'roof',
    shape: 'hallRoof',
    sizes: [4.4, 3, 1.6, 1.25, 0.56],
    at: [4.4, 7.4, 0],
    repeat: BOTH_SIDES,
  },
  // Lanterns
  { list: 'gold', shape: 'cone', sizes: [0.36, 0.22, 6], at: [4.25, 6.66, 0], repeat: BOTH_SIDES },
  {
    list: 'lantern',
    shape: 'cylinder',
    sizes: [0.28, 0.22, 0.72, 8],
    at: [4.25, 6.2, 0],
    repeat: BOTH_SIDES,
  },
  { list: 'gold', shape: 'cylinder', sizes: [0.18, 0.24, 0.14, 6], at: [4.25, 5.78, 0], repeat: BOTH_SIDES },
];
