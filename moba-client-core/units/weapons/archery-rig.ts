/*
 * Poses the bow, arrow, string and head each frame from where the clip has put the hands. The
 * distance and direction between the two grips decide whether the bow is drawn, and two weights
 * fade towards that decision: one turns the bow, neck and head, the other moves the arrow and
 * string. Directions pass between the functions in shared module vectors, so the bow must be aimed
 * before the arrow is nocked.
 */
import { MathUtils, type Object3D, Vector3 } from 'three';
import { RestPoses } from '#client/units/cloth/rest-poses';
import {
  basisRotation,
  between,
  blendToWorld,
  fade,
  flatten,
  type PosedBody,
  rotateBoneAboutWorldAxis,
} from '#client/units/weapons/posed-body';
import type { ArcheryRig, WeaponUpdater } from '#client/units/weapons/weapon-kit';
import type { WeaponMount } from '#client/units/weapons/weapon-mount';

export const SHOOTING_CLIP = /^(attack[1-5]|attack_crit|cast[12]|cast_[qwer]|showcase)$/i;
const GREAT_SHOT_CLIP = /^(attack_crit|cast2|cast_r|showcase)$/i;
const IDLE_CLIP = /^idle/i;
/** Distance between the hands in the model's units, from an undrawn to a fully drawn bow. */
const DRAW = { shortest: 0.28, longest: 1.04 };
const FAINTEST = 0.002;

const ARM = new Vector3();
const PULL = new Vector3();
const AIM = new Vector3();
const ASIDE = new Vector3();
const UPRIGHT = new Vector3();
const NOCK = new Vector3();
const A = new Vector3();
const B = new Vector3();
const Y = new Vector3(0, 1, 0);

/** Undefined for a body without an arm for the bow. */
export function isBowArmRaised(body: PosedBody): boolean | undefined {
  const { upper, mount } = body.left;
  if (!upper || !mount) return undefined;
  const { y, z } = body.offset(upper, mount.gripPivot, A);
  // A grip 0.5 below the shoulder and 0.1 ahead of it counts as lowered, but one 0.3 ahead is
  // raised, however low it is.
  return z > 0.24 || y > -0.22;
}

/**
 * Aims the bow, the arrow and the head in the direction of the shot, and draws the string to the right hand.
 */
export function createArchery(body: PosedBody, rig: ArcheryRig): WeaponUpdater {
  const bow = body.left.mount!;
  const arrow = body.right.mount!;
  const rest = new RestPoses([body.neck, body.head], 0.999999);
  let aiming = 0;
  let drawing = 0;
  return function updateArcheryRig(dtSec, _timeSec, clip = '') {
    if (!bow.container.visible) return;
    rest.recall();
    body.refresh();
    if (body.left.fore) between(body.left.fore, bow.gripPivot, ARM).normalize();
    else ARM.copy(body.side);
    const length = between(arrow.gripPivot, bow.gripPivot, PULL).length();
    const span = length / body.scale;
    if (length < 1e-4) PULL.copy(ARM);
    const isShooting = SHOOTING_CLIP.test(clip);
    // PULL is normalised only if the span fits, which is enough because AIM copies it only for a
    // drawn bow. The pull may deviate from the bow arm by about 69 degrees.
    const isDrawn =
      isShooting && span >= DRAW.shortest && span <= DRAW.longest && PULL.normalize().dot(ARM) > 0.35;
    const isRaised = isDrawn || (isShooting && (isBowArmRaised(body) ?? ARM.dot(body.forward) > 0.45));
    aiming = fade(aiming, isRaised ? 1 : 0, 18, dtSec);
    drawing = fade(drawing, isDrawn ? 1 : 0, isDrawn ? 18 : 28, dtSec);
    // The arrow stays until `drawing` has faded to 0.15. In a great shot it vanishes once the
    // hands are further apart than a full draw, for example at a span of 1.1.
    arrow.container.visible =
      isShooting && drawing > 0.15 && !(span > DRAW.longest && GREAT_SHOT_CLIP.test(clip));

    if (aiming > FAINTEST) {
      // An undrawn bow follows the levelled arm. An arm within about 16 degrees of vertical gives
      // no usable direction, so the body's forward replaces it.
      if (isDrawn) AIM.copy(PULL);
      else if (flatten(AIM.copy(ARM), body.up).lengthSq() < 0.08) AIM.copy(body.forward);
      aimBow(body, bow, aiming);
      if (arrow.container.visible) nockArrow(body, arrow, drawing);
    } else if (clip && !isShooting && !IDLE_CLIP.test(clip)) {
      // Idle clips are left out because the idle arm pose may turn the bow's grip during them.
      bow.gripPivot.quaternion.copy(bow.baseGripQuat);
      arrow.gripPivot.quaternion.copy(arrow.baseGripQuat);
    }

    NOCK.copy(rig.restNockLocal);
    if (drawing > FAINTEST) {
      bow.gripPivot.worldToLocal(A.setFromMatrixPosition(arrow.gripPivot.matrixWorld));
      // The string is never pushed forward of its rest. A hand at (0.1, 0, -1) is limited to
      // (0.08, 0, -0.88) before blending.
      NOCK.lerp(A.max(B.set(-0.08, -0.14, -0.88)).min(B.set(0.08, 0.14, NOCK.z)), drawing);
    }
    stretchToNock(rig.upperString, rig.topTipLocal);
    stretchToNock(rig.lowerString, rig.botTipLocal);
    rest.record();
  };
}

/** The bow is tilted slightly, and the head looks in its direction. */
function aimBow(body: PosedBody, { gripPivot, baseGripQuat }: WeaponMount, weight: number): void {
  if (ASIDE.crossVectors(body.up, AIM.normalize()).lengthSq() < 1e-6) ASIDE.copy(body.forward);
  // The -0.14 leans the bow by about 8 degrees. ASIDE is then computed again to keep the axes
  // perpendicular.
  UPRIGHT.crossVectors(AIM, ASIDE.normalize()).normalize().addScaledVector(ASIDE, -0.14).normalize();
  ASIDE.crossVectors(UPRIGHT, AIM).normalize();
  // Each blend starts from the base rotation, otherwise partial turns would add up over the
  // frames.
  gripPivot.quaternion.copy(baseGripQuat);
  blendToWorld(gripPivot, basisRotation(ASIDE, UPRIGHT, AIM), weight);
  const yaw = MathUtils.clamp(Math.atan2(AIM.dot(body.side), AIM.dot(body.forward)), -1.45, 1.52) * weight;
  if (Math.abs(yaw) <= 0.05) return;
  body.head?.updateWorldMatrix(true, false);
  rotateBoneAboutWorldAxis(body.neck, body.up, 0.3 * yaw);
  rotateBoneAboutWorldAxis(body.head, body.up, 0.7 * yaw);
}

/** The arrow rests on the hand that holds the bow, just beside the grip. */
function nockArrow(body: PosedBody, { gripPivot, baseGripQuat }: WeaponMount, weight: number): void {
  between(gripPivot, body.left.mount!.gripPivot, AIM)
    .addScaledVector(ASIDE, -0.022 * body.scale)
    .addScaledVector(UPRIGHT, 0.026 * body.scale);
  if (AIM.lengthSq() <= 1e-5) return;
  if (A.crossVectors(body.up, AIM.normalize()).lengthSq() < 1e-6) A.copy(ASIDE);
  gripPivot.quaternion.copy(baseGripQuat);
  blendToWorld(gripPivot, basisRotation(A.normalize(), B.crossVectors(AIM, A), AIM), weight);
}

function stretchToNock(string: Object3D, tip: Vector3): void {
  const length = A.subVectors(tip, NOCK).length();
  if (length < 1e-4) return;
  // The string object must be one unit long along y and centred, so that this position and scale
  // make it reach from tip to nock.
  string.position.lerpVectors(tip, NOCK, 0.5);
  string.scale.y = length;
  string.quaternion.setFromUnitVectors(Y, A.divideScalar(length));
}
