import type { Camera, InstancedMesh, Matrix4 } from 'three';
import { VisibleInstances, WideView } from '#client/render/visible-instances';

/** Grass and flowers cannot be recognised from farther away. */
const LOW_SEEN_WITHIN_M = 60;
const LOW_M = 0.7;

/** Draws only the props that the camera sees. */
export class SceneryInView {
  private readonly view = new WideView();
  private readonly crowds: ReadonlyMap<InstancedMesh, VisibleInstances>;

  constructor(props: readonly InstancedMesh[]) {
    this.crowds = new Map(props.map((mesh) => [mesh, crowdOf(mesh)]));
  }

  /** Called in every frame. Only does anything if the view or a prop has changed. */
  update(camera: Camera): void {
    this.view.follow(camera);
    for (const crowd of this.crowds.values()) crowd.show(this.view);
  }

  /** Moving an instance must be reported here, because its index within the mesh changes with the view. */
  readonly placeInstance = (mesh: InstancedMesh, index: number, matrix: Matrix4): void => {
    const crowd = this.crowds.get(mesh)!;
    matrix.toArray(crowd.places, 16 * index);
    crowd.refresh();
  };
}

function crowdOf(mesh: InstancedMesh): VisibleInstances {
  mesh.geometry.computeBoundingBox();
  const { max, min } = mesh.geometry.boundingBox!;
  return new VisibleInstances(mesh, undefined, max.y - min.y < LOW_M ? LOW_SEEN_WITHIN_M : Infinity);
}
