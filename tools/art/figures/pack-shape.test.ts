/*
 * Checks that packing and unpacking a small sculpture keeps its triangles. Both shapes are turned
 * into lists of corner values and compared without regard to order, because packing rearranges
 * vertices and triangles.
 */
import { expect, it } from 'vitest';
import { GOLD, matte } from '#client/assets/fallback/figure-palette';
import type { FigureShape } from '#client/assets/fallback/figure-shape';
import { unpackShape } from '#client/assets/fallback/packed-shape';
import { ball, box, hewn } from '#client/assets/fallback/solids';
import { packShape } from './pack-shape';
import { dyes, sculpt } from './shapes';

it('gives every triangle back as it was sculpted, and leaves open what a figure brings', () => {
  const { glow } = dyes([], ['glow']);
  const sculpted = sculpt(1, (s) => {
    s.add(box(0.6, 1, 0.4), matte(0x808080), { at: [0.2, 0.5, 0] });
    const wing = { kind: 'wing', joint: [0.1, 0.2], share: 1 } as const;
    // The negative scale mirrors the box, which covers winding and normals as well as a moving
    // limb.
    s.add(hewn(box(0.3, 0.2, 0.4)), GOLD, { scale: [-1, 1, 1], limb: wing });
    s.add(ball(0.3, 5, 4), { ...glow, color: 0xffd25a }, { at: [-1.5, 0.4, 0.7] });
  });
  const packed = packShape(sculpted);
  // Of the dyed surface, just the dye name and the colour set above may remain; fields without a
  // finite number are dropped.
  expect(packed.surfaces).toEqual([matte(0x808080), GOLD, { dye: 'glow', color: 0xffd25a }]);

  const found = trianglesOf(unpackShape(packed));
  // A sphere has triangles without an area at its poles.
  const wanted = trianglesOf(sculpted).filter(
    ([a, b, c]) => ![b, c].some((one) => isAt(a!, one!)) && !isAt(b!, c!),
  );
  expect(found).toHaveLength(wanted.length);
  // The equal count rules out extra triangles, and this search rules out missing ones.
  for (const triangle of wanted) expect(found.some((one) => isLike(one, triangle))).toBe(true);
});

/** Position, normal, brightness, surface and movement of each corner. */
function trianglesOf({ positions, normals, shades, surfaceOf, swings, indices }: FigureShape): number[][][] {
  const corners = Array.from(indices, (i) => [
    ...positions.subarray(i * 3, i * 3 + 3),
    ...normals.subarray(i * 3, i * 3 + 3),
    shades[i * 3]!,
    surfaceOf[i]!,
    ...swings.subarray(i * 4, i * 4 + 4),
  ]);
  return Array.from({ length: corners.length / 3 }, (_, k) => corners.slice(k * 3, k * 3 + 3));
}

function isAt(a: number[], b: number[]): boolean {
  return [0, 1, 2].every((axis) => Math.abs(a[axis]! - b[axis]!) < 0.001);
}

/** Compares triangles, whichever corner comes first. */
function isLike(a: number[][], b: number[][]): boolean {
  // Tries the three rotations but no reversed order, so a triangle that was flipped inside out
  // fails. The tolerance of 0.02 absorbs the rounding of positions, normals and shades.
  return [0, 1, 2].some((turn) =>
    a.every((corner, k) => corner.every((value, at) => Math.abs(value - b[(k + turn) % 3]![at]!) < 0.02)),
  );
}
