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
} from 'three';
import { bakeOcclusion } from '#client/assets/fallback/figure-occlusion';
import { FIGURE_ATTRIBUTES, FigureMaterial, LIMB_KINDS } from '#client/render/figure-material';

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

/** Joins solids into one geometry that carries colour and surface with every vertex. */
export class FigureSculptor {
  private readonly data = FIGURE_ATTRIBUTES.map(() => [] as number[]);
  private readonly indices: number[] = [];
  private readonly frames: SculptFrame[] = [{ matrix: new Matrix4(), limb: NO_LIMB }];

  /** Adds a solid, which is used up. Colours that it brings along shade the surface's own. */
  add(solid: BufferGeometry, surface: Surface, placement: Placement = {}): this {
    const frame = this.frame();
    const matrix = frame.matrix.clone().multiply(placementMatrix(placement));
    const normalMatrix = new Matrix3().getNormalMatrix(matrix);
    const [positions, normals, colors, surfaces, limbs] = this.data as [
      number[],
      number[],
      number[],
      number[],
      number[],
    ];
    const position = solid.getAttribute('position');
    const normal = solid.getAttribute('normal');
    const shade = solid.getAttribute('color');
    const first = positions.length / 3;
    const top = new Color(surface.color);
    const under = new Color(surface.under ?? surface.color);
    const color = new Color();
    const limb = placement.limb ? limbValues(placement.limb, frame.matrix) : frame.limb;
    const point = new Vector3();
    for (let i = 0; i < position.count; i += 1) {
      point.fromBufferAttribute(position, i).applyMatrix4(matrix);
      positions.push(point.x, point.y, point.z);
      point.fromBufferAttribute(normal, i).applyMatrix3(normalMatrix).normalize();
      normals.push(point.x, point.y, point.z);
      color.lerpColors(under, top, 0.5 + 0.5 * point.y);
      if (shade) {
        color.setRGB(color.r * shade.getX(i), color.g * shade.getY(i), color.b * shade.getZ(i));
      }
      colors.push(color.r, color.g, color.b);
      surfaces.push(surface.roughness, surface.metalness, surface.glow ?? 0);
      limbs.push(...limb);
    }
    // A mirrored part would show its inside.
    const isMirrored = matrix.determinant() < 0;
    const count = solid.index?.count ?? position.count;
    const at = (i: number) => first + (solid.index?.getX(i) ?? i);
    for (let i = 0; i + 2 < count; i += 3) {
      this.indices.push(at(i), at(isMirrored ? i + 2 : i + 1), at(isMirrored ? i + 1 : i + 2));
    }
    solid.dispose();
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
    if (figureHeight > 0) {
      this.shadeFolds();
      this.shadeFoot(figureHeight);
    }
    const geometry = new BufferGeometry();
    for (const [index, [name, size]] of FIGURE_ATTRIBUTES.entries()) {
      const values = new Float32Array(this.data[index] ?? []);
      geometry.setAttribute(name, new BufferAttribute(values, size));
    }
    geometry.setIndex(this.indices);
    geometry.computeBoundingSphere();
    return geometry;
  }

  private shadeFolds(): void {
    const [positions = [], normals = [], colors = [], surfaces = []] = this.data;
    const light = bakeOcclusion({ positions, normals, indices: this.indices });
    for (let vertex = 0; vertex < light.length; vertex += 1) {
      // What glows is not dimmed by its surroundings.
      if ((surfaces[vertex * 3 + 2] ?? 0) > 0) continue;
      for (let k = 0; k < 3; k += 1) colors[vertex * 3 + k] = colors[vertex * 3 + k]! * light[vertex]!;
    }
  }

  private shadeFoot(height: number): void {
    const [positions = [], , colors = []] = this.data;
    for (let i = 0; i < positions.length; i += 3) {
      const share = Math.min(1, Math.max(0, (positions[i + 1] ?? 0) / height));
      const light = 0.7 + 0.3 * Math.sqrt(share);
      for (let k = 0; k < 3; k += 1) colors[i + k] = (colors[i + k] ?? 0) * light;
    }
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

/** Geometries of the figures that one asset manager has drawn, each sculpted once. */
export class FigureLibrary {
  private readonly geometries = new Map<string, FigureGeometry>();

  get(key: string, sculpt: () => BufferGeometry): FigureGeometry {
    let geometry = this.geometries.get(key);
    if (!geometry) {
      geometry = new FigureGeometry(sculpt());
      this.geometries.set(key, geometry);
    }
    return geometry;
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

type LimbValues = readonly [number, number, number, number];

interface SculptFrame {
  matrix: Matrix4;
  limb: LimbValues;
}

const NO_LIMB: LimbValues = [0, 0, 0, 0];

/** The joint is given in the frame that the part is placed in. */
function limbValues({ kind, joint, share }: Limb, frame: Matrix4): LimbValues {
  const [first, second] = joint;
  const isWing = kind === 'wing';
  const { x, y, z } = new Vector3(
    isWing ? first : 0,
    isWing ? second : first,
    isWing ? 0 : second,
  ).applyMatrix4(frame);
  return isWing ? [x, y, share, 1] : [y, z, share, LIMB_KINDS.indexOf(kind)];
}
