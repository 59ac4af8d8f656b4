import { Group, type Object3D, Vector3 } from 'three';
import type { ModelLod } from '#client/assets/asset-catalog';
import { collectMaterialSnapshots } from '#client/units/models/material-looks';
import { disposeOwnMaterials } from '#client/units/models/structure-ruins';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import { MinionSubtype } from '#shared/wire/wire-enums';

interface MinionWeaponMount {
  assetId: string;
  /** The first one that the model has carries the weapon. */
  boneCandidates: readonly string[];
  offset: readonly [number, number, number];
  turn: readonly [number, number, number];
  scale: number;
}

const RIGHT_HAND = ['socket_weapon_r', 'RightHand', 'mixamorigRightHand'];
const LEFT_ARM = ['socket_weapon_l', 'LeftForeArm', 'LeftHand', 'mixamorigLeftHand'];

const STAFF: MinionWeaponMount = {
  assetId: 'weapon_minion_staff',
  boneCandidates: RIGHT_HAND,
  offset: [0, 0.08, 0.02],
  turn: [0.45 * Math.PI, 0, 0],
  scale: 0.92,
};
const GREATAXE: MinionWeaponMount = {
  assetId: 'weapon_minion_greataxe',
  boneCandidates: RIGHT_HAND,
  offset: [0, 0.16, 0.03],
  turn: [0.45 * Math.PI, 0, 0],
  scale: 1.32,
};
const SABER: MinionWeaponMount = {
  assetId: 'weapon_minion_saber',
  boneCandidates: RIGHT_HAND,
  offset: [0, 0.07, 0.02],
  turn: [0.48 * Math.PI, 0, 0],
  scale: 0.96,
};
const SHIELD: MinionWeaponMount = {
  assetId: 'weapon_minion_shield',
  boneCandidates: LEFT_ARM,
  offset: [0.06, 0.05, 0.04],
  turn: [0, 0.5 * Math.PI, 0],
  scale: 0.95,
};

function mountsOf(subType: number): readonly MinionWeaponMount[] {
  if (subType === MinionSubtype.Ranged) return [STAFF];
  return subType === MinionSubtype.SuperMelee ? [GREATAXE] : [SABER, SHIELD];
}

const BONE_SCALE = new Vector3();

/** Puts the catalog's weapons into the hands of a minion's model; weapons without a file are left out. */
export function attachMinionWeapons(stage: UnitStage, record: UnitVisualRecord, lod: ModelLod): void {
  const { modelRoot } = record;
  modelRoot.updateWorldMatrix(true, true);
  for (const mount of mountsOf(record.lastState.subType)) {
    const bone = findBone(modelRoot, mount.boneCandidates);
    if (bone && stage.assets.hasModelFile(mount.assetId))
      void mountWeapon(stage, record, { mount, bone, lod });
  }
}

export function dropMinionWeapons(record: UnitVisualRecord): void {
  for (const weapon of record.minionWeaponRoots) {
    weapon.removeFromParent();
    disposeOwnMaterials(weapon);
  }
  record.minionWeaponRoots.length = 0;
}

async function mountWeapon(
  stage: UnitStage,
  record: UnitVisualRecord,
  { mount, bone, lod }: { mount: MinionWeaponMount; bone: Object3D; lod: ModelLod },
): Promise<void> {
  const { modelRoot, team } = record;
  const { assetId, offset, turn, scale } = mount;
  const instance = await stage.assets
    .instantiateModel(assetId, { kind: 'prop', team }, lod)
    .catch(() => null);
  if (!instance || instance.isFallback) return;
  if (stage.records.get(record.id) !== record || record.modelRoot !== modelRoot) {
    disposeOwnMaterials(instance.root);
    return;
  }
  // As large as it was made, whatever the skeleton's scale.
  const boneScale = bone.getWorldScale(BONE_SCALE).x;
  const size = Math.abs(boneScale) > 0.0001 ? scale / boneScale : scale;
  const weapon = new Group();
  weapon.name = `minion_weapon_${assetId}`;
  weapon.position.set(...offset).multiplyScalar(size);
  weapon.rotation.set(...turn);
  weapon.scale.setScalar(size);
  weapon.add(instance.root);
  bone.add(weapon);
  record.minionWeaponRoots.push(weapon);
  record.materials = collectMaterialSnapshots(modelRoot);
  record.lastMatSig = -1;
}

function findBone(model: Object3D, names: readonly string[]): Object3D | undefined {
  for (const name of names) {
    const bone = model.getObjectByName(name);
    if (bone) return bone;
  }
  return undefined;
}
