import { MeshoptSimplifier } from 'meshoptimizer';
import { BufferAttribute, BufferGeometry, Vector3 } from 'three';
import type { Triple } from '#client/assets/fallback/figure-sculptor';
import { range } from '../modelling/shapes';
import { type MapFrame, toTexture } from './map-frame';

/* The surfaces from which maps are built, seen from above. */

type HeightField = (x: number, z: number) => number;

const SIDES = 72;

await MeshoptSimplifier.ready;

/** Rings around the centre. */
export function polarSheet(
  radii: readonly number[],
  heightAt: (r: number, x: number, z: number) => number,
): BufferGeometry {
  const points = radii.flatMap((r) =>
    range(SIDES).map((k): Triple => {
      const angle = (2 * Math.PI * k) / SIDES;
      const [x, z] = [r * Math.sin(angle), r * Math.cos(angle)];
      return [x, heightAt(r, x, z), z];
    }),
  );
  const sheet = ringedSheet(points, SIDES);
  // Vertices at the centre that belong only to flat triangles have no normal, so they get one here.
  const normals = sheet.getAttribute('normal');
  if (radii[0] === 0) for (const k of range(SIDES)) normals.setXYZ(k, 0, 1, 0);
  return sheet;
}

/** Nested squares around the centre, given by half their side length. */
export function frameSheet(halves: readonly number[], heightAt: HeightField, perSide = 120): BufferGeometry {
  const points = halves.flatMap((half) =>
    range(4 * perSide).map((k): Triple => {
      const along = (2 * (k % perSide)) / perSide - 1;
      const [x, z] = [
        [along, 1],
        [1, -along],
        [-along, -1],
        [-1, along],
      ][Math.floor(k / perSide)]!.map((share) => half * share) as [number, number];
      return [x, heightAt(x, z), z];
    }),
  );
  return ringedSheet(points, 4 * perSide);
}

/** A square grid with `perSide` points along each side, in rows along x, starting at the smallest z. */
export function gridSheet(
  halfSize: number,
  pointsPerSide: number,
  heights: ArrayLike<number>,
): BufferGeometry {
  const last = pointsPerSide - 1;
  const along = (k: number) => halfSize * ((2 * k) / last - 1);
  const positions = range(pointsPerSide ** 2).flatMap((k) => [
    along(k % pointsPerSide),
    heights[k]!,
    along(Math.floor(k / pointsPerSide)),
  ]);
  const corners = range(last ** 2).flatMap((cell) => {
    const at = (cell % last) + Math.floor(cell / last) * pointsPerSide;
    const below = at + pointsPerSide;
    return [at, below, at + 1, at + 1, below, below + 1];
  });
  return sheetOf(positions, corners);
}

/** A band along the points, level from side to side. */
export function ribbon(points: readonly Triple[], width: number): BufferGeometry {
  const positions = points.flatMap((point, k) => {
    const [x0, , z0] = points[Math.max(0, k - 1)]!;
    const [x1, , z1] = points[Math.min(points.length - 1, k + 1)]!;
    const across = new Vector3(z1 - z0, 0, x0 - x1).setLength(width / 2);
    const [x, y, z] = point;
    return [x - across.x, y, z - across.z, x + across.x, y, z + across.z];
  });
  const corners = range(points.length - 1).flatMap((k) => [0, 2, 1, 1, 2, 3].map((corner) => 2 * k + corner));
  return sheetOf(positions, corners);
}

/** Sets the texture coordinates to each point's position on the map's textures. */
export function mapUv(sheet: BufferGeometry, frame: MapFrame): BufferGeometry {
  const position = sheet.getAttribute('position');
  const uvs = range(position.count).flatMap((k) =>
    [position.getX(k), position.getZ(k)].map((along) => toTexture(frame, along)),
  );
  return sheet.setAttribute('uv', new BufferAttribute(new Float32Array(uvs), 2));
}

/** How much a vertex weighs whose removal would turn the light by a full radian, in metres of height. */
const LIGHT_M = 0.1;

/** Leaves out vertices whose absence nobody sees. The border stays as it is, and so do those that `isKept` names. */
export function thinOut(
  sheet: BufferGeometry,
  errorM: number,
  isKept: (x: number, z: number) => boolean = () => false,
): BufferGeometry {
  const { position, normal } = sheet.attributes as Record<'position' | 'normal', BufferAttribute>;
  const kept = Uint8Array.from(range(position.count), (k) =>
    Number(isKept(position.getX(k), position.getZ(k))),
  );
  const [corners] = MeshoptSimplifier.simplifyWithAttributes(
    Uint32Array.from(sheet.index!.array),
    position.array as Float32Array,
    3,
    normal.array as Float32Array,
    3,
    [LIGHT_M, LIGHT_M, LIGHT_M],
    kept,
    0,
    errorM,
    ['LockBorder', 'ErrorAbsolute'],
  );
  const places = new Map([...new Set(corners)].map((corner, place) => [corner, place]));
  const thin = new BufferGeometry().setIndex(Array.from(corners, (corner) => places.get(corner)!));
  for (const [name, { array }] of Object.entries({ position, normal }))
    thin.setAttribute(
      name,
      new BufferAttribute(
        Float32Array.from([...places.keys()].flatMap((k) => [...array.slice(3 * k, 3 * k + 3)])),
        3,
      ),
    );
  return thin;
}

function ringedSheet(points: readonly Triple[], perRing: number): BufferGeometry {
  const corners = range(points.length - perRing).flatMap((inner) => {
    const next = inner - (inner % perRing) + ((inner + 1) % perRing);
    return [inner, inner + perRing, next + perRing, inner, next + perRing, next];
  });
  return sheetOf(points.flat(), corners);
}

function sheetOf(positions: readonly number[], corners: number[]): BufferGeometry {
  const sheet = new BufferGeometry()
    .setAttribute('position', new BufferAttribute(new Float32Array(positions), 3))
    .setIndex(corners);
  sheet.computeVertexNormals();
  return sheet;
}
