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

/** What a model plays in place of a clip that it lacks, first found; "idle" stands behind all. */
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

/** Clips that hold their last frame instead of beginning again. */
const ONE_SHOT_CLIP = /^(attack|cast)|^(death|arm|snap|taunt)$/;
/** A loop that is shorter begins again on another model. */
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
  /** Begins again although the clip already runs. */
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
  // Nobody rises softly out of death.
  const fade = record.activeClipName === 'death' && clipName !== 'death' ? 0 : fadeSec;
  for (const other of record.clips.values()) if (other !== action) leaveAction(other, fade);
  action.enabled = true;
  action.paused = false;
  action.reset();
  action.setLoop(once ? LoopOnce : LoopRepeat, once ? 1 : Infinity);
  action.clampWhenFinished = once;
  action.setEffectiveTimeScale(rate);
  action.setEffectiveWeight(1);
  // A clip that begins again has none to take over from: fading in, it would show the bare skeleton.
  if (fade > 0 && former && former !== action) action.fadeIn(fade);
  action.play();
  record.activeAction = action;
  record.activeClipName = clipName;
}

/** Starts a one-shot clip at once. */
export function playOneShotClipImmediate(record: UnitVisualRecord, clipName: string, rate: number): void {
  const action = resolveClipAction(record, clipName);
  if (action) transitionToAction(record, action, { clipName, once: true, rate, fadeSec: 0.05, force: true });
}

/** The rate at which the record's clip lasts `seconds`. */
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

/** The mixer blends every enabled clip, silent ones too. */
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
    // It holds its last pose while it fades.
    action.paused = false;
    action.setEffectiveTimeScale(0);
  }
  action.fadeOut(fadeSec);
}

// ---------------------------------------------------------------- a model's first clip

/** Where a clip goes on after its model was exchanged. */
export interface ClipResumeState {
  clipName: string;
  time: number;
  timeScale: number;
}

/** A bone as the model's maker left it. */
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

/** Gives a new model its clips. A loop goes on where it was; a single movement begins again. */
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

/** Puts a model that plays clips back to rest: up and idle, or dead. */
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
    if (!once && duration > SHORTEST_LOOP_SEC) action.time = time % duration;
  }
  record.mixer?.update(0);
  standOnFeet(record);
}
