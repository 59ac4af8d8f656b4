/*
 * Adjusts the arms after the clip has posed them, so that weapons are held plausibly. One updater
 * fades in a resting hold, chosen by the kit's idle mode, while the clip counts as rest. The other
 * lays a polearm's shaft along the line between both hands when their distance suits a two-handed
 * grip. Both keep a weight of their own between frames but share the module's scratch vectors,
 * whose contents are valid only until the next helper writes them.
 */
import { Matrix4, Quaternion, Vector3 } from 'three';
import { meanWorldScale } from '#client/units/cloth/cloth-grid';
import { RestPoses } from '#client/units/cloth/rest-poses';
import { isBowArmRaised, SHOOTING_CLIP } from '#client/units/weapons/archery-rig';
import { ALONG_FINGERS } from '#client/units/weapons/hand-frame';
import {
  type Arm,
  angleAbout,
  basisRotation,
  between,
  blendToWorld,
  fade,
  flatten,
  type PosedBody,
  rotateBoneAboutWorldAxis,
  turnToward,
} from '#client/units/weapons/posed-body';
import type { IdlePoseMode, WeaponKitSpec, WeaponUpdater } from '#client/units/weapons/weapon-kit';
import { DEFAULT_GRIP, type WeaponMount } from '#client/units/weapons/weapon-mount';
import { clamp01 } from '#core/kernel/geometry';

const IDLE_CLIP = /^(idle|idle_break_[12])$/;
/**
 * Wider than IDLE_CLIP: it ignores case and accepts any word after `idle_break_`. It decides when
 * the second hand lets go of an upright polearm.
 */
const ANY_IDLE_CLIP = /^(idle|idle_break_\w*)$/i;
/** A polearm stays upright during these clips. */
const CEREMONY_CLIP = /^(showcase|taunt|cheer|salute|victory|recall)$/i;
const FAINTEST = 0.002;

// Directions relative to the model.
const POLEARM_THUMB = new Vector3(-0.1, 0.985, 0.14).normalize();
const RIGHT_THUMB = new Vector3(-0.28, 0.94, 0.18).normalize();
const LEFT_THUMB = new Vector3(0.28, 0.94, 0.18).normalize();
const BOW_THUMB = new Vector3(-0.12, 0.96, 0.24).normalize();
const PRESENTING_FOREARM = new Vector3(-0.14, 0.14, 0.98).normalize();
const POLEARM_UPPER_ARM = new Vector3(-0.34, -0.91, 0.24).normalize();
const POLEARM_FOREARM = new Vector3(-0.22, -0.22, 0.95).normalize();

const A = new Vector3();
const B = new Vector3();
const LINE = new Vector3();
const OPEN_HAND = new Quaternion();
const MATRIX = new Matrix4();

/** Moves the arms into the position in which the weapon is held at rest. */
export function createIdleArmPose(body: PosedBody, spec: WeaponKitSpec): WeaponUpdater {
  const { right, left } = body;
  const mode = spec.idlePoseMode ?? 'none';
  const rest = new RestPoses(
    [right.upper, right.fore, right.hand, left.upper, left.fore, left.hand],
    0.999999,
  );
  let weight = 0;
  return function updateIdleArmPose(dtSec, _timeSec, clipName) {
    rest.recall();
    body.refresh();
    weight = fade(weight, isAtRest(body, mode, clipName) ? 1 : 0, 12, dtSec);
    if (weight >= FAINTEST) {
      HOLDS[mode](body, weight);
      if (spec.leftFloatingUpright) presentItem(body, weight);
    }
    rest.record();
  };
}

function isAtRest(body: PosedBody, mode: IdlePoseMode, clip: string | undefined): boolean {
  if (!clip || IDLE_CLIP.test(clip)) return true;
  if (mode === 'upright_polearm') return CEREMONY_CLIP.test(clip);
  // An archer also rests in a shooting clip while the bow arm is still low. The comparison with
  // false excludes a body without that arm, for which the answer is undefined.
  return mode === 'upright_archer' && SHOOTING_CLIP.test(clip) && isBowArmRaised(body) === false;
}

const HOLDS: Record<IdlePoseMode, (body: PosedBody, weight: number) => void> = {
  none() {},
  upright_polearm(body, weight) {
    const { upper, fore, hand, mount } = body.right;
    if (!mount) return;
    // If the clip raises the hand or moves it across the body, it is brought back to the side.
    const strayed = upper && hand ? body.offset(upper, hand, A) : null;
    // The larger of the two deviations counts. A hand at x -0.01 and y -0.5 gives 0.5 from x and
    // less than 0 from y, so at full weight the arm is pulled halfway back.
    const pull = strayed
      ? weight * clamp01(Math.max((strayed.x + 0.08) / 0.14, (strayed.y + 0.24) / 0.22))
      : 0;
    if (pull > 0.01 && upper && fore && hand) {
      // The upper arm is aimed first, because turning it later would carry the forearm out of its
      // direction.
      body.aimLimb(upper, fore, POLEARM_UPPER_ARM, pull);
      body.aimLimb(fore, hand, POLEARM_FOREARM, pull);
    } else {
      rotateBoneAboutWorldAxis(fore, body.side, -0.58 * weight);
    }
    standUpright(body, body.right, POLEARM_THUMB, weight);
  },
  upright_side(body, weight) {
    if (!body.right.mount) return;
    rotateBoneAboutWorldAxis(body.right.fore, body.side, -0.34 * weight);
    standUpright(body, body.right, RIGHT_THUMB, weight);
  },
  upright_dual(body, weight) {
    // With either weapon missing, neither arm is posed.
    if (!body.right.mount || !body.left.mount) return;
    HOLDS.upright_side(body, weight);
    rotateBoneAboutWorldAxis(body.left.fore, body.side, -0.34 * weight);
    standUpright(body, body.left, LEFT_THUMB, weight);
  },
  upright_archer(body, weight) {
    if (!body.left.mount) return;
    rotateBoneAboutWorldAxis(body.left.upper, body.forward, 0.2 * weight);
    rotateBoneAboutWorldAxis(body.left.fore, body.side, -0.58 * weight);
    standUpright(body, body.left, BOW_THUMB, weight);
  },
  two_handed_guard(body, weight) {
    rotateBoneAboutWorldAxis(body.left.upper, body.side, -0.26 * weight);
    rotateBoneAboutWorldAxis(body.left.upper, body.up, -0.08 * weight);
  },
};

function standUpright(body: PosedBody, arm: Arm, thumb: Vector3, weight: number): void {
  body.aimHandThumb(arm, thumb, weight);
  // Callers must have checked the mount. The rotation is computed from the two fixed ones, so it
  // depends only on the weight and doesn't build up over the frames.
  const { gripPivot, baseGripQuat, neutralHandBasisQuat } = arm.mount!;
  gripPivot.quaternion.slerpQuaternions(baseGripQuat, neutralHandBasisQuat, weight);
}

/** Holds the left hand out, palm up, below the object that floats above it. */
function presentItem(body: PosedBody, weight: number): void {
  const { fore, hand, frame, mount } = body.left;
  if (!fore || !hand || !frame || !mount) return;
  body.aimLimb(fore, hand, PRESENTING_FOREARM, weight);
  between(fore, hand, LINE).normalize();
  // A vertical forearm leaves no upward direction for the palm to face, so the roll is skipped.
  if (flatten(B.copy(body.up), LINE).lengthSq() <= 1e-5) return;
  const twist = angleAbout(LINE, A.copy(frame.uPalm).transformDirection(hand.matrixWorld), B.normalize());
  // The forearm takes half of the roll and the hand the rest, which spreads the twist over both. A
  // twist of 1.2 radians rolls the forearm by 0.6 at full weight.
  rotateBoneAboutWorldAxis(fore, LINE, 0.5 * twist * weight);
  // The inverse of the hand's own thumb, palm and finger axes turns the wanted world axes into a
  // rotation for the bone.
  OPEN_HAND.setFromRotationMatrix(MATRIX.makeBasis(frame.uThumb, frame.uPalm, ALONG_FINGERS)).invert();
  blendToWorld(hand, basisRotation(A.crossVectors(B, LINE), B, LINE).multiply(OPEN_HAND), weight);
}

/** When a clip brings both hands close enough together, the left hand also grips the shaft. */
export function createPolearmSecondHand(
  body: PosedBody,
  mount: WeaponMount,
  mode?: IdlePoseMode,
): WeaponUpdater {
  const { right, left } = body;
  const leftHand = left.hand!;
  // The default grip is divided by the hand's scale to fit the bone's local space, and cloned
  // first because the division would change the shared constant.
  const leftGrip =
    left.frame?.gripCenterBoneLocal ?? DEFAULT_GRIP.l.clone().divideScalar(meanWorldScale(leftHand));
  const { container, gripPivot, baseGripQuat } = mount;
  const measure = () =>
    LINE.copy(leftGrip)
      .applyMatrix4(leftHand.matrixWorld)
      .sub(A.setFromMatrixPosition(gripPivot.matrixWorld));
  let weight = 0;
  return function updatePolearmSecondHand(dtSec, _timeSec, clip) {
    if (!container.visible) return;
    body.refresh();
    const length = measure().length();
    const span = length / body.scale;
    const isHeldUpright =
      mode === 'upright_polearm' && (!clip || ANY_IDLE_CLIP.test(clip) || CEREMONY_CLIP.test(clip));
    // The grip is full from a span of 0.28 to 0.88 and fades out towards both ends: 0.23 and 0.94
    // each give 0.5. Hands closer than 0.2 or at least 1 apart don't share the shaft.
    const goal = isHeldUpright || span < 0.2 ? 0 : clamp01((span - 0.18) / 0.1) * clamp01((1 - span) / 0.12);
    weight = fade(weight, goal, 14, dtSec);
    // This comes before the early return, so that the shaft goes back to its base rotation once
    // the second hand has let go. An upright polearm is left as the idle pose has turned it.
    if (!isHeldUpright) gripPivot.quaternion.copy(baseGripQuat);
    if (weight <= FAINTEST || length <= 1e-4) return;
    LINE.normalize();
    layThumbAlongShaft(right, weight);
    layThumbAlongShaft(left, weight);
    gripPivot.updateWorldMatrix(false, false);
    // Turning the hands has moved the grips, so the line between them is measured again.
    measure().normalize();
    // The shaft keeps its roll as far as possible by projecting its z axis. If that is parallel to
    // the line, world y is tried and then world z, which can't both be parallel to it.
    flatten(B.set(0, 0, 1).transformDirection(gripPivot.matrixWorld), LINE);
    if (B.lengthSq() < 1e-4) flatten(B.set(0, 1, 0), LINE);
    if (B.lengthSq() < 1e-4) flatten(B.set(0, 0, 1), LINE);
    blendToWorld(gripPivot, basisRotation(A.crossVectors(LINE, B.normalize()), LINE, B), weight);
  };
}

function layThumbAlongShaft({ hand, frame }: Arm, weight: number): void {
  // LINE must already be a unit vector here. The factor 0.82 keeps a little of the clip's own hand
  // pose, even at full weight.
  if (hand && frame)
    turnToward(hand, A.copy(frame.uThumb).transformDirection(hand.matrixWorld), LINE, 0.82 * weight);
}
