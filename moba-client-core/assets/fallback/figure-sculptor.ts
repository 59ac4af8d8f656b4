import {
  BufferAttribute,
  BufferGeometry,
  Euler,
  Matrix3,
  Matrix4,
  Quaternion,
  Vector3,
  type Vector4Tuple,
} from 'three';
import { bakeOcclusion } from '#client/assets/fallback/figure-occlusion';
import { colorShape, type FigureShape, type Surface } from '#client/assets/fallback/figure-shape';
import { LIMB_KINDS } from '#client/render/figure-material';

export type Triple = readonly [number, number, number];

export interface Placement {
  at?: Triple;
  /** Rotation in radians, applied about x, then y, then z. */
  turn?: Triple;
  scale?: Triple | number;
  /** Makes the part move with the walk, or flap like a wing. */
  limb?: Limb;
}

export interface Limb {
  /**
   * Legs and free arms swing with the stride, the arm with the weapon attacks, capes and hair move like
   * cloth.
   */
  kind: (typeof LIMB_KINDS)[number];
  /** Position of the joint: (x, y) for a wing, (y, z) for all others. */
  joint: readonly [number, number];
  /** Share of the figure's swing. Opposite legs have opposite signs. */
  share: number;
}

const FIRST_CAPACITY = 2048;

/** A shape together with its original surfaces. */
export interface SculptedShape extends FigureShape {
  surfaces: readonly Surface[];
}

/** Joins solids into one shape that stores colour and surface per vertex. */
export class FigureSculptor {
  private positions = new Float32Array(FIRST_CAPACITY * 3);
  private normals = new Float32Array(FIRST_CAPACITY * 3);
  private shades = new Float32Array(FIRST_CAPACITY * 3);
  private readonly surfaceOf: number[] = [];
  private readonly swings: number[] = [];
  private readonly surfaces: Surface[] = [];
  private readonly indices: number[] = [];
  private readonly frames: SculptFrame[] = [{ matrix: new Matrix4(), limb: NO_LIMB }];

  /** If the solid has its own colours, they are multiplied with the colour of the surface. */
  add(solid: BufferGeometry, surface: Surface, placement: Placement = {}): this {
    const frame = this.frame();
    const matrix = frame.matrix.clone().multiply(placementMatrix(placement));
    const normalMatrix = new Matrix3().getNormalMatrix(matrix);
    const { array: points, count: added } = solid.getAttribute('position');
    const directions = solid.getAttribute('normal').array;
    const light = solid.getAttribute('color')?.array;
    const first = this.surfaceOf.length;
    this.reserve(first + added);
    const { positions, normals, shades } = this;
    const surfaceAt = this.surfaces.push(surface) - 1;
    const limb = placement.limb ? limbValues(placement.limb, frame.matrix) : frame.limb;
    const point = new Vector3();
    for (let i = 0; i < added; i += 1) {
      const from = i * 3;
      const to = (first + i) * 3;
      point.fromArray(points, from).applyMatrix4(matrix).toArray(positions, to);
      point.fromArray(directions, from).applyNormalMatrix(normalMatrix).toArray(normals, to);
      for (let k = 0; k < 3; k += 1) shades[to + k] = light ? light[from + k]! : 1;
      this.surfaceOf.push(surfaceAt);
      this.swings.push(...limb);
    }
    // In a mirrored part the order of the corners is reversed, because otherwise its inside would be visible.
    const isMirrored = matrix.determinant() < 0;
    const corners = solid.index?.array;
    const count = corners?.length ?? added;
    for (let i = 0; i < count; i += 1) {
      const corner = isMirrored ? i + 2 - 2 * (i % 3) : i;
      this.indices.push(first + (corners ? corners[corner]! : corner));
    }
    return this;
  }

  /** Everything that `work` adds is placed relative to the given position, and moves with its limb. */
  within(placement: Placement, work: () => void): this {
    const outer = this.frame();
    this.frames.push({
      matrix: outer.matrix.clone().multiply(placementMatrix(placement)),
      limb: placement.limb ? limbValues(placement.limb, outer.matrix) : outer.limb,
    });
    work();
    this.frames.pop();
    return this;
  }

  /** The joined geometry with its colours: see `shape`. */
  build(figureHeight = 0): BufferGeometry {
    const shape = this.shape(figureHeight);
    return colorShape(shape, shape.surfaces, new BufferGeometry());
  }

  /**
   * The joined shape. If a height is given, the figure is darkened where little light reaches it: in folds
   * and near the ground.
   */
  shape(figureHeight = 0): SculptedShape {
    const { surfaces, surfaceOf, indices } = this;
    const [positions, normals, shades] = [this.positions, this.normals, this.shades].map((list) =>
      list.slice(0, surfaceOf.length * 3),
    ) as [Float32Array, Float32Array, Float32Array];
    if (figureHeight > 0) {
      const skylight = bakeOcclusion({ positions, normals, indices });
      for (const [i, surface] of surfaceOf.entries()) {
        const aboveGround = Math.min(1, Math.max(0, positions[i * 3 + 1]! / figureHeight));
        // Parts that glow are not darkened by their surroundings.
        const skyShare = (surfaces[surface]!.glow ?? 0) > 0 ? 1 : skylight[i]!;
        const share = skyShare * (0.7 + 0.3 * Math.sqrt(aboveGround));
        for (let k = i * 3; k < i * 3 + 3; k += 1) shades[k]! *= share;
      }
    }
    const Indices = surfaceOf.length > 65535 ? Uint32Array : Uint16Array;
    return {
      positions,
      normals,
      shades,
      surfaces,
      surfaceOf,
      swings: Float32Array.from(this.swings),
      indices: Indices.from(indices),
      ball: ballRound(positions),
    };
  }

  private reserve(count: number): void {
    if (count * 3 <= this.positions.length) return;
    const enlarge = (list: Float32Array) => {
      const larger = new Float32Array(count * 6);
      larger.set(list);
      return larger;
    };
    this.positions = enlarge(this.positions);
    this.normals = enlarge(this.normals);
    this.shades = enlarge(this.shades);
  }

  private frame(): SculptFrame {
    return this.frames[this.frames.length - 1]!;
  }
}

function ballRound(positions: Float32Array): Vector4Tuple {
  const geometry = new BufferGeometry().setAttribute('position', new BufferAttribute(positions, 3));
  geometry.computeBoundingSphere();
  const { center, radius } = geometry.boundingSphere!;
  return [...center.toArray(), radius];
}

function placementMatrix({ at = [0, 0, 0], turn = [0, 0, 0], scale = 1 }: Placement): Matrix4 {
  const size = typeof scale === 'number' ? new Vector3(scale, scale, scale) : new Vector3(...scale);
  const rotation = new Quaternion().setFromEuler(new Euler(...turn));
  return new Matrix4().compose(new Vector3(...at), rotation, size);
}

interface SculptFrame {
  matrix: Matrix4;
  limb: Vector4Tuple;
}

const NO_LIMB: Vector4Tuple = [0, 0, 0, 0];

/** The joint is given relative to the position of the part. */
function limbValues({ kind, joint, share }: Limb, frame: Matrix4): Vector4Tuple {
  const [first, second] = joint;
  const isWing = kind === 'wing';
  const { x, y, z } = new Vector3(
    isWing ? first : 0,
    isWing ? second : first,
    isWing ? 0 : second,
  ).applyMatrix4(frame);
  return [isWing ? x : y, isWing ? y : z, share, LIMB_KINDS.indexOf(kind)];
}
