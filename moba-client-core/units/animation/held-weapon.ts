import type { Mesh, Object3D } from 'three';
import type { BodyPose } from '#client/units/animation/figure-pose';

/** The weapon in a sculpted hero's hand. */
export interface HeldWeapon {
  node: Object3D;
  /** Height of the hand while the arm hangs down. */
  restY: number;
  restZ: number;
  /**
   * Distance from the hand up to the shoulder. The figure's shader rotates arm and weapon about the shoulder.
   */
  shoulderY: number;
  shoulderZ: number;
}

export function findHeldWeapon(model: Object3D): HeldWeapon | null {
  const node = model.getObjectByName('fallback_weapon');
  const limb = (node?.children[0] as Mesh | undefined)?.geometry?.getAttribute('limb');
  if (!node || !limb || limb.count === 0) return null;
  const { y: restY, z: restZ } = node.position;
  node.matrixAutoUpdate = true;
  return { node, restY, restZ, shoulderY: limb.getX(0), shoulderZ: limb.getY(0) };
}

/**
 * Rotates the weapon in the hand. The shader already turns it together with the arm; this adds the rotation
 * about the hand's new position.
 */
export function turnWeapon(weapon: HeldWeapon, { raise, tip }: BodyPose, armSwing: number): void {
  const { node, restY, restZ, shoulderY, shoulderZ } = weapon;
  const arm = -(raise + armSwing);
  const armCos = Math.cos(arm);
  const armSin = Math.sin(arm);
  const handY = shoulderY - armCos * shoulderY + armSin * shoulderZ;
  const handZ = shoulderZ - armSin * shoulderY - armCos * shoulderZ;
  const wrist = tip + raise;
  const cos = Math.cos(wrist);
  const sin = Math.sin(wrist);
  node.position.y = restY + handY - cos * handY + sin * handZ;
  node.position.z = restZ + handZ - sin * handY - cos * handZ;
  node.rotation.x = wrist;
}
