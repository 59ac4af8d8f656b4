import { BufferAttribute, BufferGeometry, Color, ShapeUtils, Vector2 } from 'three';
import { GROUND_LAYERS, type GroundLayer } from '#client/map/procedural/ground-layers';

/** The ground layers and tints of a stone body, for its sides and its top. */
export interface StoneLook {
  side: GroundLayer;
  top: GroundLayer;
  tint: number;
  /** Has no top face, like a parapet around a walkway. */
  isOpen?: boolean;
  /** 0 makes every facet visible; 1 makes the body look round. */
  roundness?: number;
  /** Tint of the top face, if it differs. */
  lidTint?: number;
}

/** One level of a body: how far it is outside the outline, and its height. */
export interface StoneRing {
  out: number;
  height: number;
  /** Tint of the stone at this level. Defaults to that of the look. */
  tint?: number;
}

type Point = readonly [number, number, number];

/** Joins stone bodies into one geometry for the stone material. Positions are in scene metres. */
export class StoneMeshBuilder {
  private readonly positions = new FloatList(3);
  private readonly normals = new FloatList(3);
  private readonly colors = new FloatList(3);
  private readonly layers = new FloatList(2);

  /** A flat face. Its corners must be given counter-clockwise as seen from outside. */
  addFace(look: StoneLook, ...corners: readonly Point[]): void {
    const tint = new Color(look.tint);
    this.addShadedFace(look, corners, [tint]);
  }

  /** The same with one tint per corner. The last one also applies to all further corners. */
  addShadedFace(look: StoneLook, corners: readonly Point[], tints: readonly Color[]): void {
    const brush = brushOf(look);
    const tintOf = (corner: number) => tints[Math.min(corner, tints.length - 1)]!;
    for (let k = 1; k + 1 < corners.length; k += 1) {
      const [a, b, c] = [corners[0]!, corners[k]!, corners[k + 1]!];
      const normal = unitNormal(a, b, c);
      this.pushCorner(a, normal, normal, tintOf(0), brush);
      this.pushCorner(b, normal, normal, tintOf(k), brush);
      this.pushCorner(c, normal, normal, tintOf(k + 1), brush);
    }
  }

  /**
   * Builds a body from a closed outline (scene x and z, counter-clockwise on the map) and its levels from
   * bottom to top, and closes it at the top. `bend` can move individual points of a level.
   */
  addBody(
    outline: readonly Vector2[],
    rings: readonly StoneRing[],
    look: StoneLook,
    bend: (point: number, ring: number) => StoneRing = straight,
  ): void {
    const normals = outwardNormals(outline);
    // Far outside the outline, the lines from neighbouring points must not cross.
    const inner = smoothNormals(normals, 2);
    const tints: Color[][] = [];
    const points = rings.map((ring, ringIndex) => {
      const ringTint = new Color(ring.tint ?? look.tint);
      const row: Color[] = [];
      tints.push(row);
      return outline.map((point, index): Point => {
        const shift = bend(index, ringIndex);
        const out = ring.out + shift.out;
        const normal = (Math.abs(ring.out) > 0.25 ? inner : normals)[index]!;
        row.push(shift.tint === undefined ? ringTint : new Color(shift.tint));
        return [point.x + normal.x * out, ring.height + shift.height, point.y + normal.y * out];
      });
    });
    const round = look.roundness ? points.map((_, ring) => ringNormals(points, ring)) : null;
    const brush = brushOf(look);
    const corners = look.isOpen ? cornersOf(outline) : [...outline.keys()];
    for (let ring = 0; ring + 1 < rings.length; ring += 1) {
      const low = points[ring]!;
      const high = points[ring + 1]!;
      const lowTint = tints[ring]!;
      const highTint = tints[ring + 1]!;
      const lowRound = round?.[ring];
      const highRound = round?.[ring + 1];
      for (let k = 0; k < corners.length; k += 1) {
        const [at, next] = [corners[k]!, corners[(k + 1) % corners.length]!];
        const first = unitNormal(low[at]!, low[next]!, high[next]!);
        this.pushCorner(low[at]!, first, lowRound?.[at] ?? first, lowTint[at]!, brush);
        this.pushCorner(low[next]!, first, lowRound?.[next] ?? first, lowTint[next]!, brush);
        this.pushCorner(high[next]!, first, highRound?.[next] ?? first, highTint[next]!, brush);
        const second = unitNormal(low[at]!, high[next]!, high[at]!);
        this.pushCorner(low[at]!, second, lowRound?.[at] ?? second, lowTint[at]!, brush);
        this.pushCorner(high[next]!, second, highRound?.[next] ?? second, highTint[next]!, brush);
        this.pushCorner(high[at]!, second, highRound?.[at] ?? second, highTint[at]!, brush);
      }
    }
    if (!look.isOpen) this.addLid(points[rings.length - 1]!, look);
  }

  build(): BufferGeometry {
    const geometry = new BufferGeometry();
    geometry.setAttribute('position', this.positions.toAttribute());
    geometry.setAttribute('normal', this.normals.toAttribute());
    geometry.setAttribute('color', this.colors.toAttribute());
    geometry.setAttribute('layers', this.layers.toAttribute());
    return geometry;
  }

  /** All triangles get the normal of a level face, because narrow ones would be lit unevenly. */
  private addLid(rim: readonly Point[], look: StoneLook): void {
    const brush = brushOf(look);
    const tint = new Color(look.lidTint ?? look.tint);
    const flat = rim.map(([x, , z]) => new Vector2(x, -z));
    for (const face of ShapeUtils.triangulateShape(flat, [])) {
      for (const corner of face) this.pushCorner(rim[corner]!, UP, UP, tint, brush);
    }
  }

  /** `round` is the normal of the smooth body that the facet approximates. */
  private pushCorner(at: Point, flat: Point, round: Point, tint: Color, brush: StoneBrush): void {
    const { roundness: share } = brush;
    this.positions.push(at[0], at[1], at[2]);
    this.normals.push(
      flat[0] + (round[0] - flat[0]) * share,
      flat[1] + (round[1] - flat[1]) * share,
      flat[2] + (round[2] - flat[2]) * share,
    );
    this.colors.push(tint.r, tint.g, tint.b);
    this.layers.push(brush.side, brush.top);
  }
}

interface StoneBrush {
  roundness: number;
  /** Indexes of ground layers for the sides and the top. */
  side: number;
  top: number;
}

function brushOf({ side, top, roundness = 0 }: StoneLook): StoneBrush {
  return { roundness, side: GROUND_LAYERS.indexOf(side), top: GROUND_LAYERS.indexOf(top) };
}

/** Collects hundreds of thousands of numbers in a typed array that grows as needed. */
class FloatList {
  private values = new Float32Array(1 << 11);
  private length = 0;

  constructor(private readonly itemSize: number) {}

  push(a: number, b: number, c?: number): void {
    if (this.length + 3 > this.values.length) {
      const larger = new Float32Array(this.values.length * 2);
      larger.set(this.values);
      this.values = larger;
    }
    this.values[this.length] = a;
    this.values[this.length + 1] = b;
    if (c !== undefined) this.values[this.length + 2] = c;
    this.length += this.itemSize;
  }

  toAttribute(): BufferAttribute {
    return new BufferAttribute(this.values.slice(0, this.length), this.itemSize);
  }
}

const UP: Point = [0, 1, 0];
const NO_SHIFT: StoneRing = { out: 0, height: 0 };
const straight = () => NO_SHIFT;

/** The normals of the smooth body at the points of one level. */
function ringNormals(points: readonly (readonly Point[])[], ring: number): Point[] {
  const row = points[ring]!;
  const below = points[Math.max(0, ring - 1)]!;
  const above = points[Math.min(points.length - 1, ring + 1)]!;
  return row.map((_, k) => {
    const former = row[(k + row.length - 1) % row.length]!;
    const next = row[(k + 1) % row.length]!;
    return unitNormal(former, next, [
      former[0] + above[k]![0] - below[k]![0],
      former[1] + above[k]![1] - below[k]![1],
      former[2] + above[k]![2] - below[k]![2],
    ]);
  });
}

function unitNormal(a: Point, b: Point, c: Point): Point {
  const ux = b[0] - a[0];
  const uy = b[1] - a[1];
  const uz = b[2] - a[2];
  const vx = c[0] - a[0];
  const vy = c[1] - a[1];
  const vz = c[2] - a[2];
  const x = uy * vz - uz * vy;
  const y = uz * vx - ux * vz;
  const z = ux * vy - uy * vx;
  const length = Math.sqrt(x * x + y * y + z * z) || 1;
  return [x / length, y / length, z / length];
}

/** Points that a smooth wall needs: its bends, and every eighth of its straight parts. */
function cornersOf(outline: readonly Vector2[]): number[] {
  const count = outline.length;
  return [...outline.keys()].filter((at) => {
    const { x, y } = outline[at]!;
    const from = outline[(at + count - 1) % count]!;
    const to = outline[(at + 1) % count]!;
    const area = (to.x - from.x) * (y - from.y) - (to.y - from.y) * (x - from.x);
    return at % 8 === 0 || Math.abs(area) > STRAIGHT_WITHIN_M * from.distanceTo(to);
  });
}

/** Eight points further, even an even curve is then only about 2 cm off. */
const STRAIGHT_WITHIN_M = 0.00125;

/** Unit normals in scene x and z. The outline must be counter-clockwise on the map. */
export function outwardNormals(outline: readonly Vector2[]): Vector2[] {
  return outline.map((_, index) => {
    const former = outline[(index + outline.length - 1) % outline.length]!;
    const next = outline[(index + 1) % outline.length]!;
    // The map's y axis points against the scene's z axis, so the direction of rotation is reversed there.
    return new Vector2(-(next.y - former.y), next.x - former.x).normalize();
  });
}

/** Averages each normal with those of its neighbours up to `reach` points away. */
export function smoothNormals(normals: readonly Vector2[], reach: number): Vector2[] {
  const count = normals.length;
  return normals.map((normal, at) => {
    const sum = normal.clone();
    for (let k = 1; k <= reach; k += 1)
      sum.add(normals[(at + k) % count]!).add(normals[(at + count - (k % count)) % count]!);
    return sum.normalize();
  });
}

/** The same outline with evenly distributed points about `spacing` apart. */
export function resampleOutline(outline: readonly Vector2[], spacing: number): Vector2[] {
  const lengths = outline.map((point, k) => point.distanceTo(outline[(k + 1) % outline.length]!));
  const total = lengths.reduce((sum, length) => sum + length, 0);
  const count = Math.max(6, Math.round(total / spacing));
  const points: Vector2[] = [];
  let edge = 0;
  let walked = 0;
  for (let k = 0; k < count; k += 1) {
    const target = (k / count) * total;
    while (edge + 1 < outline.length && walked + lengths[edge]! <= target) walked += lengths[edge++]!;
    const share = lengths[edge]! > 0 ? (target - walked) / lengths[edge]! : 0;
    points.push(outline[edge]!.clone().lerp(outline[(edge + 1) % outline.length]!, share));
  }
  return points;
}
