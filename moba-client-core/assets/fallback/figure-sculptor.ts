import {
  BufferAttribute,
  BufferGeometry,
  Color,
  Euler,
  Matrix3,
  Matrix4,
  Mesh,
  Quaternion,
  Vector3,
  Vector4,
} from 'three';
import { bakeOcclusion } from '#client/assets/fallback/figure-occlusion';
import { FIGURE_ATTRIBUTES, FigureMaterial, LIMB_KINDS } from '#client/render/figure-material';
import type { MinionSkinId } from '#core/content/catalogs/minion-skins';

/** Looks of one part of a figure; `glow` multiplies the part's own colour. */
export interface Surface {
  color: number;
  roughness: number;
  metalness: number;
  glow?: number;
  /** Colour of the parts that face the ground. */
  under?: number;
}

export type Triple = readonly [number, number, number];

export interface Placement {
  at?: Triple;
  /** Radians, applied about x, then y, then z. */
  turn?: Triple;
  scale?: Triple | number;
  /** Makes the part swing with the walk, or beat like a wing. */
  limb?: Limb;
}

export interface Limb {
  /** Legs and free arms stride, the arm with the weapon strikes, capes and hair are cloth. */
  kind: (typeof LIMB_KINDS)[number];
  /** (x, y) of a wing's joint, (y, z) of every other. */
  joint: readonly [number, number];
  /** Signed share of the figure's swing: opposite legs have opposite signs. */
  share: number;
}

/**
 * A geometry that many figures show at once. Whoever drops one figure disposes of its parts; this
 * one stays until its library releases it.
 */
export class FigureGeometry extends BufferGeometry {
  /** Takes over the vertices of a sculpted shape. */
  constructor(shape?: BufferGeometry) {
    super();
    if (!shape) return;
    for (const [name, attribute] of Object.entries(shape.attributes)) this.setAttribute(name, attribute);
    this.setIndex(shape.index);
    this.boundingSphere = shape.boundingSphere;
  }

  override dispose(): void {}

  release(): void {
    super.dispose();
  }
}

const FIRST_CAPACITY = 2048;

type FigureVertices = Record<(typeof FIGURE_ATTRIBUTES)[number][0], Float32Array>;

function allocateVertices(count: number): FigureVertices {
  const lists = FIGURE_ATTRIBUTES.map(([name, size]) => [name, new Float32Array(count * size)]);
  return Object.fromEntries(lists) as FigureVertices;
}

/** Joins solids into one geometry that carries colour and surface with every vertex. */
export class FigureSculptor {
  private vertices = allocateVertices(FIRST_CAPACITY);
  private vertexCount = 0;
  private readonly indices: number[] = [];
  private readonly frames: SculptFrame[] = [{ matrix: new Matrix4(), limb: NO_LIMB }];

  /** Colours that the solid brings along shade the surface's own. */
  add(solid: BufferGeometry, surface: Surface, placement: Placement = {}): this {
    const frame = this.frame();
    const matrix = frame.matrix.clone().multiply(placementMatrix(placement));
    const normalMatrix = new Matrix3().getNormalMatrix(matrix);
    const { array: points, count: added } = solid.getAttribute('position');
    const directions = solid.getAttribute('normal').array;
    const shades = solid.getAttribute('color')?.array;
    const first = this.reserve(added);
    const { position, normal, color, surface: surfaces, limb: limbs } = this.vertices;
    const top = new Color(surface.color);
    const under = new Color(surface.under ?? surface.color);
    const finish = new Vector3(surface.roughness, surface.metalness, surface.glow ?? 0);
    const limb = placement.limb ? limbValues(placement.limb, frame.matrix) : frame.limb;
    const point = new Vector3();
    const tone = new Color();
    const shade = new Color();
    for (let i = 0; i < added; i += 1) {
      const from = i * 3;
      const to = (first + i) * 3;
      point.fromArray(points, from).applyMatrix4(matrix).toArray(position, to);
      point.fromArray(directions, from).applyNormalMatrix(normalMatrix).toArray(normal, to);
      tone.lerpColors(under, top, 0.5 + 0.5 * point.y);
      if (shades) tone.multiply(shade.fromArray(shades, from));
      tone.toArray(color, to);
      finish.toArray(surfaces, to);
      limb.toArray(limbs, (first + i) * 4);
    }
    // A mirrored part would show its inside.
    const isMirrored = matrix.determinant() < 0;
    const corners = solid.index?.array;
    const count = corners?.length ?? added;
    for (let i = 0; i < count; i += 1) {
      const corner = isMirrored ? i + 2 - 2 * (i % 3) : i;
      this.indices.push(first + (corners ? corners[corner]! : corner));
    }
    return this;
  }

  /** Everything that `work` adds is placed within the given frame, and moves with its limb. */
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

  /**
   * The joined geometry. A figure of the given height is darkened where little light reaches it: in its
   * folds, and at its foot, as the ground does.
   */
  build(figureHeight = 0): BufferGeometry {
    if (figureHeight > 0) this.shade(figureHeight);
    const geometry = new BufferGeometry();
    for (const [name, size] of FIGURE_ATTRIBUTES) {
      geometry.setAttribute(
        name,
        new BufferAttribute(this.vertices[name].slice(0, this.vertexCount * size), size),
      );
    }
    geometry.setIndex(this.indices);
    geometry.computeBoundingSphere();
    return geometry;
  }

  private shade(height: number): void {
    const { position, normal, color, surface } = this.vertices;
    const positions = position.subarray(0, this.vertexCount * 3);
    const skylight = bakeOcclusion({ positions, normals: normal, indices: this.indices });
    for (let at = 0; at < positions.length; at += 3) {
      const aboveGround = Math.min(1, Math.max(0, position[at + 1]! / height));
      // What glows is not dimmed by its surroundings.
      const light = (surface[at + 2]! > 0 ? 1 : skylight[at / 3]!) * (0.7 + 0.3 * Math.sqrt(aboveGround));
      for (let k = at; k < at + 3; k += 1) color[k] = color[k]! * light;
    }
  }

  /** Makes room for more vertices, and tells the index of the first. */
  private reserve(count: number): number {
    const first = this.vertexCount;
    this.vertexCount += count;
    if (this.vertexCount * 3 > this.vertices.position.length) {
      const larger = allocateVertices(this.vertexCount * 2);
      for (const [name] of FIGURE_ATTRIBUTES) larger[name].set(this.vertices[name]);
      this.vertices = larger;
    }
    return first;
  }

  private frame(): SculptFrame {
    return this.frames[this.frames.length - 1]!;
  }
}

export interface FigureShadows {
  cast?: boolean;
  receive?: boolean;
}

export function figureMesh(name: string, geometry: BufferGeometry, shadows: FigureShadows = {}): Mesh {
  const mesh = new Mesh(geometry, new FigureMaterial());
  mesh.name = name;
  mesh.castShadow = shadows.cast ?? true;
  mesh.receiveShadow = shadows.receive ?? true;
  return mesh;
}

/** Generated in advance for the first library that needs them. */
const readyMade = new Map<string, FigureGeometry>();

/** Geometries of the figures that one asset manager has drawn, each sculpted once. */
export class FigureLibrary {
  /** Soldiers are sculpted in the colours of this set. */
  minionSkinId: MinionSkinId = 'default';
  private readonly geometries = new Map<string, FigureGeometry>();

  get(key: string, sculpt: () => BufferGeometry): FigureGeometry {
    let geometry = this.geometries.get(key);
    if (!geometry) {
      geometry = readyMade.get(key) ?? new FigureGeometry(sculpt());
      readyMade.delete(key);
      this.geometries.set(key, geometry);
    }
    return geometry;
  }

  /** Passes its figures on to later libraries. */
  handOn(): void {
    for (const [key, geometry] of this.geometries) readyMade.set(key, geometry);
    this.geometries.clear();
  }

  dispose(): void {
    for (const geometry of this.geometries.values()) geometry.release();
    this.geometries.clear();
  }
}

function placementMatrix({ at = [0, 0, 0], turn = [0, 0, 0], scale = 1 }: Placement): Matrix4 {
  const size = typeof scale === 'number' ? new Vector3(scale, scale, scale) : new Vector3(...scale);
  const rotation = new Quaternion().setFromEuler(new Euler(...turn));
  return new Matrix4().compose(new Vector3(...at), rotation, size);
}

interface SculptFrame {
  matrix: Matrix4;
  limb: Vector4;
}

const NO_LIMB = new Vector4(0, 0, 0, 0);

/** The joint is given in the frame that the part is placed in. */
function limbValues({ kind, joint, share }: Limb, frame: Matrix4): Vector4 {
  const [first, second] = joint;
  const isWing = kind === 'wing';
  const { x, y, z } = new Vector3(
    isWing ? first : 0,
    isWing ? second : first,
    isWing ? 0 : second,
  ).applyMatrix4(frame);
  return new Vector4(isWing ? x : y, isWing ? y : z, share, LIMB_KINDS.indexOf(kind));
}
