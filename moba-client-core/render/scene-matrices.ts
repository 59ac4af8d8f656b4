import { Object3D, Quaternion, Vector3 } from 'three';

const { updateMatrixWorld } = Object3D.prototype;

/**
 * Keeps the world matrices of a scene up to date, but only of objects that are visible and have moved, or
 * whose parents have. The 3D library would compute all of them in every frame. The matrices of hidden objects
 * are outdated until they have been drawn again.
 */
export class SceneMatrices {
  private readonly placings = new WeakMap<Object3D, Placing>();
  private frame = 0;

  /** Called every frame; allocates something only for new objects. */
  update(scene: Object3D): void {
    this.frame += 1;
    this.visitChildren(scene, false);
  }

  private visitChildren({ children }: Object3D, hasMoved: boolean): void {
    for (let k = 0; k < children.length; k += 1) if (children[k]!.visible) this.visit(children[k]!, hasMoved);
  }

  private visit(object: Object3D, hasParentMoved: boolean): void {
    const placing = this.placings.get(object) ?? new Placing();
    if (placing.isNew) this.placings.set(object, placing);
    const hasMoved = placing.follow(object, this.frame) || hasParentMoved;
    // Cameras and skinned meshes derive more than the world matrix.
    if (hasMoved && object.updateMatrixWorld !== updateMatrixWorld) {
      object.updateMatrixWorld(true);
      return;
    }
    if (hasMoved) {
      if (object.matrixAutoUpdate) object.updateMatrix();
      object.matrixWorld.multiplyMatrices(object.parent!.matrixWorld, object.matrix);
      object.matrixWorldNeedsUpdate = false;
    }
    this.visitChildren(object, hasMoved);
  }
}

/** Where an object was in the last frame that showed it. */
class Placing {
  private frame = 0;
  private parent: Object3D | null = null;
  private readonly position = new Vector3();
  private readonly quaternion = new Quaternion();
  private readonly scale = new Vector3();

  get isNew(): boolean {
    return this.frame === 0;
  }

  /** Returns whether the object has moved within its parent since the last frame, or was not shown there. */
  follow(object: Object3D, frame: number): boolean {
    const wasShown = this.frame === frame - 1 && this.parent === object.parent;
    this.frame = frame;
    this.parent = object.parent;
    // Objects that do not update their own matrix report a change.
    const hasMoved = object.matrixAutoUpdate && this.take(object);
    return hasMoved || !wasShown || object.matrixWorldNeedsUpdate;
  }

  private take({ position, quaternion, scale }: Object3D): boolean {
    const isSame =
      this.position.equals(position) && this.quaternion.equals(quaternion) && this.scale.equals(scale);
    if (isSame) return false;
    this.position.copy(position);
    this.quaternion.copy(quaternion);
    this.scale.copy(scale);
    return true;
  }
}
