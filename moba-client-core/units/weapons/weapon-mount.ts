import { Group, Matrix4, type Object3D, Quaternion, Vector3 } from 'three';
import { bonesOf } from '#client/units/animation/foot-grounding';
import { meanWorldScale } from '#client/units/cloth/cloth-grid';
import { HAND_BONE, type HandFrame, type HandSide } from '#client/units/weapons/hand-frame';

export interface WeaponMount {
  /** Cancels the skeleton's scale, so that the weapon keeps its size in metres. */
  container: Group;
  gripPivot: Group;
  parentNode: Object3D;
  isBoneSocket: boolean;
  baseGripQuat: Quaternion;
  /** The rotation of the grip without its tilt. */
  neutralHandBasisQuat: Quaternion;
  invAvgScale: number;
  handFrame: HandFrame | null;
}

/**
 * Used if the hand could not be measured: the thumb points along the bone's +z and the grip lies in the palm.
 * In metres.
 */
export const DEFAULT_GRIP = { r: new Vector3(-0.03, 0.09, 0), l: new Vector3(0.03, 0.09, 0) } as const;
const DEFAULT_HAND_BASIS = new Quaternion().setFromRotationMatrix(
  new Matrix4().makeBasis(new Vector3(-1, 0, 0), new Vector3(0, 0, 1), new Vector3(0, 1, 0)),
);

export function mountWeaponAtHand(
  modelRoot: Object3D,
  side: HandSide,
  weaponModel: Object3D,
  containerName: string,
  gripTiltX = -0.35,
  handFrame: HandFrame | null = null,
): WeaponMount {
  const { socket, isBoneSocket } = findWeaponSocket(modelRoot, side);
  const parentNode = socket ?? modelRoot;
  parentNode.updateWorldMatrix(true, false);
  const scale = meanWorldScale(parentNode);
  const invAvgScale = scale > 1e-4 ? 1 / scale : 1;
  const neutralHandBasisQuat = (handFrame?.handBasisQuat ?? DEFAULT_HAND_BASIS).clone();
  const gripPivot = Object.assign(new Group(), { name: `${containerName}_pivot` });
  if (isBoneSocket) {
    gripPivot.position.copy(
      handFrame?.gripCenterBoneLocal.clone().multiplyScalar(scale) ?? DEFAULT_GRIP[side],
    );
    gripPivot.quaternion.copy(neutralHandBasisQuat);
  } else if (!socket) {
    gripPivot.position.set(side === 'r' ? -0.44 : 0.44, 0.96, 0.22);
  }
  gripPivot.rotateX(gripTiltX);
  const container = Object.assign(new Group(), { name: containerName });
  container.scale.setScalar(invAvgScale);
  parentNode.add(container.add(gripPivot.add(weaponModel)));
  const baseGripQuat = gripPivot.quaternion.clone();
  return {
    container,
    gripPivot,
    parentNode,
    isBoneSocket,
    baseGripQuat,
    neutralHandBasisQuat,
    invAvgScale,
    handFrame,
  };
}

/** The bone of the hand, or else the standard socket on that side. */
export function findWeaponSocket(
  modelRoot: Object3D,
  side: HandSide,
): { socket: Object3D | null; isBoneSocket: boolean } {
  const hand = bonesOf(modelRoot).find(({ name }) => HAND_BONE[side].test(name));
  const socket = hand ?? modelRoot.getObjectByName(`socket_weapon_${side}`) ?? null;
  return { socket, isBoneSocket: hand !== undefined };
}
