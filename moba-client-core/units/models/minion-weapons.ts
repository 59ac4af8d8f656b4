/*
 * Hangs weapon models on the bones of a minion's loaded model, chosen by its subtype. Each weapon
 * loads separately and sits in a named group, which also marks the bone as already armed. The
 * record lists these groups until they are dropped, and its material snapshots are renewed after
 * each weapon so that effects reach it too.
 */
import { Group, type Object3D, Vector3 } from 'three';
import { restoreMaterials, takeMaterialSnapshots } from '#client/units/models/material-looks';
import { disposeModel, findFirstNamed, loadRealModel } from '#client/units/models/model-copies';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import { MinionSubtype } from '#shared/wire/wire-enums';

interface MinionWeaponMount {
  assetId: string;
  /** The first of these bones that the model has holds the weapon. */
  boneCandidates: readonly string[];
  /**
   * Scaled together with the weapon: the staff's 0.08 ends up as 0.08 * 0.92 = 0.0736 in world
   * units.
   */
  offset: readonly [number, number, number];
  rot: readonly [number, number, number];
  scale: number;
}

const RIGHT_HAND = ['socket_weapon_r', 'RightHand', 'mixamorigRightHand'];
const LEFT_ARM = ['socket_weapon_l', 'LeftForeArm', 'LeftHand', 'mixamorigLeftHand'];

const STAFF: MinionWeaponMount = {
  assetId: 'weapon_minion_staff',
  boneCandidates: RIGHT_HAND,
  offset: [0, 0.08, 0.02],
  rot: [0.45 * Math.PI, 0, 0],
  scale: 0.92,
};
const GREATAXE: MinionWeaponMount = {
  assetId: 'weapon_minion_greataxe',
  boneCandidates: RIGHT_HAND,
  offset: [0, 0.16, 0.03],
  rot: [0.45 * Math.PI, 0, 0],
  scale: 1.32,
};
const SABER: MinionWeaponMount = {
  assetId: 'weapon_minion_saber',
  boneCandidates: RIGHT_HAND,
  offset: [0, 0.07, 0.02],
  rot: [0.48 * Math.PI, 0, 0],
  scale: 0.96,
};
const SHIELD: MinionWeaponMount = {
  assetId: 'weapon_minion_shield',
  boneCandidates: LEFT_ARM,
  offset: [0.06, 0.05, 0.04],
  rot: [0, 0.5 * Math.PI, 0],
  scale: 0.95,
};

function mountsOf(subType: number): readonly MinionWeaponMount[] {
  // Subtypes other than these two carry saber and shield.
  if (subType === MinionSubtype.Ranged) return [STAFF];
  return subType === MinionSubtype.SuperMelee ? [GREATAXE] : [SABER, SHIELD];
}

/** Adds the weapons of the catalog to a minion's model, unless it already has them. Never rejects. */
export async function attachMinionWeaponsAsync(stage: UnitStage, record: UnitVisualRecord): Promise<void> {
  const { kind, team, modelRoot, currentLod: lod } = record;
  if (kind !== 'minion' || lod === 'fallback') return;
  const loads = mountsOf(record.lastState.subType).map(async (mount) => {
    const { assetId, boneCandidates } = mount;
    const bone = findFirstNamed(modelRoot, boneCandidates);
    // Asked before the load, to save it, and again by `loadRealModel` after it, when the unit may
    // have left or changed its model.
    const isWanted = () =>
      stage.holds(record) && record.modelRoot === modelRoot && !bone?.getObjectByName(nameOf(mount));
    if (!bone || !isWanted()) return;
    const instance = await loadRealModel(stage.assets, {
      assetId,
      spec: { kind: 'prop', team },
      lod,
      isWanted,
    });
    if (!instance) return;
    record.minionWeaponRoots.push(mountOn(bone, mount).add(instance.root));
    // Snapshots must hold original values, so a running flash or fade is undone first.
    // `lastMatSig` is reset too, so the next `applyBodyLook` applies the look again, now with the
    // weapon.
    restoreMaterials(record);
    takeMaterialSnapshots(record);
  });
  // One failed load neither rejects the call nor stops the other weapon.
  await Promise.allSettled(loads);
}

export function dropMinionWeapons({ minionWeaponRoots }: UnitVisualRecord): void {
  // `splice` empties the record's list, so a second call finds nothing to release.
  for (const weapon of minionWeaponRoots.splice(0)) disposeModel(weapon, 'copied');
}

/** An empty group in which a weapon keeps its original size, whatever the scale of the skeleton. */
function mountOn(bone: Object3D, mount: MinionWeaponMount): Group {
  const { offset, rot, scale } = mount;
  const boneScale = bone.getWorldScale(new Vector3()).x;
  // With a bone scale of 0.01, the staff's holder gets 0.92 / 0.01 = 92, which the bone shrinks
  // back to 0.92. A scale near zero is not divided by.
  const size = Math.abs(boneScale) > 0.0001 ? scale / boneScale : scale;
  const holder = new Group();
  holder.name = nameOf(mount);
  holder.position.set(...offset).multiplyScalar(size);
  holder.rotation.set(...rot);
  holder.scale.setScalar(size);
  bone.add(holder);
  return holder;
}

function nameOf({ assetId }: MinionWeaponMount): string {
  return `minion_weapon_${assetId}`;
}
