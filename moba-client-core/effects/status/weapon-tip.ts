import { type Object3D, Vector3 } from 'three';

/**
 * Position of a weapon's tip relative to the node that carries it. The first node that a model has is used.
 */
const TIPS: readonly (readonly [node: string, tip: Vector3])[] = [
  ['VFX_WeaponTip', new Vector3()],
  ['Weapon_R', new Vector3(0, -0.025, 1.005)],
  ['Weapon_L', new Vector3(0, -0.095, 0.055)],
  // For sculpted figures this is only approximate, because their shader moves the weapon.
  ['socket_weapon_r', new Vector3(0, 0.1, 0.25)],
];

/** The scene point at which a model's weapon effects begin, or null. */
export function findWeaponTipWorldPosition(
  modelRoot: Object3D | null | undefined,
  out = new Vector3(),
): Vector3 | null {
  for (const [name, tip] of TIPS) {
    // `localToWorld` also updates the matrices of the node and its ancestors.
    const at = modelRoot?.getObjectByName(name)?.localToWorld(out.copy(tip));
    if (at && Number.isFinite(at.x + at.y + at.z)) return at;
  }
  return null;
}
