/*
 * Builds a skinned model from parametric shapes. Callers nest `within`, `on` and `mirror`, which
 * set the current frame, rigging and side while a callback runs; `add` turns a shape into patches
 * at once under that state, and `joint` records bones in the same way. `finish` comes last: it
 * packs the paints, bakes the ambient shadows over all patches together, and sorts vertices into
 * one part per material. Bones are looked up by name only then, so they may be created after the
 * surfaces that follow them.
 */
import { Euler, MathUtils, Matrix3, Matrix4, Quaternion, Vector3 } from 'three';
import { bakeOcclusion } from '#client/assets/fallback/figure-occlusion';
import type { Joint, Model, ModelMaterial, ModelPart } from '../files/glb-writer';
import { Atlas, type Paint } from './atlas';
import { range, type Shape, type Triple, vector } from './shapes';

/** Rotations are in degrees. */
export interface Place {
  /**
   * Applied as scale, then turn, then shift. The turn goes around z first, then x, then y.
   */
  at?: Triple | Vector3;
  turn?: Triple;
  scale?: Triple | number;
}

/**
 * The shares need not add up to 1, because `skin` divides by their sum. Inside `mirror`, the names
 * are still those of the left side.
 */
export type Weights = Record<string, number>;
/** The bones that a point follows. The point is relative to the frame in which the rigging was set. */
export type Rigging = (point: Vector3, u: number, v: number) => Weights;

/**
 * Position and normal are already in the space of the model, with all frames applied.
 */
interface Vertex {
  position: Vector3;
  normal: Vector3;
  uv: [number, number];
  weights: Weights;
}

/**
 * Indices count from the patch's own first vertex, so whoever joins patches has to add an offset.
 */
interface Patch {
  paint: Paint;
  vertices: Vertex[];
  indices: number[];
}

/**
 * In the units of the shape, before its frame is applied, so a scaled frame scales the gap too. It
 * keeps the lining from lying in the same plane as the outside.
 */
const LINING_GAP = 0.003;

/** Collects the painted, skinned surfaces and the bones of one model. */
export class Sculpt {
  /**
   * The order is the numbering that `skin` writes into the vertices, and names must be unique, as
   * the first match is taken.
   */
  readonly joints: Joint[] = [];
  private readonly patches: Patch[] = [];
  /**
   * Replaced and not changed in place, because `rig` keeps a reference to the frame in which it
   * was set.
   */
  private frame = new Matrix4();
  /**
   * Without a rigging there are no weights, and `skin` then ties the vertex fully to the first
   * joint.
   */
  private rig: { weigh: Rigging; frame: Matrix4 } = { weigh: () => ({}), frame: new Matrix4() };
  protected isMirrored = false;

  /**
   * `shape` must do its work before it returns, since the outer frame is restored right after it.
   */
  within({ at = [0, 0, 0], turn = [0, 0, 0], scale = 1 }: Place, shape: () => void): void {
    const outer = this.frame;
    const rotation = new Quaternion().setFromEuler(
      new Euler(...vector(turn).multiplyScalar(MathUtils.DEG2RAD).toArray(), 'YXZ'),
    );
    const size = typeof scale === 'number' ? new Vector3().setScalar(scale) : vector(scale);
    this.frame = outer.clone().multiply(new Matrix4().compose(vector(at), rotation, size));
    shape();
    this.frame = outer;
  }

  on(rigging: string | Rigging, shape: () => void): void {
    const outer = this.rig;
    this.rig = { weigh: typeof rigging === 'string' ? () => ({ [rigging]: 1 }) : rigging, frame: this.frame };
    shape();
    this.rig = outer;
  }

  /** Whatever is shaped for the left side (+x) is copied to the right side, with the bones of that side. */
  mirror(shape: () => void): void {
    // Toggled, not set, so a mirror within a mirror is the left side again. A rigging set inside
    // sees its points in the reflected frame, and therefore with the coordinates of the left side.
    this.isMirrored = !this.isMirrored;
    this.within({ scale: [-1, 1, 1] }, shape);
    this.isMirrored = !this.isMirrored;
  }

  both(shape: () => void): void {
    shape();
    this.mirror(shape);
  }

  /**
   * Creates a bone at a point of the current frame. With `toward`, its y axis points there and its z axis
   * forwards.
   */
  joint(name: string, parent: string | null, at: Triple | Vector3, toward?: Triple | Vector3): Joint {
    const position = vector(at).applyMatrix4(this.frame);
    // The 0.01 keeps a bone that points straight along z from being parallel to the hint, which
    // would leave no direction for its x axis. Without `toward`, the rotation stays neutral even
    // in a turned frame.
    const rotation = toward
      ? frameOf(vector(toward).applyMatrix4(this.frame).sub(position), new Vector3(0, 0.01, 1))
      : new Quaternion();
    const joint = { name: this.sided(name), parent: parent && this.sided(parent), position, rotation };
    this.joints.push(joint);
    return joint;
  }

  /** A surface is visible only from outside, unless it has a lining. */
  add(shape: Shape, paint: Paint, { lining, ...place }: Place & { lining?: Paint } = {}): void {
    this.within(place, () => {
      this.patches.push(this.tessellate(shape, paint, false));
      if (lining) this.patches.push(this.tessellate(shape, lining, true));
    });
  }

  /** Textures without a material use the first one. */
  async finish(
    materials: readonly ModelMaterial[],
    textureSize?: number,
  ): Promise<Pick<Model, 'parts' | 'textures' | 'joints'>> {
    // The atlas drops duplicates by identity, so surfaces that share one `Paint` object share a
    // tile, while two equal objects take two.
    const atlas = new Atlas(this.patches.map(({ paint }) => paint));
    const light = this.bakeLight();
    const parts = materials.map(
      (material): ModelPart => ({
        material,
        positions: [],
        normals: [],
        uvs: [],
        colors: [],
        joints: [],
        weights: [],
        indices: [],
      }),
    );
    // Runs through the baked light, which has one value per vertex. Patches and vertices must be
    // visited here in the same order as in `bakeLight`.
    let count = 0;
    for (const { paint, vertices, indices } of this.patches) {
      const part = parts.find(({ material }) => material.name === paint.material) ?? parts[0]!;
      const first = part.positions.length / 3;
      part.indices.push(...indices.map((index) => first + index));
      for (const { position, normal, uv, weights } of vertices) {
        // Paints above 256 pixels take only 35% of the baked shadow. A light of 0.5 becomes 0.379,
        // stored as 12/32 on small paints, but 0.783 and 25/32 on large ones.
        const shade =
          Math.round(32 * MathUtils.lerp(1, light[count++]! ** 1.4, paint.size > 256 ? 0.35 : 1)) / 32;
        part.positions.push(...position);
        part.normals.push(...normal);
        part.uvs.push(...atlas.uvOf(paint, ...uv));
        part.colors.push(shade, shade, shade, 1);
        this.skin(part, weights);
      }
    }
    return {
      parts: parts.filter(({ indices }) => indices.length > 0),
      textures: await atlas.render(textureSize),
      joints: this.joints,
    };
  }

  private sided(bone: string): string {
    // Names with neither mark stay as they are, so both sides share the bones of the middle.
    return this.isMirrored ? bone.replace('Left', 'Right').replace('_L_', '_R_') : bone;
  }

  private tessellate(shape: Shape, paint: Paint, isLining: boolean): Patch {
    const { columns, rows } = shape;
    // Leads from the shape's frame to the one in which `on` was called, so frames nested inside it
    // do not shift what the rigging sees.
    const toRig = this.rig.frame.clone().invert().multiply(this.frame);
    const turn = new Matrix3().getNormalMatrix(this.frame);
    const vertexAt = (u: number, v: number, normal = normalOf(shape, u, v)): Vertex => {
      const point = shape.at(u, v);
      const weights = Object.entries(this.rig.weigh(point.clone().applyMatrix4(toRig), u, v));
      // The copy matters for faceted cells, whose four corners receive the same normal object.
      const facing = normal.clone().multiplyScalar(isLining ? -1 : 1);
      // The order of these properties matters. Computing the position changes `point` in place, so
      // `uv` has to read it first; computing the normal changes `facing`, which the position still
      // needs.
      return {
        uv: shape.uv?.(u, v, point) ?? [u, v],
        position: point.addScaledVector(facing, isLining ? LINING_GAP : 0).applyMatrix4(this.frame),
        normal: facing.applyNormalMatrix(turn),
        weights: Object.fromEntries(weights.map(([bone, weight]) => [this.sided(bone), weight])),
      };
    };
    const cells = range(rows).flatMap((row) => range(columns).map((column) => [column, row] as const));
    // Corners are numbered 0 and 1 along a row, 2 and 3 on the next. A lining or a mirrored frame
    // each reverses the winding, and both together cancel out; otherwise the wrong side would be
    // visible.
    const quad = isLining !== this.frame.determinant() < 0 ? [0, 1, 2, 1, 3, 2] : [0, 2, 1, 1, 2, 3];
    if (shape.isFaceted) {
      const vertices = cells.flatMap(([column, row]) => {
        const corners = range(4).map((k) => [(column + (k % 2)) / columns, (row + (k >> 1)) / rows] as const);
        const [a, b, c, d] = corners.map(([u, v]) => shape.at(u, v));
        // The cross product of the two diagonals still has a direction when one side of the cell
        // shrinks to a point.
        const normal = c!.sub(b!).cross(d!.sub(a!)).normalize();
        return corners.map(([u, v]) => vertexAt(u, v, normal));
      });
      return { paint, vertices, indices: cells.flatMap((_, cell) => quad.map((k) => 4 * cell + k)) };
    }
    const vertices = range(rows + 1).flatMap((row) =>
      range(columns + 1).map((column) => vertexAt(column / columns, row / rows)),
    );
    // With 4 columns there are 5 vertices per row, so corner 3 of the cell in column 2, row 1 is 2
    // * 5 + 2 + 1 = 13.
    const indices = cells.flatMap(([column, row]) =>
      quad.map((k) => (row + (k >> 1)) * (columns + 1) + column + (k % 2)),
    );
    return { paint, vertices, indices };
  }

  private bakeLight(): Float32Array {
    const vertices: Vertex[] = [];
    const indices: number[] = [];
    for (const patch of this.patches) {
      indices.push(...patch.indices.map((index) => vertices.length + index));
      vertices.push(...patch.vertices);
    }
    const positions = new Float32Array(vertices.flatMap(({ position }) => position.toArray()));
    return bakeOcclusion({
      positions,
      normals: new Float32Array(vertices.flatMap(({ normal }) => normal.toArray())),
      indices,
    });
  }

  /** Keeps the four strongest bones of each vertex, as whole bytes with the right sum. */
  private skin(part: ModelPart, weights: Weights): void {
    const strongest = Object.entries(weights)
      .filter(([, weight]) => weight > 0.004)
      .sort((a, b) => b[1] - a[1])
      .slice(0, 4);
    const sum = strongest.reduce((total, [, weight]) => total + weight, 0);
    // Rounded down, with the rest given to the strongest bone: weights of 0.5, 0.25 and 0.25
    // become 129, 63 and 63, which add up to 255.
    const bytes = range(4).map((k) => Math.floor((255 * (strongest[k]?.[1] ?? 0)) / (sum || 1)));
    bytes[0] = 255 - bytes[1]! - bytes[2]! - bytes[3]!;
    part.weights.push(...bytes.map((byte) => byte / 255));
    for (const k of range(4)) {
      const bone = strongest[k]?.[0];
      // Unused slots point to joint 0 with no weight. A bone that was never created stops the
      // export with an error.
      const index = bone ? this.joints.findIndex(({ name }) => name === bone) : 0;
      if (index < 0) throw new Error(`No bone is named ${bone}.`);
      part.joints.push(index);
    }
  }
}

/** The rotation whose y axis is `y` and whose z axis leans toward `z`. */
export function frameOf(y: Vector3, z: Vector3): Quaternion {
  const up = y.clone().normalize();
  // `y` must not be zero or parallel to `z`, or this cross product vanishes. For y = (0, 1, 0) and
  // z = (0, 0.01, 1), it gives (1, 0, 0), and the final z axis is (0, 0, 1).
  const x = up.clone().cross(z).normalize();
  return new Quaternion().setFromRotationMatrix(new Matrix4().makeBasis(x, up, x.clone().cross(up)));
}

/**
 * Passes a point on to the next bone as `value` rises past each border, with a smooth transition of width
 * `blend`.
 */
export function handOver(
  value: number,
  first: string,
  borders: readonly (readonly [at: number, bone: string, blend: number])[],
): Weights {
  const weights: Weights = { [first]: 1 };
  for (const [at, bone, blend] of borders) {
    // Earlier bones shrink by just what the new one gains, so the sum stays 1. At a border of 0.5
    // with a blend of 0.1, values up to 0.4 stay with the earlier bones, 0.5 is shared equally,
    // and 0.6 belongs to the next. Name a bone only once, since its entry is overwritten.
    const share = MathUtils.smoothstep(value, at - blend, at + blend);
    for (const earlier of Object.keys(weights)) weights[earlier]! *= 1 - share;
    weights[bone] = share;
  }
  return weights;
}

function normalOf({ at }: Shape, u: number, v: number): Vector3 {
  // Stays just inside the edge, because a surface has no direction at its pole.
  const inner = MathUtils.clamp(v, 0.012, 0.988);
  // `at` is called without its object and with `u` up to 0.004 outside 0 to 1. The normal is the
  // direction of rising v crossed with that of rising u, so a patch with u along x and v along y
  // faces -z.
  const across = at(u + 0.004, inner).sub(at(u - 0.004, inner));
  const normal = at(u, inner + 0.01)
    .sub(at(u, inner - 0.01))
    .cross(across);
  return normal.lengthSq() > 0 ? normal.normalize() : normal.set(0, 1, 0);
}
