import type { Object3D } from 'three';

/** Whether a node of a hero's model is a weapon or part of one. The model's root does not count. */
export function isUnderWeaponNode(node: Object3D, root: Object3D): boolean {
  for (let at: Object3D | null = node; at && at !== root; at = at.parent) {
    if (at.name.startsWith('weapon_')) return true;
  }
  return false;
}
