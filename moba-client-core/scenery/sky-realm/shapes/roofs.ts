/*
 * Generates two kinds of roof as plain triangles for a TriangleList. The hall roof bends a
 * rectangular grid by formulas and repeats it lower down as its underside; the eaves roof stacks
 * four star-like rings, closes them with an apex and adds a shallow fan below. In both, the order
 * of corners decides which side is visible, so upper and lower faces are wound in opposite ways.
 */
import type { BufferGeometry } from 'three';
import { type Corner, TriangleList } from '#client/scenery/sky-realm/shapes/triangle-list';
import { clamp } from '#core/kernel/geometry';

const COLUMNS = 16;
const ROWS = 12;
const THICKNESS = 0.26;

/**
 * The hipped roof of a hall: a concave slope from the ridge to wide eaves with raised corners. The origin is
 * the centre of the eaves.
 */
export function createChineseHallRoofGeo(
  width: number,
  depth: number,
  rise: number,
  flare = 1.24,
  cornerLift = 0.55,
): BufferGeometry {
  const halfWidth = width / 2;
  const halfDepth = depth / 2;
  // A width of 10 gives a ridge from -2.2 to 2.2. The minimum keeps a ridge on tiny roofs.
  const halfRidge = Math.max(0.2, 0.44 * halfWidth);
  const cornerAt = (row: number, column: number): Corner => {
    const s = (2 * column) / COLUMNS - 1;
    const t = (2 * row) / ROWS - 1;
    const m = Math.abs(s);
    const n = Math.abs(t);
    // 1 at the four corners and 0 on both centre lines, so the lift and extra reach fade out along
    // the eaves.
    const corner = (m * n) ** 1.35;
    const spread = 1 + (flare - 1) * Math.max(m, n) ** 1.6 + 0.14 * corner;
    const beyondRidge = Math.max(0, m * halfWidth - halfRidge);
    // 0 on the ridge and 1 along the whole edge. The cap matters because a slope above 1 would
    // raise a negative number to a fractional power and give NaN.
    const slope = Math.min(1, Math.hypot(beyondRidge / Math.max(0.01, halfWidth - halfRidge), n));
    // The exponent makes the slope concave: halfway down the middle of a rise of 3, the height is
    // 3 * 0.5 ** 1.55, about 1.02 instead of 1.5.
    const height = rise * (1 - slope) ** 1.55 + cornerLift * corner;
    const isLongSide = n >= m;
    const along = 0.5 * (isLongSide ? s : t) + 0.5;
    const tiles = isLongSide ? Math.max(2, width / 2.4) : Math.max(1.5, depth / 2.4);
    const v = clamp(1 - slope, 0.02, 0.98);
    return [s * halfWidth * spread, height, t * halfDepth * spread, along * tiles, v];
  };
  const triangles = new TriangleList();
  for (let row = 0; row < ROWS; row += 1) {
    for (let column = 0; column < COLUMNS; column += 1) {
      const a = cornerAt(row, column);
      const b = cornerAt(row, column + 1);
      const c = cornerAt(row + 1, column);
      const e = cornerAt(row + 1, column + 1);
      triangles.add(a, c, e);
      triangles.add(a, e, b);
      // Reversed order, so that the lowered copy faces down.
      triangles.add(underside(a), underside(e), underside(c));
      triangles.add(underside(a), underside(b), underside(e));
    }
  }
  return triangles.build();
}

function underside([x, y, z, u]: Corner): Corner {
  return [x, y - THICKNESS, z, u, 0.92];
}

/** For each ring: radius and height as shares, how far the corners stick out, and how far they are raised. */
const EAVES_RINGS = [
  { radius: 1.18, height: 0, corner: 1.12, lift: 1, v: 0.02 },
  { radius: 0.86, height: 0.24, corner: 1.05, lift: 0.35, v: 0.34 },
  { radius: 0.52, height: 0.62, corner: 1.01, lift: 0, v: 0.68 },
  { radius: 0.14, height: 1, corner: 1, lift: 0, v: 0.94 },
] as const;
/** The corners of the third ring are raised by this, independently of the eaves. */
const UPPER_LIFT = 0.06;

/** The pointed roof of a tower or pavilion, with raised corners. */
export function createOctagonalEavesRoofGeo(
  radius: number,
  height: number,
  sides = 8,
  cornerLift = 0.48,
): BufferGeometry {
  // Even points are corners and odd ones the middles of the sides. At radius 5 the eaves reach 5 *
  // 1.18 * 1.12 = 6.61 at a corner and 5.55 between corners.
  const points = 2 * sides;
  // A whole number, so the texture meets itself after the full circle; 8 sides give 6.
  const wraps = Math.max(2, Math.round(0.75 * sides));
  const rings = EAVES_RINGS.map((ring, index) =>
    Array.from({ length: points + 1 }, (_, j): Corner => {
      const isCorner = j % 2 === 0;
      const reach = radius * ring.radius * (isCorner ? ring.corner : 0.94);
      const lift = isCorner ? ring.lift * cornerLift + (index === 2 ? UPPER_LIFT : 0) : 0;
      const angle = (Math.PI * (j % points)) / sides;
      const y = ring.height * height + lift;
      return [reach * Math.cos(angle), y, reach * Math.sin(angle), (wraps * j) / points, ring.v];
    }),
  );
  const triangles = new TriangleList();
  for (let j = 0; j < points; j += 1) {
    for (let ring = 0; ring + 1 < rings.length; ring += 1) {
      const low = rings[ring]!;
      const high = rings[ring + 1]!;
      triangles.add(low[j]!, high[j]!, high[j + 1]!);
      triangles.add(low[j]!, high[j + 1]!, low[j + 1]!);
    }
    const top = rings.at(-1)!;
    // Every segment has its own apex corner with u halfway between its neighbours, so the texture
    // narrows evenly instead of twisting.
    const apex: Corner = [0, height + 0.35, 0, (wraps * (j + 0.5)) / points, 0.98];
    triangles.add(top[j]!, apex, top[j + 1]!);
    const [ax, ay, az] = rings[0]![j]!;
    const [bx, by, bz] = rings[0]![j + 1]!;
    // Closes the roof from below with a fan to a point slightly under the eaves.
    triangles.add([ax, ay, az, 0.5, 0.9], [bx, by, bz, 0.5, 0.9], [0, -0.15, 0, 0.5, 0.95]);
  }
  return triangles.build();
}
