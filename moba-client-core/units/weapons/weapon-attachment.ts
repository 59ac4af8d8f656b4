/*
 * Builds a hero's weapons, hangs them on the model and bundles all that must run per frame into
 * one update function. attachHeroWeapons turns away models that need none, lets the hero's builder
 * fill a kit, measures and mounts the hands, then queues the updaters: the kit's own, the arm
 * poses, the cape. They all live in the kit's array, which dispose empties. The returned object
 * closes over the mounts and one disposed flag, so the form switch and the model swaps do nothing
 * after dispose.
 */
import type { Bone, Group, Mesh, Object3D, Texture, Vector3 } from 'three';
import { createCapePhysicsRig } from '#client/units/cloth/hero-cloth';
import { litMaterialsOf } from '#client/units/models/model-copies';
import { createArchery } from '#client/units/weapons/archery-rig';
import { createIdleArmPose, createPolearmSecondHand } from '#client/units/weapons/arm-poses';
import { analyzeHandFrame } from '#client/units/weapons/hand-frame';
import { HERO_WEAPON_KITS } from '#client/units/weapons/hero-weapon-kits';
import { blendToWorld, PosedBody } from '#client/units/weapons/posed-body';
import { createWeaponKit, type WeaponKitSpec, type WeaponUpdater } from '#client/units/weapons/weapon-kit';
import { mountWeaponAtHand } from '#client/units/weapons/weapon-mount';

/** The weapons and cloth of a hero. Only the members that apply to the hero are present. */
export interface HeroWeaponAttachment {
  right?: Group;
  left?: Group;
  altRight?: Group;
  /** Call it after the clips in every frame. A time step of 0 lets the pose settle. */
  update?: WeaponUpdater;
  setRangedForm?(isRanged: boolean): void;
  /** Shows another model in place of the weapon. The caller keeps ownership of it. */
  swapRightWeaponModel?(model: Object3D, yOffset?: number): void;
  swapLeftWeaponModel?(model: Object3D, options?: LeftSwapOptions): void;
  dispose(): void;
}

export interface LeftSwapOptions {
  offsetX?: number;
  offsetY?: number;
  offsetZ?: number;
  rotateY?: number;
  scale?: number;
  topTipLocal?: Vector3;
  botTipLocal?: Vector3;
  restNockLocal?: Vector3;
}

const UNARMED_MARKERS = ['__baked_weapons__', '__no_weapon__'];
const WEAPON_BONE = /^(sword|sheath|weapon|l_weapon|r_weapon|bow_01|shield)$/i;
const CREATURE_NODE =
  /^(socket_(claw|wing)_[lr]|socket_pearl|jaw_lower|wing_[lr]_upper|f[lr]_paw|spine_12)$/i;
const RIGHT_HAND_BONE = /^((mixamorig:?)?RightHand|hand[._]r)$/i;

/** Adds weapons to a hero's model, which must still be in its rest pose. Null for a model that needs none. */
export function attachHeroWeapons(
  modelRoot: Object3D,
  heroId: string,
  envMap: Texture | null = null,
): HeroWeaponAttachment | null {
  const id = heroId.trim().toLowerCase();
  const buildKit = HERO_WEAPON_KITS.get(id);
  // Checked before the kit exists, so a null result leaves nothing to dispose.
  if (!buildKit || !hasEmptyHands(modelRoot)) return null;
  modelRoot.updateWorldMatrix(true, true);
  const kit = createWeaponKit(envMap);
  const spec = buildKit(kit);
  const { body, altRight } = mountKit(modelRoot, id, spec);
  const right = body.right.mount?.container;
  const left = body.left.mount?.container;
  const { updaters } = kit;
  // The builder has already run, so its updaters come first. The cape is added last and moves
  // after the arms are posed for the frame.
  updaters.push(...poseUpdaters(body, spec));
  const cloth = createCapePhysicsRig(modelRoot, heroId);
  if (cloth) updaters.push((dtSec, timeSec, clipName) => cloth.update(dtSec, timeSec, clipName));

  let isDisposed = false;
  const attachment: HeroWeaponAttachment = {
    right,
    left,
    altRight,
    dispose() {
      if (isDisposed) return;
      isDisposed = true;
      cloth?.dispose();
      // Detached before the kit releases its geometries and materials, since a weapon that is
      // still drawn would be uploaded again. Models swapped in do not belong to the kit and keep
      // their resources.
      for (const container of [right, left, altRight]) container?.removeFromParent();
      kit.dispose();
      releaseFists(modelRoot);
    },
  };
  if (updaters.length > 0) {
    attachment.update = (dtSec, timeSec, clipName) => {
      for (const update of updaters) update(dtSec, timeSec, clipName);
    };
  }
  if (right && altRight) {
    attachment.setRangedForm = (isRanged) => {
      if (isDisposed) return;
      altRight.visible = isRanged;
      right.visible = !isRanged;
    };
  }
  if (spec.rightModel) {
    const swap = createSwap(spec.rightModel, envMap, 0.72);
    // The fist is at the holder's origin, so the default puts the point 0.72 above the model's own
    // origin into the hand.
    attachment.swapRightWeaponModel = (model, yOffset = -0.72) => {
      if (!isDisposed) swap(model).position.set(0, yOffset, 0);
    };
  }
  if (spec.leftModel) {
    const swap = createSwap(spec.leftModel, envMap, 0.74);
    attachment.swapLeftWeaponModel = (model, options = {}) => {
      if (!isDisposed) fitLeftModel(swap(model), options, spec);
    };
  }
  return attachment;
}

function hasEmptyHands(model: Object3D): boolean {
  if (model.userData.hasWeapon === false) return false;
  const nodes: Object3D[] = [];
  model.traverse((node) => nodes.push(node));
  // Only bones count here: a mesh called sword does not make the hands full, whereas a marker name
  // does so on any node.
  const hasBone = (pattern: RegExp) => nodes.some((node) => (node as Bone).isBone && pattern.test(node.name));
  if (nodes.some(({ name }) => UNARMED_MARKERS.includes(name)) || hasBone(WEAPON_BONE)) return false;
  // A right hand bone is enough even beside creature nodes. Without one, a model passes only if it
  // has no creature nodes, and mounting can then fall back to a socket or the root.
  return hasBone(RIGHT_HAND_BONE) || !nodes.some(({ name }) => CREATURE_NODE.test(name));
}

function mountKit(model: Object3D, id: string, spec: WeaponKitSpec): { body: PosedBody; altRight?: Group } {
  const { rightModel, leftModel, altRightModel } = spec;
  const { rightGripTiltX = -0.34, leftGripTiltX = -0.34, altRightGripTiltX = -1.35 } = spec;
  // The last argument is true for a hand that holds its weapon rather than letting it float. A
  // two-handed polearm sets it for the left hand even without a left model.
  const rightFrame = analyzeHandFrame(model, 'r', Boolean(rightModel && !spec.rightFloatingUpright));
  const leftFrame = analyzeHandFrame(
    model,
    'l',
    Boolean(spec.twoHandedPolearm || (leftModel && !spec.leftFloatingUpright)),
  );
  const right =
    rightModel && mountWeaponAtHand(model, 'r', rightModel, `weapon_${id}_r`, rightGripTiltX, rightFrame);
  const left =
    leftModel && mountWeaponAtHand(model, 'l', leftModel, `weapon_${id}_l`, leftGripTiltX, leftFrame);
  const other =
    altRightModel &&
    mountWeaponAtHand(model, 'r', altRightModel, `weapon_${id}_alt_r`, altRightGripTiltX, rightFrame);
  // Shares the right hand with the main weapon, so it stays hidden until setRangedForm exchanges
  // their visibility.
  if (other) other.container.visible = false;
  const hands = { right: { frame: rightFrame, mount: right }, left: { frame: leftFrame, mount: left } };
  return { body: new PosedBody(model, hands), altRight: other?.container };
}

/** Later steps build on earlier ones. */
function poseUpdaters(body: PosedBody, spec: WeaponKitSpec): WeaponUpdater[] {
  const { idlePoseMode = 'none', leftFloatingUpright, rightFloatingUpright, archeryRig } = spec;
  const { right, left } = body;
  const updaters: WeaponUpdater[] = [];
  // A floating left weapon gets the idle arm pose even in mode 'none', provided that the hand was
  // measured.
  if (idlePoseMode !== 'none' || (leftFloatingUpright && left.mount && left.frame)) {
    updaters.push(createIdleArmPose(body, spec));
  }
  if (spec.twoHandedPolearm && right.mount?.isBoneSocket && left.hand) {
    updaters.push(createPolearmSecondHand(body, right.mount, idlePoseMode));
  }
  if (archeryRig && right.mount?.isBoneSocket && left.mount?.isBoneSocket)
    updaters.push(createArchery(body, archeryRig));
  // These run after the arm updaters, because a later turn of the arm would carry the upright
  // weapon out of line. A mount on a socket or the root is skipped.
  for (const mount of [leftFloatingUpright ? left.mount : null, rightFloatingUpright ? right.mount : null]) {
    if (!mount?.isBoneSocket) continue;
    updaters.push(() => {
      if (!mount.container.visible) return;
      body.refresh();
      blendToWorld(mount.gripPivot, body.rotation, 1);
    });
  }
  return updaters;
}

/**
 * Closed hands use their own copy of the geometry, which no template releases. If the model is still drawn,
 * the renderer uploads it again.
 */
function releaseFists(model: Object3D): void {
  model.traverse((node) => {
    if (node.userData.__fistGeometryCloned) (node as Mesh).geometry.dispose();
  });
}

function createSwap(
  holder: Group,
  envMap: Texture | null,
  leastIntensity: number,
): (model: Object3D) => Object3D {
  let swapped: Object3D | null = null;
  return (model) => {
    swapped?.removeFromParent();
    swapped = model;
    // Hides the built weapon but leaves the bowstrings visible. This must precede adding the new
    // model, which would otherwise be hidden as well.
    for (const child of holder.children) child.visible = child.name.startsWith('houyi_bowstring_');
    model.traverse((node) => {
      if ((node as Mesh).isMesh) Object.assign(node, { castShadow: true, receiveShadow: true });
    });
    for (const material of litMaterialsOf(model)) {
      // A model's own environment map wins. With a floor of 0.72, an intensity of 0.3 rises to
      // 0.72 and 1 stays 1. A newly added map changes the shader, hence needsUpdate.
      material.envMap ??= envMap;
      material.envMapIntensity = Math.max(leastIntensity, material.envMapIntensity);
      material.needsUpdate = true;
    }
    holder.add(model);
    return model;
  };
}

function fitLeftModel(model: Object3D, options: LeftSwapOptions, { archeryRig }: WeaponKitSpec): void {
  const { offsetX = 0, offsetY = -0.84, offsetZ = 0, rotateY, scale } = options;
  model.position.set(offsetX, offsetY, offsetZ);
  if (rotateY !== undefined) model.rotation.y = rotateY;
  if (scale !== undefined) model.scale.setScalar(scale);
  for (const point of ['topTipLocal', 'botTipLocal', 'restNockLocal'] as const) {
    // Written into the rig's existing vectors, as createArchery was given this same rig. Omitted
    // points keep their last values, even those from an earlier swap.
    if (options[point]) archeryRig?.[point].copy(options[point]);
  }
}
