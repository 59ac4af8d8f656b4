import type { Camera, InstancedMesh, Matrix4 } from 'three';
import { AFAR_PREFIX, INSTANCED_PREFIX } from '#adventure/world-scene/map/instanced-scenery';
import { VisibleInstances, WideView } from '#client/render/visible-instances';

/** Grass and flowers cannot be recognised from farther away. */
const LOW_SEEN_WITHIN_M = 60;
const LOW_M = 0.7;
/** From here on, trees and shrubs have fewer leaves. */
const FAR_M = 45;

/** Draws only the props that the camera sees. */
export class SceneryInView {
  private readonly view = new WideView();
  private readonly crowds: ReadonlyMap<InstancedMesh, VisibleInstances>;

  /** `afar` shows some of the props a second time, as they look from far away. */
  constructor(props: readonly InstancedMesh[], afar: readonly InstancedMesh[] = []) {
    const changing = new Set(afar.map(({ name }) => name.replace(AFAR_PREFIX, INSTANCED_PREFIX)));
    const crowd = (mesh: InstancedMesh, fromM: number, toM: number) =>
      [mesh, new VisibleInstances(mesh, undefined, [fromM, toM])] as const;
    this.crowds = new Map([
      ...props.map((mesh) => crowd(mesh, 0, changing.has(mesh.name) ? FAR_M : seenWithin(mesh))),
      ...afar.map((mesh) => crowd(mesh, FAR_M, Infinity)),
    ]);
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

function seenWithin({ geometry }: InstancedMesh): number {
  geometry.computeBoundingBox();
  const { max, min } = geometry.boundingBox!;
  return max.y - min.y < LOW_M ? LOW_SEEN_WITHIN_M : Infinity;
}
