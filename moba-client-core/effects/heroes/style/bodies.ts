import { type BufferGeometry, Float32BufferAttribute, Matrix4 } from 'three';
import { shared } from '#client/effects/system/effect-pool';
import { createSurface } from '#client/effects/toolkit/strip-geometries';
import { TURN } from '#core/kernel/geometry';

/**
 * Solid bodies out of few facets, told by their outline: arrowheads, steles, petals. They fly along +z or stand along
 * +y, in metres. `glow` runs from 0.6, the body's own colour, to 1, white hot.
 */

const bodies: BufferGeometry[] = [];

/** Frees what the graphics card holds of them; a view that is still open uploads them again. */
export function disposeBodies(): void {
  for (const body of bodies) body.dispose();
}

/** Makes one lasting body of some parts. Call it once, when the module loads. */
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

/** Three corners to a facet, each seen from outside. */
export type Facets = readonly Corner[];

/** Turned round the z axis: rings of a radius at a place along it, from tail to head. */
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

/** A flat piece in the plane of x and z, seen from both sides: a fan of facets round its first corner. */
export function plate(outline: readonly (readonly [x: number, z: number, glow?: number])[]): Facets {
  const corners = outline.map(([x, z, glow = 0.66]): Corner => ({ at: [x, 0, z], glow }));
  return corners.slice(2).flatMap((last, k) => {
    const [first, middle] = [corners[0]!, corners[k + 1]!];
    return [first, middle, last, first, last, middle];
  });
}

/** A strip between two edges, seen from both sides, of which the second glows. `edgesAt` runs from 0 to 1 along it. */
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

/** A flat sickle with its edge ahead: part of a ring round the origin, from `-half` to `half` radians. */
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

/** Turned about x, y and z in that order, then moved. */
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

/** So many of a part round the z axis, as the feathers of an arrow. */
export function aroundWay(count: number, part: Facets): Facets {
  return repeated(count, part, (angle) => [0, 0, angle]);
}

/** So many of a part round the y axis, as the plates of a shield. */
export function aroundBody(count: number, part: Facets): Facets {
  return repeated(count, part, (angle) => [0, angle, 0]);
}

function repeated(count: number, part: Facets, turnAt: (angle: number) => Triple): Facets {
  return Array.from({ length: count }, (_, k) => placed(part, { turn: turnAt((TURN * k) / count) })).flat();
}

/** Stands a part that lies along z upright. */
export function upright(part: Facets): Facets {
  return placed(part, { turn: [-Math.PI / 2, 0, 0] });
}
