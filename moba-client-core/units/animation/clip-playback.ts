import { type AnimationAction, LoopOnce, LoopRepeat } from 'three';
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
  if (fade > 0 && former) action.fadeIn(fade);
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
    if (action !== record.activeAction && action.enabled && action.getEffectiveWeight() <= 0.0001) {
      stopAction(action);
    }
  }
}

function leaveAction(action: AnimationAction, fadeSec: number): void {
  if (!action.isRunning() && !action.enabled && action.getEffectiveWeight() === 0) return;
  if (fadeSec <= 0 || action.getEffectiveWeight() <= 0.0001) {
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
