import { type Object3D, Vector3 } from 'three';
import { windupSecOf } from '#client/units/animation/action-triggers';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';

/** Where the tip of a weapon lies in the frame of the node that carries it; the first node found counts. */
const TIPS: readonly (readonly [node: string, tip: Vector3])[] = [
  ['VFX_WeaponTip', new Vector3()],
  ['Weapon_R', new Vector3(0, -0.025, 1.005)],
  ['Weapon_L', new Vector3(0, -0.095, 0.055)],
  ['socket_weapon_r', new Vector3(0, 0.1, 0.25)],
];

/** Scene position from which the unit's shots fly, or null. Figures swing their weapon in their shader: near enough. */
export function muzzlePositionOf({ modelRoot }: UnitVisualRecord): Vector3 | null {
  for (const [name, tip] of TIPS) {
    const node: Object3D | undefined = modelRoot.getObjectByName(name);
    if (!node) continue;
    node.updateWorldMatrix(true, false);
    const at = node.localToWorld(tip.clone());
    return Number.isFinite(at.x + at.y + at.z) ? at : null;
  }
  return null;
}

/** Seconds from the start of the attack's movement to its shot. */
export function releaseDelayOf(record: UnitVisualRecord): number {
  return windupSecOf(record, record.lastState.animRate || 1);
}
