import type { Mesh, Object3D } from 'three';
import type { BodyPose } from '#client/units/animation/figure-pose';

/** The weapon in a sculpted hero's hand. */
export interface HeldWeapon {
  node: Object3D;
  /** Where the hand is while the arm hangs. */
  restY: number;
  restZ: number;
  /** From the hand to the shoulder, about which the figure's shader swings arm and weapon. */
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
 * Gives the weapon a wrist. The shader turns it with the arm about the shoulder; this turns it on about the place that
 * the hand has come to.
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
