import { type Bone, type Object3D, Vector3 } from 'three';
import { wrapAngleDelta } from '#client/platform/scene-coordinates';
import { isEmoteClip, NATIVE_RIG_HERO_IDS } from '#client/units/animation/action-triggers';
import {
  resolveClipAction,
  stopAllClips,
  stopSilentClips,
  transitionToAction,
} from '#client/units/animation/clip-playback';
import { type AttackStyle, BodyPose } from '#client/units/animation/figure-pose';
import type { ClipChoice } from '#client/units/animation/unit-animation';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import { AnimState } from '#shared/wire/wire-enums';

const LONGEST_STEP_SEC = 0.25;
const RANGED_MINIONS: ReadonlySet<number> = new Set([1, 2, 4, 7]);
const SHOOTING_STYLES: ReadonlySet<AttackStyle> = new Set(['bow', 'gun', 'orb', 'staff']);
const OFFSET = new BodyPose();

/** Plays the chosen clip of a real model. Models out of sight are moved less often, each in frames of its own. */
export function stepModelClips(
  stage: UnitStage,
  record: UnitVisualRecord,
  { clip, rate, once }: ClipChoice,
  dtSec: number,
): boolean {
  const mixer = record.mixer!;
  const action = resolveClipAction(record, clip);
  const isNewClip = clip !== record.activeClipName;
  if (action && isNewClip) {
    transitionToAction(record, action, { clipName: clip, once, rate, fadeSec: fadeFor(clip) });
  } else if (record.activeAction) record.activeAction.timeScale = rate;

  record.animAccumDtSec += dtSec;
  const turn = stage.frameCounter + record.id;
  const attention = stage.attentionTo(record);
  const isDue =
    isNewClip || attention === 'shown' || (attention === 'hidden' ? turn % 4 === 0 : once && turn % 8 === 0);
  if (!isDue) return false;
  const stepSec = Math.min(LONGEST_STEP_SEC, record.animAccumDtSec);
  record.animAccumDtSec = 0;
  mixer.update(stepSec);
  stopSilentClips(record);
  if (record.footBones.length > 0 && (isNewClip || turn % 4 === 0)) settleFeet(record, stepSec);
  placeModel(record, clip, rate, stepSec);
  return true;
}

function fadeFor(clip: string): number {
  if (clip === 'snap' || clip === 'arm') return 0.03;
  if (clip.startsWith('attack') || clip.startsWith('cast')) return 0.05;
  return clip === 'dash' ? 0.06 : 0.12;
}

/** Bodies lean into blows and casts that their clips play on the spot. */
function placeModel(record: UnitVisualRecord, clip: string, rate: number, dtSec: number): void {
  OFFSET.reset();
  const { kind, heroId, clips, modelHolder, baseScale } = record;
  const isNative = kind === 'hero' && NATIVE_RIG_HERO_IDS.has(heroId ?? '');
  if (!isNative && (kind === 'hero' || kind === 'minion' || kind === 'monster')) leanInto(record, OFFSET);
  const isWalking = clip === 'run' || clip === 'walk' || clip === 'dash';
  if (isWalking && !clips.has('run') && !clips.has('walk') && !clips.has('dash')) {
    record.procPhase += dtSec * 10.5 * rate;
    const step = Math.sin(record.procPhase);
    OFFSET.pitch = Math.max(OFFSET.pitch, 0.16 + 0.06 * Math.abs(step));
    OFFSET.lift += 0.16 * Math.abs(step);
    OFFSET.roll = 0.085 * step;
    OFFSET.twist += 0.06 * step;
  }
  const { position, rotation } = modelHolder;
  position.z += (OFFSET.forward - position.z) * Math.min(1, 22 * dtSec);
  record.combatLiftY += (OFFSET.lift - record.combatLiftY) * Math.min(1, 18 * dtSec);
  position.y = record.combatLiftY + record.footGroundLiftY;
  rotation.x += (OFFSET.pitch - rotation.x) * Math.min(1, 18 * dtSec);
  rotation.y += wrapAngleDelta(rotation.y, OFFSET.twist) * Math.min(1, 16 * dtSec);
  rotation.z += (OFFSET.roll - rotation.z) * Math.min(1, 16 * dtSec);
  modelHolder.scale.setScalar(baseScale);
}

function leanInto(record: UnitVisualRecord, offset: BodyPose): void {
  const { kind, actionLockClip: clip, actionLockTimer, actionLockDuration, lastState } = record;
  if (!clip || isEmoteClip(clip) || actionLockTimer <= 0) {
    if (lastState.animState === AnimState.Dash) {
      offset.pitch = 0.26;
      offset.lift = 0.14;
    }
    return;
  }
  const p = 1 - actionLockTimer / actionLockDuration;
  if (!clip.startsWith('attack')) {
    const s = Math.sin(Math.PI * p);
    offset.forward = p < 0.25 ? (p / 0.25) * -0.14 : 0.26 * s;
    offset.lift = s * (clip === 'cast2' || clip === 'cast_r' ? 0.42 : 0.12);
    offset.pitch = p < 0.25 ? -0.1 : 0.14 * s;
    return;
  }
  if (kind === 'minion' && RANGED_MINIONS.has(lastState.subType)) return;
  if (SHOOTING_STYLES.has(record.attackStyle)) {
    const w = p > 0.32 && p < 0.78 ? Math.sin((Math.PI * (p - 0.32)) / 0.46) : 0;
    offset.forward = -0.055 * w;
    offset.pitch = -0.03 * w;
    return;
  }
  const isCrit = clip === 'attack_crit';
  const s = Math.sin(Math.PI * Math.min(1, p / 0.85));
  offset.forward = s * (kind === 'hero' ? (isCrit ? 0.34 : 0.28) : 0.16);
  offset.twist = Math.sin(1.4 * Math.PI * p - 0.5) * 0.3 * (clip === 'attack2' ? -1 : 1);
  offset.pitch = s * (isCrit ? 0.15 : 0.12);
}

// ---------------------------------------------------------------- feet on the ground

const FOOT = new Vector3();
const FOOT_BONE = /foot|toe|ankle/i;

export function collectFootBones(model: Object3D): Bone[] {
  const bones: Bone[] = [];
  model.traverse((object) => {
    if ((object as Bone).isBone && FOOT_BONE.test(object.name)) bones.push(object as Bone);
  });
  return bones;
}

/** How far a model has to be lifted so that its feet stand on the ground; 0 when they do. */
export function measureFootGroundLiftY({
  footBones,
  modelRoot,
  root,
  modelHolder,
}: UnitVisualRecord): number {
  if (footBones.length === 0) return 0;
  modelRoot.updateWorldMatrix(true, true);
  let lowest = Infinity;
  for (const bone of footBones) lowest = Math.min(lowest, FOOT.setFromMatrixPosition(bone.matrixWorld).y);
  const below = lowest - root.position.y - modelHolder.position.y;
  return below < -0.015 ? Math.min(1.25, 0.025 - below) : 0;
}

function settleFeet(record: UnitVisualRecord, stepSec: number): void {
  const wanted = measureFootGroundLiftY(record);
  const pace = wanted > record.footGroundLiftY ? 28 : 10;
  record.footGroundLiftY += (wanted - record.footGroundLiftY) * Math.min(1, stepSec * 4 * pace);
  if (record.footGroundLiftY < 0.002) record.footGroundLiftY = 0;
}

// ---------------------------------------------------------------- skeletons at rest

interface BonePose {
  bone: Bone;
  position: Bone['position'];
  quaternion: Bone['quaternion'];
  scale: Bone['scale'];
}

const POSES_KEY = '__initialBonePoses';

/** Remembers how the model's maker left its skeleton. */
export function rememberBonePoses(model: Object3D): void {
  const poses: BonePose[] = [];
  model.traverse((object) => {
    if (!(object as Bone).isBone) return;
    const bone = object as Bone;
    const { position, quaternion, scale } = bone;
    poses.push({ bone, position: position.clone(), quaternion: quaternion.clone(), scale: scale.clone() });
  });
  model.userData[POSES_KEY] = poses;
}

/** Puts a model that plays clips back to rest: up and idle, or dead. */
export function restartClips(record: UnitVisualRecord, clipName: 'idle' | 'death'): void {
  const { mixer, modelRoot } = record;
  if (!mixer) return;
  stopAllClips(record);
  for (const pose of (modelRoot.userData[POSES_KEY] as BonePose[] | undefined) ?? []) {
    pose.bone.position.copy(pose.position);
    pose.bone.quaternion.copy(pose.quaternion);
    pose.bone.scale.copy(pose.scale);
  }
  const action = resolveClipAction(record, clipName);
  if (action) {
    transitionToAction(record, action, {
      clipName,
      once: clipName === 'death',
      rate: 1,
      fadeSec: 0,
      force: true,
    });
  }
  mixer.update(0);
  record.footGroundLiftY = measureFootGroundLiftY(record);
}
