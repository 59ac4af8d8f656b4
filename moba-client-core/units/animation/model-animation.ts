import { isEmoteClip, NATIVE_RIG_HERO_IDS } from '#client/units/animation/action-triggers';
import {
  isLocomotionClip,
  resolveClipAction,
  stopSilentClips,
  transitionToAction,
} from '#client/units/animation/clip-playback';
import { type AttackStyle, BodyPose } from '#client/units/animation/figure-pose';
import { FOOT_FRAMES, settleFeet } from '#client/units/animation/foot-grounding';
import type { ClipChoice } from '#client/units/animation/unit-animation';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import { AnimState, MinionSubtype } from '#shared/wire/wire-enums';

/** Clips that were not updated for a while skip ahead by at most this much. */
const LONGEST_STEP_SEC = 0.25;
/**
 * Models outside the view are animated only every few frames, and distant ones only while a clip plays to its
 * end.
 */
const FRAMES_PER_STEP = { hidden: 4, far: 8 };
/** How quickly the body reaches its target pose. */
const LEAN_RATE = { forward: 22, lift: 18, pitch: 18, twist: 16, roll: 16 };
const BOB_RAD_PER_SEC = 10.5;

const { Ranged, Cannon, Healer, Mage } = MinionSubtype;
const RANGED_MINIONS: ReadonlySet<number> = new Set([Ranged, Cannon, Healer, Mage]);
const SHOOTING_STYLES: ReadonlySet<AttackStyle> = new Set(['bow', 'gun', 'orb', 'staff']);

/** Reused for all models. */
const LEAN = new BodyPose();

/** Plays the chosen clip of a model, and returns whether the clip has advanced in this frame. */
export function stepModelClips(
  stage: UnitStage,
  record: UnitVisualRecord,
  choice: ClipChoice,
  dtSec: number,
): boolean {
  const isNewClip = switchClip(record, choice);
  // Spreads the updates of different models over different frames.
  const turn = stage.frameCounter + record.id;
  const attention = stage.attentionTo(record);
  const isDue =
    isNewClip ||
    attention === 'shown' ||
    (turn % FRAMES_PER_STEP[attention] === 0 && (attention === 'hidden' || choice.once));
  record.animAccumDtSec += dtSec;
  if (isDue) {
    const stepSec = Math.min(LONGEST_STEP_SEC, record.animAccumDtSec);
    record.animAccumDtSec = 0;
    record.mixer?.update(stepSec);
    stopSilentClips(record);
    if (record.footBones.length > 0 && (isNewClip || turn % FOOT_FRAMES === 0)) settleFeet(record, stepSec);
  }
  LEAN.reset();
  if (needsLean(record)) leanIntoAction(record);
  if (isLocomotionClip(choice.clip) && !hasLocomotionClip(record)) bob(record, choice.rate * dtSec);
  followLean(record, dtSec);
  return isDue;
}

/** Returns whether a different clip was started. */
function switchClip(record: UnitVisualRecord, { clip, rate, once }: ClipChoice): boolean {
  const action = resolveClipAction(record, clip);
  if (!action) return false;
  if (clip === record.activeClipName) {
    action.timeScale = rate;
    return false;
  }
  transitionToAction(record, action, { clipName: clip, once, rate, fadeSec: fadeSecOf(clip) });
  return true;
}

function fadeSecOf(clip: string): number {
  if (clip === 'snap' || clip === 'arm') return 0.03;
  if (clip.startsWith('attack') || clip.startsWith('cast')) return 0.05;
  return clip === 'dash' ? 0.06 : 0.12;
}

function needsLean({ kind, heroId = '' }: UnitVisualRecord): boolean {
  return kind === 'hero' ? !NATIVE_RIG_HERO_IDS.has(heroId) : kind === 'minion' || kind === 'monster';
}

/** Clips play attacks, casts and dashes on the spot, so the body also leans and moves with them. */
function leanIntoAction(record: UnitVisualRecord): void {
  const { kind, actionLockClip: clip, actionLockTimer, actionLockDuration, lastState } = record;
  if (clip === null || isEmoteClip(clip)) {
    if (lastState.animState !== AnimState.Dash) return;
    LEAN.pitch = 0.26;
    LEAN.lift = 0.14;
    return;
  }
  const progress = 1 - actionLockTimer / actionLockDuration;
  if (!clip.startsWith('attack')) leanIntoCast(clip, progress);
  else if (SHOOTING_STYLES.has(record.attackStyle)) recoil(progress);
  else if (kind !== 'minion' || !RANGED_MINIONS.has(lastState.subType)) lunge(record, clip, progress);
}

/** Leans back during the first quarter, then forward and up. */
function leanIntoCast(clip: string, progress: number): void {
  const arc = Math.sin(Math.PI * progress);
  const isGathering = progress < 0.25;
  LEAN.forward = isGathering ? -0.14 * (progress / 0.25) : 0.26 * arc;
  LEAN.pitch = isGathering ? -0.1 : 0.14 * arc;
  LEAN.lift = arc * (clip === 'cast2' || clip === 'cast_r' ? 0.42 : 0.12);
}

function recoil(progress: number): void {
  const kick = progress > 0.32 && progress < 0.78 ? Math.sin((Math.PI * (progress - 0.32)) / 0.46) : 0;
  LEAN.forward = -0.055 * kick;
  LEAN.pitch = -0.03 * kick;
}

function lunge({ kind }: UnitVisualRecord, clip: string, progress: number): void {
  const isCrit = clip === 'attack_crit';
  const arc = Math.sin(Math.PI * Math.min(1, progress / 0.85));
  LEAN.forward = arc * (kind !== 'hero' ? 0.16 : isCrit ? 0.34 : 0.28);
  LEAN.pitch = arc * (isCrit ? 0.15 : 0.12);
  LEAN.twist = 0.3 * Math.sin(1.4 * Math.PI * progress - 0.5) * (clip === 'attack2' ? -1 : 1);
}

function hasLocomotionClip({ clips }: UnitVisualRecord): boolean {
  return clips.has('run') || clips.has('walk') || clips.has('dash');
}

/** A model without a walking clip hops along. */
function bob(record: UnitVisualRecord, walkedSec: number): void {
  record.procPhase += BOB_RAD_PER_SEC * walkedSec;
  const step = Math.sin(record.procPhase);
  LEAN.pitch = Math.max(LEAN.pitch, 0.16 + 0.06 * Math.abs(step));
  LEAN.lift += 0.16 * Math.abs(step);
  LEAN.roll = 0.085 * step;
  LEAN.twist += 0.06 * step;
}

function followLean({ pose, modelHolder, footGroundLiftY }: UnitVisualRecord, dtSec: number): void {
  pose.forward += (LEAN.forward - pose.forward) * Math.min(1, LEAN_RATE.forward * dtSec);
  pose.lift += (LEAN.lift - pose.lift) * Math.min(1, LEAN_RATE.lift * dtSec);
  pose.pitch += (LEAN.pitch - pose.pitch) * Math.min(1, LEAN_RATE.pitch * dtSec);
  pose.twist += (LEAN.twist - pose.twist) * Math.min(1, LEAN_RATE.twist * dtSec);
  pose.roll += (LEAN.roll - pose.roll) * Math.min(1, LEAN_RATE.roll * dtSec);
  modelHolder.position.set(0, pose.lift + footGroundLiftY, pose.forward);
  modelHolder.rotation.set(pose.pitch, pose.twist, pose.roll);
}
