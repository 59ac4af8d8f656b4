import { BufferAttribute, BufferGeometry, Color, ShapeUtils, Vector2 } from 'three';
import { GROUND_LAYERS, type GroundLayer } from '#client/map/ground-textures';

/** What a stone body shows on its flanks and on its level faces. */
export interface StoneLook {
  side: GroundLayer;
  top: GroundLayer;
  tint: number;
  /** A body without a lid, such as a parapet round a walkway. */
  isOpen?: boolean;
}

/** One line of an outline's cross-section: how far out it lies and how high. */
export interface StoneRing {
  out: number;
  height: number;
}

/**
 * Joins stone bodies with flat facets into one geometry for the stone material. Positions are scene
 * metres.
 */
export class StoneMeshBuilder {
  private readonly positions: number[] = [];
  private readonly colors: number[] = [];
  private readonly layers: number[] = [];

  /** A quadrilateral or triangle whose corners run counter-clockwise as seen from outside. */
  addFace(look: StoneLook, ...corners: readonly (readonly [number, number, number])[]): void {
    const { r, g, b } = new Color(look.tint);
    const side = GROUND_LAYERS.indexOf(look.side);
    const top = GROUND_LAYERS.indexOf(look.top);
    for (let k = 1; k + 1 < corners.length; k += 1) {
      for (const corner of [corners[0]!, corners[k]!, corners[k + 1]!]) {
        this.positions.push(...corner);
        this.colors.push(r, g, b);
        this.layers.push(side, top);
      }
    }
  }

  /**
   * Raises a closed outline (scene x and z, counter-clockwise on the map) through its rings, from
   * the lowest to the highest, and closes it on top. `bend` shifts single points of a ring.
   */
  addBody(
    outline: readonly Vector2[],
    rings: readonly StoneRing[],
    look: StoneLook,
    bend: (point: number, ring: number) => StoneRing = () => ({ out: 0, height: 0 }),
  ): void {
    const normals = outwardNormals(outline);
    // Far from the outline, neighbouring points must not cross each other's way.
    const inner = smoothNormals(normals, 2);
    const points = rings.map((ring, ringIndex) =>
      outline.map((point, index): [number, number, number] => {
        const shift = bend(index, ringIndex);
        const out = ring.out + shift.out;
        const normal = (Math.abs(ring.out) > 0.25 ? inner : normals)[index]!;
        return [point.x + normal.x * out, ring.height + shift.height, point.y + normal.y * out];
      }),
    );
    for (let ring = 0; ring + 1 < rings.length; ring += 1) {
      for (let k = 0; k < outline.length; k += 1) {
        const next = (k + 1) % outline.length;
        const lower = points[ring]!;
        const upper = points[ring + 1]!;
        this.addFace(look, lower[k]!, lower[next]!, upper[next]!, upper[k]!);
      }
    }
    if (look.isOpen) return;
    const cap = points[rings.length - 1]!;
    const flat = cap.map(([x, , z]) => new Vector2(x, -z));
    for (const [a = 0, b = 0, c = 0] of ShapeUtils.triangulateShape(flat, [])) {
      this.addFace(look, cap[a]!, cap[b]!, cap[c]!);
    }
  }

  build(): BufferGeometry {
    const geometry = new BufferGeometry();
    geometry.setAttribute('position', new BufferAttribute(new Float32Array(this.positions), 3));
    geometry.setAttribute('color', new BufferAttribute(new Float32Array(this.colors), 3));
    geometry.setAttribute('layers', new BufferAttribute(new Float32Array(this.layers), 2));
    geometry.computeVertexNormals();
    return geometry;
  }
}

/** Unit normals of a closed outline that is counter-clockwise on the map, in scene x and z. */
export function outwardNormals(outline: readonly Vector2[]): Vector2[] {
  return outline.map((_, index) => {
    const former = outline[(index + outline.length - 1) % outline.length]!;
    const next = outline[(index + 1) % outline.length]!;
    // The map's y runs against the scene's z, so the outline turns the other way there.
    return new Vector2(-(next.y - former.y), next.x - former.x).normalize();
  });
}

/** Every normal averaged with those of its neighbours up to `reach` points away. */
export function smoothNormals(normals: readonly Vector2[], reach: number): Vector2[] {
  const count = normals.length;
  return normals.map((normal, at) => {
    const sum = normal.clone();
    for (let k = 1; k <= reach; k += 1)
      sum.add(normals[(at + k) % count]!).add(normals[(at + count - (k % count)) % count]!);
    return sum.normalize();
  });
}

/** The same outline with its corners `spacing` apart, as evenly as its length allows. */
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
