import {
  ALMOST_OVER_SEC,
  clampRate,
  computeAttackAnimDuration,
  isEmoteClip,
  NATIVE_RIG_HERO_IDS,
  releaseAction,
  sanitizeAttackClip,
  triggerAttack,
  triggerCast,
} from '#client/units/animation/action-triggers';
import { computeClipTimeScale } from '#client/units/animation/clip-playback';
import { FIGURE_BREAK_SEC, poseFigureRecord } from '#client/units/animation/figure-animation';
import { stepModelClips } from '#client/units/animation/model-animation';
import type { UnitStage } from '#client/units/unit-stage';
import { drawIdleBreakAt, type UnitVisualRecord } from '#client/units/unit-visual-record';
import { clamp } from '#core/kernel/geometry';
import { ULTIMATE_SLOT } from '#core/model/unit-command';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { isSummonOf, SummonTemplate } from '#shared/wire/template-visuals';
import { AnimState, isAttackState, isCastState, WireCcFlags } from '#shared/wire/wire-enums';

/** What the unit is able to do in this frame. */
export interface Motion {
  /** Speed over the ground in map units per second. */
  speed: number;
  hardDisabled: boolean;
  movementLocked: boolean;
  recalling: boolean;
}

/** The clip to play. One record is reused for all units and filled anew in each step. */
export interface ClipChoice {
  clip: string;
  rate: number;
  once: boolean;
}

const CHOICE: ClipChoice = { clip: 'idle', rate: 1, once: false };

/** In map units per second. */
const SPEED = {
  /**
   * Running starts above the first value and stops below the second, so that units don't flicker between
   * walking and running.
   */
  startsRunning: 45,
  stopsRunning: 18,
  endsEmote: 20,
  endsAction: 55,
  /** Below this, the speed reported by the match is more precise than the distance between two frames. */
  measurable: 22,
  /** The speed that the clips were made for. */
  ofRun: 345,
  ofWalk: 210,
  /**
   * Slowed units walk instead of running below `fastestWalk`, and run again above `endsWalk`. The speed varies
   * a little from frame to frame, and each change of the clip starts it anew. If the units are blocked, their
   * legs still move as if at `walkOnTheSpot`.
   */
  fastestWalk: 245,
  endsWalk: 270,
  walkOnTheSpot: 180,
};
/** Walking interrupts an action when less than this share of it is left. */
const INTERRUPTIBLE = { attack: 0.65, cast: 0.4 };
/**
 * Durations of the clips for states that the match reports, and their playback rate on models without such a
 * clip.
 */
const TIMING = {
  death: { sec: 1.25, rate: 1 },
  shortCast: { sec: 0.48, rate: 1.2 },
  longCast: { sec: 0.72, rate: 1.05 },
  dash: { sec: 0.42, rate: 1.6 },
};
/** Heroes with a combat stance keep it for this long after an action. */
const COMBAT_STANCE_SEC = 3;

/**
 * Chooses the clip for what the match reports about a unit, and advances its model. Called for every unit in
 * every frame. Returns whether the model has moved.
 */
export function stepAnimationState(
  stage: UnitStage,
  record: UnitVisualRecord,
  motion: Motion,
  dtSec: number,
): boolean {
  const state = record.lastState;
  const { speed } = motion;
  if (motion.movementLocked || !state.alive) record.isRunningHysteresis = false;
  else if (record.isRunningHysteresis) record.isRunningHysteresis = speed >= SPEED.stopsRunning;
  else record.isRunningHysteresis = speed > SPEED.startsRunning;

  if (!motion.hardDisabled) followReportedAction(stage, record, state);
  record.lastAnimState = state.animState;
  record.actionLockTimer = Math.max(0, record.actionLockTimer - dtSec);
  if (record.actionLockTimer === 0) record.actionLockClip = null;
  if (record.actionLockClip && isActionOver(stage, record, motion)) releaseAction(record);

  chooseClip(stage, record, motion);
  if (record.kind === 'hero') breakIdle(record, dtSec);
  if (record.mixer) return stepModelClips(stage, record, CHOICE, dtSec);
  return !record.isStructure && !standsStill(record) && poseFigureRecord(stage, record, CHOICE, dtSec);
}

function standsStill({ isFallback, kind, lastState }: UnitVisualRecord): boolean {
  return isSummonOf(lastState, SummonTemplate.SpiritCrystal) || (kind === 'ward' && !isFallback);
}

/** The match repeats its report in every frame, so only changes start an animation. */
function followReportedAction(stage: UnitStage, record: UnitVisualRecord, state: InterpolatedUnit): void {
  const { animState } = state;
  const isNew = animState !== record.lastAnimState;
  const slot = state.castSkillId - 1;
  if (
    isCastState(animState) &&
    slot >= 0 &&
    slot <= ULTIMATE_SLOT &&
    NATIVE_RIG_HERO_IDS.has(state.heroId ?? '')
  ) {
    if (isNew || slot !== record.lastCastSlot) triggerCast(stage, record.id, slot === ULTIMATE_SLOT, slot);
    return;
  }
  if (!isNew || (record.actionLockTimer > ALMOST_OVER_SEC && !isEmoteClip(record.actionLockClip))) return;
  if (isAttackState(animState)) {
    const named = animState === AnimState.Attack2 ? 'attack2' : 'attack1';
    const clipHint = record.clips.has('attack3') ? undefined : named;
    triggerAttack(stage, record.id, { rate: state.animRate || 1, clipHint });
  } else if (isCastState(animState)) triggerCast(stage, record.id, animState === AnimState.Cast2);
}

/** Some long skills continue while the hero walks. */
function isProtectedLock({ actionLockClip, lastState: { heroId } }: UnitVisualRecord): boolean {
  return (
    (actionLockClip === 'cast_e' && heroId === 'pk_jianxian') ||
    (actionLockClip === 'cast_r' && heroId === 'qitian')
  );
}

function isActionOver(
  stage: UnitStage,
  record: UnitVisualRecord,
  { speed, hardDisabled, movementLocked, recalling }: Motion,
): boolean {
  const { animState, alive } = record.lastState;
  if (!alive || hardDisabled || recalling) return true;
  if (animState === AnimState.Death || animState === AnimState.Stun) return true;
  const isMoving = animState === AnimState.Run || animState === AnimState.Dash;
  if (isEmoteClip(record.actionLockClip)) {
    const isBusy = isAttackState(animState) || isCastState(animState) || animState === AnimState.Channel;
    return isMoving || isBusy || speed > SPEED.endsEmote;
  }
  if (movementLocked || isProtectedLock(record)) return false;
  const left = record.actionLockTimer / record.actionLockDuration;
  const isFast = speed > SPEED.endsAction;
  if (!record.actionLockClip?.startsWith('attack')) return left < INTERRUPTIBLE.cast && (isMoving || isFast);
  if (isAttackState(animState)) return false;
  const hasBegun = stage.elapsedSec - record.lastActionTriggerAt >= ALMOST_OVER_SEC;
  return (isMoving && hasBegun) || (isFast && left < INTERRUPTIBLE.attack);
}

function chooseClip(stage: UnitStage, record: UnitVisualRecord, motion: Motion): void {
  const state = record.lastState;
  const { animState } = state;
  if (!state.alive || animState === AnimState.Death) {
    record.victoryActive = false;
    choose('death', rateFor(record, 'death', TIMING.death), true);
  } else if (record.victoryActive) choose('victory', 1, false);
  else if (motion.hardDisabled || animState === AnimState.Stun) choose('stun', 1, false);
  else if (motion.recalling) choose('recall', 1, false);
  else if (record.actionLockClip) {
    const loops = record.actionLockClip === 'dance' || isProtectedLock(record);
    choose(record.actionLockClip, record.actionLockRate, !loops);
  } else if (animState === AnimState.Cast1) {
    const clip = isSummonOf(state, SummonTemplate.Shadow) && record.clips.has('cast_q') ? 'cast_q' : 'cast1';
    choose(clip, rateFor(record, clip, TIMING.shortCast), true);
  } else if (animState === AnimState.Cast2 || animState === AnimState.Channel) chooseLongCast(record);
  else if (isAttackState(animState)) {
    const named = animState === AnimState.Attack2 ? 'attack2' : 'attack1';
    const clip = sanitizeAttackClip(stage, record, named);
    const rate = clampRate(state.animRate);
    const duration = computeAttackAnimDuration(stage, record, clip, rate);
    choose(clip, computeClipTimeScale(record, clip, duration, rate), true);
  } else if (!motion.movementLocked && animState === AnimState.Dash) {
    choose('dash', rateFor(record, 'dash', TIMING.dash), false);
  } else if (!motion.movementLocked && (animState === AnimState.Run || record.isRunningHysteresis)) {
    chooseGait(record, motion.speed);
  } else choose('idle', 1, false);

  const isFresh = stage.elapsedSec - record.lastActionTriggerAt <= COMBAT_STANCE_SEC;
  if (isFresh && state.heroId === 'lyra' && (CHOICE.clip === 'idle' || CHOICE.clip === 'run')) {
    const combatClip = CHOICE.clip === 'idle' ? 'idle_combat' : 'run_combat';
    if (record.clips.has(combatClip)) CHOICE.clip = combatClip;
  }
}

function chooseLongCast(record: UnitVisualRecord): void {
  const state = record.lastState;
  const isChannel = state.animState === AnimState.Channel;
  let clip = 'cast2';
  if (!isChannel && isSummonOf(state, SummonTemplate.Shadow) && record.clips.has('cast_e')) clip = 'cast_e';
  const isDecoy = isSummonOf(state, SummonTemplate.Decoy);
  if (isChannel && (isDecoy || state.heroId === 'qitian') && record.clips.has('cast_r')) clip = 'cast_r';
  choose(clip, rateFor(record, clip, TIMING.longCast), !isChannel);
}

function rateFor(
  record: UnitVisualRecord,
  clip: string,
  { sec, rate }: { sec: number; rate: number },
): number {
  return computeClipTimeScale(record, clip, sec, rate);
}

function chooseGait(record: UnitVisualRecord, speed: number): void {
  const { ccFlags, animRate } = record.lastState;
  const limit = record.activeClipName === 'walk' ? SPEED.endsWalk : SPEED.fastestWalk;
  if ((ccFlags & WireCcFlags.SLOW) !== 0 && speed < limit && record.clips.has('walk')) {
    const walked = speed > SPEED.stopsRunning ? speed : SPEED.walkOnTheSpot;
    choose('walk', clamp(walked / SPEED.ofWalk, 0.45, 1.35), false);
    return;
  }
  const rate = speed > SPEED.measurable ? speed / SPEED.ofRun : animRate || 1;
  choose('run', clamp(rate, 0.45, 2.2), false);
}

function choose(clip: string, rate: number, once: boolean): void {
  CHOICE.clip = clip;
  CHOICE.rate = rate;
  CHOICE.once = once;
}

const IDLE_BREAKS = ['idle_break_1', 'idle_break_2'] as const;

/** Plays an idle variation now and then, so that no hero stands still for long. */
function breakIdle(record: UnitVisualRecord, dtSec: number): void {
  if (CHOICE.clip !== 'idle') {
    record.idleSec = 0;
    record.idleBreakTimer = 0;
    return;
  }
  if (record.idleBreakTimer > 0) {
    record.idleBreakTimer -= dtSec;
    choose(record.idleBreakClip, 1, true);
    return;
  }
  record.idleSec += dtSec;
  if (record.idleSec < record.idleBreakAt) return;
  record.idleSec = 0;
  record.idleBreakAt = drawIdleBreakAt();
  const known = IDLE_BREAKS.filter((name) => record.isFallback || record.clips.has(name));
  const clip = known[Math.floor(Math.random() * known.length)];
  if (!clip) return;
  record.idleBreakClip = clip;
  record.idleBreakTimer = record.clips.get(clip)?.getClip().duration ?? FIGURE_BREAK_SEC;
  choose(clip, 1, true);
}
