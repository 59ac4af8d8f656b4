import type { Object3D } from 'three';

/**
 * Lets an offset be laid over animated bones in every frame without its adding up on those that the clip leaves
 * alone: `recall` before the offsets, `record` after them.
 */
export class RestPoses {
  private readonly poses;

  /** A bone that is this much alike to how the offset left it was not written by the clip. */
  constructor(
    bones: readonly (Object3D | undefined)[],
    private readonly sameness: number,
  ) {
    this.poses = bones
      .filter((bone) => bone !== undefined)
      .map((bone) => ({ bone, clean: bone.quaternion.clone(), applied: bone.quaternion.clone() }));
  }

  recall(): void {
    for (const { bone, clean, applied } of this.poses) {
      // Clips are stored coarsely, and a rotation that is a little short would not even be like itself.
      const alike = Math.abs(bone.quaternion.dot(applied)) / (bone.quaternion.length() * applied.length());
      if (alike > this.sameness) bone.quaternion.copy(clean);
      else clean.copy(bone.quaternion);
    }
  }

  record(): void {
    for (const { bone, applied } of this.poses) applied.copy(bone.quaternion);
  }

  restore(): void {
    for (const { bone, clean } of this.poses) bone.quaternion.copy(clean);
  }
}
