import type { Object3D } from 'three';

/**
 * Allows adding an offset to animated bones in every frame. On bones that the current clip does not animate,
 * offsets would otherwise add up. Call `recall` before applying the offsets, and `record` after.
 */
export class RestPoses {
  private readonly poses;

  /**
   * If a bone is still this close to the rotation after the last offset, the clip has not written it since.
   */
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
      // Stored rotations may not have a length of exactly 1, so the dot product is divided by both lengths.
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
