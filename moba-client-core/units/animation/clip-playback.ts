import {
  type AnimationAction,
  type AnimationClip,
  AnimationMixer,
  type Bone,
  LoopOnce,
  LoopRepeat,
  type Quaternion,
  type Vector3,
} from 'three';
import { bonesOf, standOnFeet } from '#client/units/animation/foot-grounding';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';

/**
 * Replacements for clips that a model lacks. The first available one is used, and "idle" if there is none.
 */
const CLIP_FALLBACKS: ReadonlyMap<string, readonly string[]> = new Map([
  ['attack_crit', ['attack1']],
  ['attack2', ['attack1']],
  ['attack3', ['attack1']],
  ['attack4', ['attack1']],
  ['cast_r', ['cast2', 'roar', 'cast1']],
  ['cast_q', ['cast1', 'attack1']],
  ['cast_w', ['cast1', 'attack1']],
  ['cast_e', ['cast1', 'attack1']],
  ['cast2', ['roar', 'cast1']],
  ['roar', ['cast2', 'cast1']],
  ['cast1', ['attack1']],
  ['eq_dash', ['dash', 'run']],
  ['dash', ['run']],
  ['walk', ['run']],
  ['run', ['walk']],
  ['dance', ['taunt', 'victory']],
  ['cheer', ['taunt', 'victory']],
  ['salute', ['taunt', 'victory']],
]);

/** Clips that hold their last frame instead of looping. */
const ONE_SHOT_CLIP = /^(attack|cast)|^(death|arm|snap|taunt)$/;
/** Shorter loops start from the beginning when the model is replaced. */
const SHORTEST_LOOP_SEC = 0.05;
const SILENT_WEIGHT = 0.0001;

export function isLocomotionClip(clipName: string): boolean {
  return clipName === 'run' || clipName === 'walk' || clipName === 'dash';
}

export function resolveClipAction(record: UnitVisualRecord, clipName: string): AnimationAction | undefined {
  const { clips } = record;
  const exact = clips.get(clipName);
  if (exact) return exact;
  for (const name of CLIP_FALLBACKS.get(clipName) ?? []) {
    const action = clips.get(name);
    if (action) return action;
  }
  return clips.get('idle');
}

export interface ClipTransition {
  clipName: string;
  once: boolean;
  rate: number;
  fadeSec: number;
  /** Restarts the clip even if it is already running. */
  force?: boolean;
}

export function transitionToAction(
  record: UnitVisualRecord,
  action: AnimationAction,
  { clipName, once, rate, fadeSec, force = false }: ClipTransition,
): void {
  const former = record.activeAction;
  if (!force && former === action && action.isRunning()) {
    action.timeScale = rate;
    record.activeClipName = clipName;
    return;
  }
  // A unit that comes back to life must not blend out of its death pose.
  const fade = record.activeClipName === 'death' && clipName !== 'death' ? 0 : fadeSec;
  for (const other of record.clips.values()) if (other !== action) leaveAction(other, fade);
  action.enabled = true;
  action.paused = false;
  action.reset();
  action.setLoop(once ? LoopOnce : LoopRepeat, once ? 1 : Infinity);
  action.clampWhenFinished = once;
  action.setEffectiveTimeScale(rate);
  action.setEffectiveWeight(1);
  // A restarted clip has no previous clip to blend from, so a fade-in would show the skeleton's rest pose.
  if (fade > 0 && former && former !== action) action.fadeIn(fade);
  action.play();
  record.activeAction = action;
  record.activeClipName = clipName;
}

/** Starts a one-shot clip without blending. */
export function playOneShotClipImmediate(record: UnitVisualRecord, clipName: string, rate: number): void {
  const action = resolveClipAction(record, clipName);
  if (action) transitionToAction(record, action, { clipName, once: true, rate, fadeSec: 0.05, force: true });
}

/** The playback rate at which the record's current clip lasts `seconds`. */
export function computeClipTimeScale(
  record: UnitVisualRecord,
  clipName: string,
  seconds: number,
  fallbackRate = 1,
): number {
  const length = record.clips.get(clipName)?.getClip().duration ?? 0;
  return length > 0 && seconds > 0 ? length / seconds : fallbackRate;
}

function stopAction(action: AnimationAction): void {
  action.stop();
  action.paused = false;
  action.enabled = false;
  action.setEffectiveWeight(0);
}

export function stopAllClips(record: UnitVisualRecord): void {
  for (const action of record.clips.values()) stopAction(action);
  record.activeAction = null;
  record.activeClipName = '';
}

/** The mixer evaluates every active clip, even those with a weight of 0. */
export function stopSilentClips(record: UnitVisualRecord): void {
  for (const action of record.clips.values()) {
    if (action !== record.activeAction && action.enabled && action.getEffectiveWeight() <= SILENT_WEIGHT) {
      stopAction(action);
    }
  }
}

function leaveAction(action: AnimationAction, fadeSec: number): void {
  if (!action.isRunning() && !action.enabled && action.getEffectiveWeight() === 0) return;
  if (fadeSec <= 0 || action.getEffectiveWeight() <= SILENT_WEIGHT) {
    stopAction(action);
    return;
  }
  if (action.paused) {
    // The finished clip holds its last pose while it fades out.
    action.paused = false;
    action.setEffectiveTimeScale(0);
  }
  action.fadeOut(fadeSec);
}

// ---------------------------------------------------------------- a model's first clip

/** How to continue the running clip after the model was replaced. */
export interface ClipResumeState {
  clipName: string;
  time: number;
  timeScale: number;
}

/** A bone's position, rotation and scale as stored in the model file. */
export interface BonePose {
  bone: Bone;
  position: Vector3;
  quaternion: Quaternion;
  scale: Vector3;
}

export function resumeStateOf(record: UnitVisualRecord): ClipResumeState {
  const { activeClipName, activeAction, wasAlive, victoryActive } = record;
  const clipName = activeClipName || (wasAlive ? (victoryActive ? 'victory' : 'idle') : 'death');
  return { clipName, time: activeAction?.time ?? 0, timeScale: activeAction?.timeScale ?? 1 };
}

/** Sets up the clips of a new model. A loop or a fall continues at the same point; other one-shot clips start again. */
export function startClips(
  record: UnitVisualRecord,
  animations: readonly AnimationClip[],
  resume: ClipResumeState,
): void {
  const mixer = new AnimationMixer(record.modelRoot);
  record.mixer = mixer;
  for (const clip of animations) record.clips.set(clip.name.toLowerCase(), mixer.clipAction(clip));
  record.initialBonePoses = bonesOf(record.modelRoot).map((bone) => {
    const { position, quaternion, scale } = bone;
    return { bone, position: position.clone(), quaternion: quaternion.clone(), scale: scale.clone() };
  });
  cutTo(record, resume);
}

/** Puts a model with clips into its idle or dead pose without blending. */
export function restartClips(record: UnitVisualRecord, clipName: 'idle' | 'death'): void {
  stopAllClips(record);
  for (const { bone, position, quaternion, scale } of record.initialBonePoses) {
    bone.position.copy(position);
    bone.quaternion.copy(quaternion);
    bone.scale.copy(scale);
  }
  if (record.mixer) cutTo(record, { clipName, time: 0, timeScale: 1 });
}

export function dropClips(record: UnitVisualRecord): void {
  stopAllClips(record);
  record.mixer = null;
  record.clips.clear();
  record.initialBonePoses = [];
}

function cutTo(record: UnitVisualRecord, { clipName, time, timeScale }: ClipResumeState): void {
  const action = resolveClipAction(record, clipName);
  if (action) {
    const once = ONE_SHOT_CLIP.test(clipName);
    transitionToAction(record, action, { clipName, once, rate: timeScale, fadeSec: 0, force: true });
    const { duration } = action.getClip();
    // Whoever is already dead lies on the ground. If he is still falling, he doesn't start again.
    if (clipName === 'death') action.time = time || duration;
    else if (!once && duration > SHORTEST_LOOP_SEC) action.time = time % duration;
  }
  record.mixer?.update(0);
  standOnFeet(record);
}
