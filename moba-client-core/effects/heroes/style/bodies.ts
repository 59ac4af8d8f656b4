import { type BufferGeometry, Float32BufferAttribute, Matrix4 } from 'three';
import { shared } from '#client/effects/system/effect-pool';
import { createSurface } from '#client/effects/toolkit/strip-geometries';
import { TURN } from '#core/kernel/geometry';

/**
 * Solid shapes with few facets that are recognisable by their outline, such as arrowheads, steles and petals.
 * They fly along +z or stand along +y, in metres. `glow` ranges from 0.6 (the shape's own colour) to 1 (white
 * hot).
 */

const bodies: BufferGeometry[] = [];

/** Releases their data on the graphics card. A view that is still open uploads them again. */
export function disposeBodies(): void {
  for (const body of bodies) body.dispose();
}

/** Merges parts into one shape that is kept for good. Call it only when a module loads. */
export function bodyOf(...parts: Facets[]): BufferGeometry {
  const corners = parts.flat();
  const geometry = createSurface(
    corners.flatMap(({ at }) => at),
    corners.flatMap(({ glow }) => [0.5, glow]),
    corners.map((_, k) => k),
  );
  geometry.setAttribute('normal', new Float32BufferAttribute(new Float32Array(3 * corners.length), 3));
  geometry.computeVertexNormals();
  geometry.computeBoundingBox();
  bodies.push(geometry);
  return shared(geometry);
}

interface Corner {
  at: readonly [x: number, y: number, z: number];
  glow: number;
}

/** Three corners per facet, counter-clockwise as seen from outside. */
export type Facets = readonly Corner[];

/** A solid of revolution about the z axis, given by its radii from back to front. */
export function spindle(
  rings: readonly (readonly [z: number, radius: number, glow?: number])[],
  sides = 5,
): Facets {
  const corners: Corner[] = [];
  const cornerOf = ([z, radius, glow = 0.64]: (typeof rings)[number], side: number): Corner => {
    const angle = (TURN * side) / sides;
    return { at: [radius * Math.cos(angle), radius * Math.sin(angle), z], glow };
  };
  for (let k = 1; k < rings.length; k += 1) {
    for (let side = 0; side < sides; side += 1) {
      const [a, b, c, d] = [
        cornerOf(rings[k - 1]!, side),
        cornerOf(rings[k - 1]!, side + 1),
        cornerOf(rings[k]!, side),
        cornerOf(rings[k]!, side + 1),
      ];
      corners.push(a, b, c, b, d, c);
    }
  }
  return corners;
}

/**
 * A flat shape in the plane of x and z, visible from both sides. Its facets form a fan around the first
 * corner.
 */
export function plate(outline: readonly (readonly [x: number, z: number, glow?: number])[]): Facets {
  const corners = outline.map(([x, z, glow = 0.66]): Corner => ({ at: [x, 0, z], glow }));
  return corners.slice(2).flatMap((last, k) => {
    const [first, middle] = [corners[0]!, corners[k + 1]!];
    return [first, middle, last, first, last, middle];
  });
}

/**
 * A strip between two edges, visible from both sides. The second edge glows. `edgesAt` is called with values
 * from 0 to 1 along the strip.
 */
export function band(steps: number, edgesAt: (t: number) => readonly [Triple, Triple], glow = 0.9): Facets {
  const stations = Array.from({ length: steps + 1 }, (_, k): Corner[] => {
    const [dull, bright] = edgesAt(k / steps);
    return [
      { at: dull, glow: 0.64 },
      { at: bright, glow },
    ];
  });
  return stations.slice(1).flatMap(([c, d], k) => {
    const [a, b] = stations[k]!;
    return [a!, b!, c!, b!, d!, c!, a!, c!, b!, b!, c!, d!];
  });
}

/**
 * A flat crescent with its sharp edge forward: a part of a ring around the origin, from `-half` to `half`
 * radians.
 */
export function crescent(radius: number, thick: number, half: number): Facets {
  return band(10, (t) => {
    const side = 2 * t - 1;
    const inner = radius - thick * Math.cos((Math.PI / 2) * side);
    const [x, z] = [Math.sin(half * side), Math.cos(half * side)];
    return [
      [inner * x, 0, inner * z],
      [radius * x, 0, radius * z],
    ];
  });
}

/** Rotates about x, y and z in this order, and then moves. */
export function placed(
  part: Facets,
  { turn = [0, 0, 0], move = [0, 0, 0], size = 1 }: { turn?: Triple; move?: Triple; size?: number | Triple },
): Facets {
  const [sx, sy, sz] = typeof size === 'number' ? [size, size, size] : size;
  const matrix = new Matrix4()
    .makeTranslation(...move)
    .multiply(new Matrix4().makeRotationZ(turn[2]))
    .multiply(new Matrix4().makeRotationY(turn[1]))
    .multiply(new Matrix4().makeRotationX(turn[0]))
    .multiply(new Matrix4().makeScale(sx, sy, sz));
  const m = matrix.elements;
  return part.map(({ at: [x, y, z], glow }) => ({
    at: [0, 1, 2].map(
      (row) => m[row]! * x + m[4 + row]! * y + m[8 + row]! * z + m[12 + row]!,
    ) as unknown as Triple,
    glow,
  }));
}

type Triple = readonly [x: number, y: number, z: number];

/** Repeats a part around the z axis, like the feathers of an arrow. */
export function aroundWay(count: number, part: Facets): Facets {
  return repeated(count, part, (angle) => [0, 0, angle]);
}

/** Repeats a part around the y axis, like the plates of a shield. */
export function aroundBody(count: number, part: Facets): Facets {
  return repeated(count, part, (angle) => [0, angle, 0]);
}

function repeated(count: number, part: Facets, turnAt: (angle: number) => Triple): Facets {
  return Array.from({ length: count }, (_, k) => placed(part, { turn: turnAt((TURN * k) / count) })).flat();
}

/** Rotates a part that lies along z so that it stands upright. */
export function upright(part: Facets): Facets {
  return placed(part, { turn: [-Math.PI / 2, 0, 0] });
}
