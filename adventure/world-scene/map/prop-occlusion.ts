/*
 * Finds the props that cut the line from the camera to the figure and shows them as see-through
 * copies. The constructor groups the instances under the root into props; `update` tests them from
 * coarse to fine, first against a box round the whole sight, then by prop box, part box and
 * triangles. `setOpacity` swaps an instance for its ghost and back through `placeInstance`. The
 * tests share module-level rays and vectors, so a point left in `HIT` lasts until the next test at
 * most.
 */
import {
  Box3,
  type Camera,
  InstancedMesh,
  type Material,
  Matrix4,
  Mesh,
  type Object3D,
  Ray,
  Vector3,
} from 'three';
import { BUTTERFLIES_NAME, INSTANCED_PREFIX } from '#adventure/world-scene/map/instanced-scenery';

/** One mesh of a placed prop. */
interface PropPart {
  source: InstancedMesh;
  index: number;
  /**
   * Where the map placed the instance; kept here because the instance itself is set to `HIDDEN`
   * while the ghost is shown.
   */
  matrix: Matrix4;
  box: Box3;
  /** Displayed instead of the instance while the prop is transparent. */
  ghost?: Mesh<Mesh['geometry'], Material>;
}

interface PlacedProp {
  parts: PropPart[];
  box: Box3;
  opacity: number;
}

/** Heights of the chest, head and knees of the figure at the focus. */
const SAMPLE_HEIGHTS = [1.05, 1.85, 0.45];
/**
 * Must stay the largest of `SAMPLE_HEIGHTS`, or the swept box in `update` can miss props at head
 * height.
 */
const HIGHEST_SAMPLE_M = 1.85;
/** Lower props hide nobody. */
const LOWEST_FADING_M = 0.7;
const FADED_OPACITY = 0.1;
const RETURN_PER_SEC = 6;
const STILL_M = 0.001;

/**
 * A scale of zero collapses an instance to a point, so it vanishes without changing the numbers of
 * the others.
 */
const HIDDEN = new Matrix4().makeScale(0, 0, 0);
const [SIGHT, LOCAL_SIGHT] = [new Ray(), new Ray()];
const [FOCUS, HIT, A, B, C] = [new Vector3(), new Vector3(), new Vector3(), new Vector3(), new Vector3()];
const [INVERSE, SWEPT] = [new Matrix4(), new Box3()];

type PlaceInstance = (source: InstancedMesh, index: number, matrix: Matrix4) => void;

/** Makes props transparent that are between the camera and the player. */
export class PropOcclusionFader {
  private readonly props: PlacedProp[];
  /**
   * Infinitely far away, so the first `update` cannot pass for a still frame.
   */
  private readonly eye = new Vector3(Infinity, 0, 0);
  private readonly focus = new Vector3();
  private isReturning = false;

  constructor(
    private readonly root: Object3D,
    private readonly placeInstance: PlaceInstance = placeAtOnce,
  ) {
    this.props = collectProps(root).filter(({ box }) => box.max.y - box.min.y > LOWEST_FADING_M);
    // One of each kind exists from the start, so that its shader program is ready for the first prop in the way.
    for (const part of this.props.flatMap(({ parts }) => parts))
      if (part.index === 0) part.ghost = this.createGhost(part);
  }

  /** Called in every frame. Only allocates memory when a prop becomes transparent for the first time. */
  update(camera: Camera, focusX: number, focusY: number, focusZ: number, dtSec: number): void {
    FOCUS.set(focusX, focusY, focusZ);
    // While camera and focus rest, the result stays the same, unless a prop is still on its way
    // back to full opacity.
    const isStill = this.eye.distanceTo(camera.position) < STILL_M && this.focus.distanceTo(FOCUS) < STILL_M;
    if (isStill && !this.isReturning) return;
    this.eye.copy(camera.position);
    this.focus.copy(FOCUS);
    SWEPT.makeEmpty().expandByPoint(this.eye).expandByPoint(FOCUS).expandByScalar(HIGHEST_SAMPLE_M);
    this.isReturning = false;
    for (const prop of this.props) {
      if (prop.box.intersectsBox(SWEPT) && this.blocks(prop)) this.setOpacity(prop, FADED_OPACITY);
      else if (prop.opacity < 1) {
        // Fading is immediate, the return gradual: from 0.1 to 1 at 6 per second takes 0.15 s.
        this.setOpacity(prop, Math.min(1, prop.opacity + RETURN_PER_SEC * dtSec));
        this.isReturning ||= prop.opacity < 1;
      }
    }
  }

  dispose(): void {
    for (const prop of this.props) {
      this.setOpacity(prop, 1);
      for (const { ghost } of prop.parts) ghost?.removeFromParent().material.dispose();
    }
  }

  private blocks({ box, parts }: PlacedProp): boolean {
    for (const height of SAMPLE_HEIGHTS) {
      const toSample = SIGHT.direction.copy(this.focus).sub(this.eye);
      toSample.y += height;
      const distance = toSample.length();
      // Also avoids dividing by zero when the camera is at the sample.
      if (distance < 0.12) continue;
      toSample.divideScalar(distance);
      SIGHT.origin.copy(this.eye);
      // Stops 8 cm before the sample, so that things touching the figure do not count: at 5 m,
      // hits count up to 4.92 m.
      const reach = distance - 0.08;
      if (!meetsBox(box, reach)) continue;
      for (const part of parts) if (meetsBox(part.box, reach) && meetsTriangles(part, reach)) return true;
    }
    return false;
  }

  private setOpacity(prop: PlacedProp, opacity: number): void {
    if (opacity === prop.opacity) return;
    const isFaded = opacity < 1;
    for (const part of prop.parts) {
      const { source } = part;
      part.ghost ??= this.createGhost(part);
      part.ghost.material.opacity = opacity * (source.material as Material).opacity;
      // The instance is touched when the state flips; during the return, just the ghost's opacity
      // changes.
      if (part.ghost.visible === isFaded) continue;
      part.ghost.visible = isFaded;
      this.placeInstance(source, part.index, isFaded ? HIDDEN : part.matrix);
    }
    prop.opacity = opacity;
  }

  private createGhost({ source, index, matrix }: PropPart): NonNullable<PropPart['ghost']> {
    // Cloned, because the source's material is shared by its other instances. The alpha test is
    // switched off, since at an opacity of 0.1 it could discard pixels that should show faintly.
    const material = (source.material as Material).clone();
    material.setValues({ transparent: true, depthWrite: false, alphaTest: 0 });
    const ghost = new Mesh(source.geometry, material);
    ghost.name = `Faded_${source.name}_${index}`;
    ghost.visible = false;
    ghost.applyMatrix4(matrix);
    this.root.add(ghost);
    return ghost;
  }
}

function placeAtOnce(source: InstancedMesh, index: number, matrix: Matrix4): void {
  source.setMatrixAt(index, matrix);
  source.instanceMatrix.needsUpdate = true;
}

/** The meshes of one prop type share their name, and list their instances in the same order. */
function collectProps(root: Object3D): PlacedProp[] {
  const props = new Map<string, PlacedProp>();
  for (const source of root.children) {
    const { name } = source;
    if (!(source instanceof InstancedMesh) || !name.startsWith(INSTANCED_PREFIX) || name === BUTTERFLIES_NAME)
      continue;
    source.geometry.computeBoundingBox();
    for (let index = 0; index < source.count; index += 1) {
      const matrix = new Matrix4();
      source.getMatrixAt(index, matrix);
      const box = source.geometry.boundingBox.clone().applyMatrix4(matrix);
      // Instance 3 of two meshes with the same name becomes one prop with two parts, so that both
      // fade together.
      const prop = props.get(`${name}:${index}`) ?? { parts: [], box: new Box3(), opacity: 1 };
      prop.parts.push({ source, index, matrix, box });
      prop.box.union(box);
      props.set(`${name}:${index}`, prop);
    }
  }
  return [...props.values()];
}

function meetsBox(box: Box3, reach: number): boolean {
  // From inside, the ray would hit the far side of the box, perhaps beyond `reach`.
  if (box.containsPoint(SIGHT.origin)) return true;
  return SIGHT.intersectBox(box, HIT) !== null && HIT.distanceTo(SIGHT.origin) <= reach;
}

function meetsTriangles({ source: { geometry }, matrix }: PropPart, reach: number): boolean {
  LOCAL_SIGHT.copy(SIGHT).applyMatrix4(INVERSE.copy(matrix).invert());
  const { index } = geometry;
  const position = geometry.getAttribute('position');
  const count = (index ?? position).count;
  for (let k = 0; k < count; k += 3) {
    A.fromBufferAttribute(position, index ? index.getX(k) : k);
    B.fromBufferAttribute(position, index ? index.getX(k + 1) : k + 1);
    C.fromBufferAttribute(position, index ? index.getX(k + 2) : k + 2);
    if (!LOCAL_SIGHT.intersectTriangle(A, B, C, false, HIT)) continue;
    // Measured in world space, because scaling changes lengths in the mesh's own space. A hit that
    // is too far does not end the search, as the triangles are not sorted by distance.
    if (HIT.applyMatrix4(matrix).distanceTo(SIGHT.origin) <= reach) return true;
  }
  return false;
}
