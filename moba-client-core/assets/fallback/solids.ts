import {
  BoxGeometry,
  BufferAttribute,
  BufferGeometry,
  CatmullRomCurve3,
  ConeGeometry,
  CylinderGeometry,
  ExtrudeGeometry,
  IcosahedronGeometry,
  LatheGeometry,
  OctahedronGeometry,
  PlaneGeometry,
  Shape,
  SphereGeometry,
  TorusGeometry,
  Vector2,
  Vector3,
} from 'three';
import type { Triple } from '#client/assets/fallback/figure-sculptor';
import { randomAt } from '#client/assets/tiling-noise';
import { twoSided } from '#client/assets/two-sided';

/** The basic solids of all figures. Lengths are in metres, and each solid is centred on its origin. */

export function cylinder(top: number, bottom: number, height: number, sides: number): BufferGeometry {
  return new CylinderGeometry(top, bottom, height, sides);
}

export function cone(radius: number, height: number, sides: number): BufferGeometry {
  return new ConeGeometry(radius, height, sides);
}

export function ball(radius: number, width = 10, rings = 8): BufferGeometry {
  return new SphereGeometry(radius, width, rings);
}

/** The part of a sphere above the given share of its height, for caps, hoods and shells. */
export function dome(radius: number, share = 0.5, width = 12): BufferGeometry {
  return new SphereGeometry(radius, width, 6, 0, Math.PI * 2, 0, Math.PI * share);
}

export function box(x: number, y: number, z: number): BufferGeometry {
  return new BoxGeometry(x, y, z);
}

/** Upright in the x-y plane by default. */
export function ring(radius: number, tube: number, arc = Math.PI * 2, sides = 20): BufferGeometry {
  return new TorusGeometry(radius, tube, 6, sides, arc);
}

export function crystal(radius: number, detail = 0): BufferGeometry {
  return new OctahedronGeometry(radius, detail);
}

/** Each `seed` gives a different shape. */
export function boulder(radius: number, seed = 0, detail = 0): BufferGeometry {
  const geometry = new IcosahedronGeometry(1, detail);
  const position = geometry.getAttribute('position');
  const corner = new Vector3();
  for (let i = 0; i < position.count; i += 1) {
    corner.fromBufferAttribute(position, i);
    // Corners at the same position get the same value, so that neighbouring faces stay connected.
    const place = directionKey(corner);
    corner.multiplyScalar(radius * (0.88 + 0.26 * randomAt(seed, place)));
    position.setXYZ(i, corner.x, corner.y, corner.z);
  }
  return hewn(geometry);
}

/** The same solid with flat faces, hard edges and slightly different brightness per face, like cut stone. */
export function hewn(solid: BufferGeometry): BufferGeometry {
  const geometry = solid.index ? solid.toNonIndexed() : solid;
  geometry.computeVertexNormals();
  const { array: normals } = geometry.getAttribute('normal');
  const shades = new Float32Array(normals.length);
  const normal = new Vector3();
  for (let at = 0; at < shades.length; at += 9) {
    const facing = directionKey(normal.fromArray(normals, at));
    shades.fill(0.84 + 0.26 * randomAt(0, facing), at, at + 9);
  }
  return geometry.setAttribute('color', new BufferAttribute(shades, 3));
}

/** An integer that is the same for directions that are nearly equal. */
function directionKey({ x, y, z }: Vector3): number {
  return Math.round(x * 7) + 16 * Math.round(y * 7) + 256 * Math.round(z * 7);
}

/** Rotates a profile of (radius, height) pairs about the vertical axis. */
export function turned(profile: readonly (readonly [number, number])[], sides = 14): BufferGeometry {
  return new LatheGeometry(
    profile.map(([radius, height]) => new Vector2(radius, height)),
    sides,
  );
}

/**
 * A robe with folds that get deeper toward the hem. The profile starts at the hem. Only the outside is
 * visible.
 */
export function draped(
  profile: readonly (readonly [number, number])[],
  folds: { count: number; depth: number },
): BufferGeometry {
  const sides = folds.count * 4;
  const geometry = turned(profile, sides);
  const position = geometry.getAttribute('position');
  const rings = profile.length;
  for (let i = 0; i < position.count; i += 1) {
    const side = Math.floor(i / rings);
    const down = 1 - (i % rings) / (rings - 1);
    const swell = 1 + folds.depth * down * Math.cos((side / sides) * folds.count * Math.PI * 2);
    position.setXYZ(i, position.getX(i) * swell, position.getY(i), position.getZ(i) * swell);
  }
  geometry.computeVertexNormals();
  return geometry;
}

/**
 * A rounded tube through points, for tails, horns and the bodies of dragons. `girth` sets its thickness from
 * 0 to 1 along the tube.
 */
export function tube(
  points: readonly Triple[],
  radius: number,
  girth: (t: number) => number = () => 1,
  detail: { along?: number; around?: number; isOpen?: boolean } = {},
): BufferGeometry {
  const { along = 16, around = 7, isOpen = false } = detail;
  const curve = new CatmullRomCurve3(points.map((point) => new Vector3(...point)));
  curve.arcLengthDivisions = points.length * 8;
  const { tangents, normals, binormals } = curve.computeFrenetFrames(along, false);
  const positions: number[] = [];
  const indices: number[] = [];
  const centre = new Vector3();
  const vertex = new Vector3();
  for (let row = 0; row <= along; row += 1) {
    curve.getPointAt(row / along, centre);
    const width = radius * girth(row / along);
    for (let k = 0; k < around; k += 1) {
      const angle = (k / around) * Math.PI * 2;
      vertex.copy(centre).addScaledVector(normals[row]!, -width * Math.cos(angle));
      vertex.addScaledVector(binormals[row]!, width * Math.sin(angle)).toArray(positions, positions.length);
      const here = row * around + k;
      const next = row * around + ((k + 1) % around);
      if (row < along) indices.push(here, here + around, next, here + around, next + around, next);
    }
  }
  for (const end of isOpen ? [] : [0, 1]) {
    const tip = positions.length / 3;
    const row = end * along;
    const bulge = (end - 0.5) * radius * girth(end);
    curve.getPointAt(end, vertex).addScaledVector(tangents[row]!, bulge).toArray(positions, positions.length);
    for (let k = 0; k < around; k += 1) {
      indices.push(tip, row * around + ((k + end) % around), row * around + ((k + 1 - end) % around));
    }
  }
  return smoothSolid(positions, indices);
}

/**
 * Darkens a tube in a pattern of scales. `around` must be that of the tube, and a scale is `length` rings
 * long.
 */
export function scaled(body: BufferGeometry, around: number, length: number): BufferGeometry {
  const count = body.getAttribute('position').count;
  const shades = new Float32Array(count * 3);
  for (let i = 0; i < count; i += 1) {
    const ring = Math.floor(i / around);
    const isEdge = ring % (length * 2) < length;
    const isOdd = (i % around) % 2 === 1;
    shades.fill(isEdge === isOdd ? 0.74 : 1.12, i * 3, i * 3 + 3);
  }
  body.setAttribute('color', new BufferAttribute(shades, 3));
  return body;
}

/** A flat shape in the x-y plane with a thickness along z. */
export function plate(outline: readonly (readonly [number, number])[], thickness: number): BufferGeometry {
  const shape = new Shape(outline.map(([x, y]) => new Vector2(x, y)));
  const geometry = new ExtrudeGeometry(shape, { depth: thickness, bevelEnabled: false });
  return geometry.translate(0, 0, -thickness / 2);
}

/** The double-edged blade of a sword or spear, with its tip up and a ridge in the middle. */
export function blade(width: number, length: number, thickness: number): BufferGeometry {
  const w = width / 2;
  const t = thickness / 2;
  const neck = length * 0.8;
  const corners: Triple[] = [
    [-w, 0, 0],
    [0, 0, t],
    [w, 0, 0],
    [0, 0, -t],
    [-w, neck, 0],
    [0, neck, t],
    [w, neck, 0],
    [0, neck, -t],
    [0, length, 0],
  ];
  const faces = [
    [0, 1, 5, 4],
    [1, 2, 6, 5],
    [2, 3, 7, 6],
    [3, 0, 4, 7],
    [4, 5, 8],
    [5, 6, 8],
    [6, 7, 8],
    [7, 4, 8],
  ];
  return facetedSolid(corners, faces);
}

/** A cloth that hangs from `top` to `bottom` and curves around the figure's back. */
export function cloth(options: {
  topWidth: number;
  bottomWidth: number;
  top: number;
  bottom: number;
  /** Distance from the figure's back at the top and at the hem. */
  back: readonly [number, number];
  /** Creates only this part, from 0 at the top to 1 at the hem. All of it by default. */
  part?: readonly [number, number];
}): BufferGeometry {
  const columns = 8;
  const rows = 5;
  const [from, to] = options.part ?? [0, 1];
  const geometry = new PlaneGeometry(1, 1, columns, rows);
  const position = geometry.getAttribute('position');
  for (let i = 0; i < position.count; i += 1) {
    const across = position.getX(i) * 2;
    const down = from + (to - from) * (0.5 - position.getY(i));
    const width = options.topWidth + (options.bottomWidth - options.topWidth) * down;
    const [near, far] = options.back;
    const fold = 0.03 * Math.sin(across * 7) * down;
    const back = near + (far - near) * down * down + fold - 0.3 * width * across * across;
    const height = options.top + (options.bottom - options.top) * down;
    position.setXYZ(i, (across * width) / 2, height, -back);
  }
  geometry.computeVertexNormals();
  return twoSided(geometry);
}

/**
 * A roof whose eaves curve outward and up at the corners, as on a pagoda. Between the corners, its lower edge
 * is at height 0.
 */
export function sweptRoof(options: {
  sides: number;
  innerRadius: number;
  outerRadius: number;
  height: number;
  /** How far the corners are raised. */
  lift: number;
  /** Number of sides that remain of a broken roof. */
  sidesLeft?: number;
}): BufferGeometry {
  const { sides, innerRadius, outerRadius, height, lift, sidesLeft = sides } = options;
  const perSide = 6;
  const rings = 4;
  const points = sidesLeft * perSide;
  const positions: number[] = [];
  const indices: number[] = [];
  for (let row = 0; row <= rings; row += 1) {
    const out = row / rings;
    for (let k = 0; k <= points; k += 1) {
      const angle = (k / (sides * perSide)) * Math.PI * 2;
      // 1 at the corners, 0 in the middle of a side.
      const toCorner = Math.abs(((k % perSide) / perSide) * 2 - 1);
      const corner = toCorner * toCorner;
      const flat = Math.cos(Math.PI / sides) / Math.cos(toCorner * (Math.PI / sides));
      const radius = innerRadius + (outerRadius * (1 + 0.1 * corner * out) - innerRadius) * out;
      const drop = height * (1 - out) * (1 - 0.45 * out);
      const rise = lift * corner * out * out * out;
      positions.push(Math.sin(angle) * radius * flat, drop + rise, Math.cos(angle) * radius * flat);
    }
  }
  const width = points + 1;
  for (let row = 0; row < rings; row += 1) {
    for (let k = 0; k < points; k += 1) {
      const a = row * width + k;
      indices.push(a, a + width, a + 1, a + 1, a + width, a + width + 1);
    }
  }
  const roof = twoSided(smoothSolid(positions, indices));
  // Rows of tiles run down from the ridge. The underside is darker.
  const corners = roof.getAttribute('position').count;
  const shades = new Float32Array(corners * 3);
  for (let i = 0; i < corners; i += 1) {
    const isUnderside = i >= corners / 2;
    const isGap = ((i % (corners / 2)) % width) % 2 === 1;
    shades.fill(isUnderside ? 0.42 : isGap ? 0.68 : 1.12, i * 3, i * 3 + 3);
  }
  roof.setAttribute('color', new BufferAttribute(shades, 3));
  return roof;
}

function smoothSolid(positions: readonly number[], indices: number[]): BufferGeometry {
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(new Float32Array(positions), 3));
  geometry.setIndex(indices);
  geometry.computeVertexNormals();
  return geometry;
}

/** Flat faces over shared corners. Corner numbers are counter-clockwise as seen from outside. */
function facetedSolid(corners: readonly Triple[], faces: readonly (readonly number[])[]): BufferGeometry {
  const positions: number[] = [];
  for (const face of faces) {
    for (let k = 1; k + 1 < face.length; k += 1) {
      for (const corner of [face[0], face[k], face[k + 1]]) {
        positions.push(...(corners[corner ?? 0] ?? [0, 0, 0]));
      }
    }
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(new Float32Array(positions), 3));
  geometry.computeVertexNormals();
  return geometry;
}
