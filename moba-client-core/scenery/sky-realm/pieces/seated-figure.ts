/*
 * Assembles a seated figure from simple solids listed in one table, which `writePieces` adds to
 * two lists, one for the body and one for the pieces that glow. The table is in the figure's own
 * space, with the bottom of the seat at y = 0 and the front towards +z, and `place` moves the
 * result into the scene. Only the matrix and the lists differ between calls.
 */
import type { Matrix4 } from 'three';
import type { PieceList } from '#client/scenery/sky-realm/shapes/piece-list';
import { type PieceRow, writePieces } from '#client/scenery/sky-realm/shapes/piece-table';

/** A seated figure in meditation, 17 m high, which faces +z. */
export function buildPrimitiveBuddhaGeos(lists: Record<'body' | 'glow', PieceList>, place: Matrix4): void {
  writePieces(FIGURE, lists, place);
}

/**
 * Used for the knees and the pieces beside the head. The arms differ from each other, so each has
 * its own rows.
 */
const BOTH_SIDES = { isMirrored: true };

/**
 * Neighbouring pieces overlap so that no gaps show. The torso, for example, is 7.2 high and
 * centred at 6.4, so it starts at 2.8, inside the seat that ends at 3. Moving one piece can
 * therefore open a gap to the next.
 */
const FIGURE: PieceRow<'body' | 'glow'>[] = [
  // Seat and knees
  { list: 'body', shape: 'cylinder', sizes: [3.8, 5.6, 3, 12], scale: [1.18, 1, 0.78], at: [0, 1.5, 0.4] },
  {
    list: 'body',
    shape: 'sphere',
    sizes: [2.1, 10, 8],
    scale: [1.25, 0.76, 0.92],
    at: [4.2, 1.6, 1.3],
    repeat: BOTH_SIDES,
  },
  // Torso, chest and sash
  {
    list: 'body',
    shape: 'cylinder',
    sizes: [2.55, 3.45, 7.2, 12],
    scale: [1.08, 1, 0.76],
    at: [0, 6.4, -0.1],
  },
  { list: 'body', shape: 'sphere', sizes: [2.9, 12, 10], scale: [1.16, 0.85, 0.76], at: [0, 9.2, 0] },
  {
    list: 'body',
    shape: 'torus',
    sizes: [2.85, 0.48, 6, 16],
    scale: [1.05, 1.35, 0.68],
    turn: { z: -0.55 },
    at: [0, 7.6, 0.35],
  },
  // One arm lies in the lap, the other is raised.
  { list: 'body', shape: 'cylinder', sizes: [0.82, 0.95, 4.2, 8], turn: { z: 0.28 }, at: [-3.4, 7.1, 0.2] },
  {
    list: 'body',
    shape: 'cylinder',
    sizes: [0.72, 0.82, 3.6, 8],
    turn: { z: 0.46 * Math.PI },
    at: [-1.9, 4.6, 1.6],
  },
  { list: 'body', shape: 'cylinder', sizes: [0.82, 0.95, 4, 8], turn: { z: -0.34 }, at: [3.5, 7.3, 0.4] },
  {
    list: 'body',
    shape: 'cylinder',
    sizes: [0.68, 0.78, 3.4, 8],
    turn: { x: 0.22, z: 0.18 },
    at: [3.8, 7.4, 2],
  },
  { list: 'body', shape: 'sphere', sizes: [0.88, 8, 6], scale: [0.85, 1.25, 0.45], at: [3.6, 9.4, 2.4] },
  { list: 'glow', shape: 'octahedron', sizes: [0.75, 1], at: [0, 4.9, 2.35] },
  // Head
  { list: 'body', shape: 'cylinder', sizes: [1.05, 1.35, 1.5, 10], at: [0, 11.4, 0] },
  { list: 'body', shape: 'sphere', sizes: [2.05, 12, 10], scale: [0.92, 1.12, 0.96], at: [0, 13.7, 0.1] },
  { list: 'body', shape: 'sphere', sizes: [1.12, 10, 8], scale: [1, 0.95, 1], at: [0, 15.95, 0.05] },
  { list: 'glow', shape: 'octahedron', sizes: [0.48], at: [0, 17.1, 0.05] },
  { list: 'glow', shape: 'octahedron', sizes: [0.32], at: [0, 14.3, 2.02] },
  {
    list: 'body',
    shape: 'cylinder',
    sizes: [0.24, 0.32, 1.7, 6],
    at: [1.95, 13.2, 0.05],
    repeat: BOTH_SIDES,
  },
  { list: 'glow', shape: 'torus', sizes: [3.4, 0.28, 6, 20], at: [0, 13.9, -1.6] },
];
