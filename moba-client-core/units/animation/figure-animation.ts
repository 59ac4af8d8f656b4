import { getHeroVisualProfile } from '#client/assets/hero-visual-profiles';
import { type FigureGait, poseFigure } from '#client/render/figure-material';
import { isEmoteClip } from '#client/units/animation/action-triggers';
import { isLocomotionClip } from '#client/units/animation/clip-playback';
import {
  ATTACK_TRACKS,
  type AttackStyle,
  alignHit,
  BodyPose,
  CAST_TRACKS,
  CRIT_TRACK,
  EMOTE_TRACKS,
  type PoseTrack,
  samplePose,
} from '#client/units/animation/figure-pose';
import { turnWeapon } from '#client/units/animation/held-weapon';
import type { ClipChoice } from '#client/units/animation/unit-animation';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import { getHeroDefinitionFromData } from '#core/heroes/hero-registry';
import { WireCcFlags } from '#shared/wire/wire-enums';

/** Phase of the walk in radians per second, for a hero of normal height at normal speed. */
const STEP_RATE = 9.5;
/** Speed of breathing and cloth movement while standing. */
const IDLE_RATE = 2.6;
/** Movement of the body at a full stride. */
const STEP = { hopM: 0.12, roll: 0.06, twist: 0.07 };
const HERO_HEIGHT_M = 1.85;
const FALL_SEC = 0.42;
const GROW_SEC = 0.28;
const FALL_ANGLE = 0.48 * Math.PI;

export const FIGURE_BREAK_SEC = 2.4;

const GOAL = new BodyPose();
const GAIT: Required<FigureGait> = { phase: 0, stride: 0, time: 0, raise: 0 };

/**
 * Animates sculpted figures and models without clips: they breathe, run in step with their speed, attack when
 * the match reports it, and fall when they die. Called for every visible figure; allocates nothing.
 */
export function poseFigureRecord(
  stage: UnitStage,
  record: UnitVisualRecord,
  { clip, rate }: ClipChoice,
  dtSec: number,
): boolean {
  const isDead = clip === 'death';
  record.clothSec += dtSec * (IDLE_RATE + 3.4 * record.stride);
  const isWalking = isLocomotionClip(clip);
  if (isWalking) record.procPhase += dtSec * STEP_RATE * rate * stepsFor(record.heightM);
  if (!isDead && stage.attentionTo(record) !== 'shown') return false;

  const wantedStride = isWalking ? Math.min(1.15, 0.3 + 0.7 * rate) : 0;
  record.stride += (wantedStride - record.stride) * Math.min(1, 12 * dtSec);
  GOAL.reset();
  if (isDead) fall(record);
  else if (record.actionLockClip === clip) act(record, clip);
  else rest(record, clip);
  flinch(record, dtSec);

  const pace = Math.min(1, dtSec * (record.actionLockClip || isDead ? 34 : 14));
  follow(record.pose, pace);
  placeBody(record, isWalking);
  return true;
}

/** Chooses the attack animation that suits the figure. */
export function attackStyleOf(record: UnitVisualRecord): AttackStyle {
  const { kind, assetId, lastState } = record;
  if (kind === 'hero') return heroAttackStyle(record.heroId);
  if (kind === 'minion') return MINION_STYLES[lastState.subType] ?? 'lunge';
  return /golem|blue_buff|red_buff|tibbers/.test(assetId) ? 'fists' : 'bite';
}

/** Indexed by minion subtype. */
const MINION_STYLES: readonly AttackStyle[] = [
  'lunge',
  'charm',
  'cannon',
  'lunge',
  'charm',
  'bite',
  'charm',
  'charm',
  'lunge',
];

function heroAttackStyle(heroId: string | undefined): AttackStyle {
  const { weaponKind } = getHeroVisualProfile(heroId);
  const isRanged = getHeroDefinitionFromData(heroId ?? '')?.baseStats.rangeType === 'ranged';
  if (heroId === 'valeria_hex_sheriff') return 'gun';
  if (weaponKind === 'bow') return 'bow';
  if (isRanged) return weaponKind === 'staff' ? 'staff' : 'orb';
  switch (weaponKind) {
    case 'axe':
    case 'rake':
    case 'pagoda':
      return 'heavy';
    case 'staff':
    case 'spear':
      return 'pole';
    case 'claw':
      return 'fists';
    default:
      return 'blade';
  }
}

/** New figures grow to their full size for a moment. */
function grownShare(ageSec: number): number {
  if (ageSec >= GROW_SEC) return 1;
  const left = 1 - ageSec / GROW_SEC;
  return 1 - 0.6 * left * left;
}

/** Figures with short legs take more steps, up to a limit beyond which the legs would blur. */
function stepsFor(heightM: number): number {
  return Math.min(1.6, Math.max(0.55, HERO_HEIGHT_M / heightM));
}

function act(record: UnitVisualRecord, clip: string): void {
  const progress = 1 - record.actionLockTimer / record.actionLockDuration;
  if (clip === 'dance') {
    dance(progress * record.actionLockDuration);
    return;
  }
  const track = trackOf(record, clip);
  const isEmote = isEmoteClip(clip);
  samplePose(track, isEmote ? progress : alignHit(record.actionHitShare, progress), GOAL);
}

function trackOf({ attackStyle }: UnitVisualRecord, clip: string): PoseTrack {
  if (clip === 'attack_crit') return CRIT_TRACK;
  if (clip.startsWith('attack')) {
    const tracks: readonly PoseTrack[] = ATTACK_TRACKS[attackStyle];
    return tracks[clip === 'attack2' ? 1 : 0] ?? tracks[0]!;
  }
  return EMOTE_TRACKS[clip] ?? CAST_TRACKS[clip] ?? CAST_TRACKS.cast1!;
}

function dance(sec: number): void {
  const beat = 5.2 * sec;
  GOAL.twist = 0.7 * Math.sin(0.5 * beat);
  GOAL.roll = 0.16 * Math.sin(beat);
  GOAL.lift = 0.16 * Math.abs(Math.sin(beat));
  GOAL.raise = 1.5 + 0.9 * Math.sin(0.5 * beat);
}

/** The pose of a unit that is not busy with an action. */
function rest(record: UnitVisualRecord, clip: string): void {
  const time = record.clothSec;
  switch (clip) {
    case 'run':
    case 'walk':
      // Long weapons are carried over the shoulder while walking.
      GOAL.pitch = 0.08;
      GOAL.raise = 0.25;
      GOAL.tip = -0.7;
      return;
    case 'dash':
      GOAL.pitch = 0.26;
      GOAL.raise = -0.6;
      GOAL.tip = -2.2;
      GOAL.lift = 0.14;
      return;
    case 'stun':
      GOAL.roll = 0.15 * Math.sin(2.2 * time);
      GOAL.twist = 0.12 * Math.sin(0.9 * time);
      return;
    case 'recall':
      GOAL.raise = 1.3;
      GOAL.lift = 0.12 + 0.05 * Math.sin(1.1 * time);
      return;
    case 'victory':
      GOAL.lift = 0.4 * Math.abs(Math.sin(1.7 * time + record.procPhase));
      GOAL.raise = 2.6;
      GOAL.pitch = -0.08;
      return;
    case 'idle_break_1':
    case 'idle_break_2':
      samplePose(EMOTE_TRACKS[clip]!, 1 - record.idleBreakTimer / FIGURE_BREAK_SEC, GOAL);
      return;
    case 'cast1':
    case 'cast2':
      // The animation has ended, but the match still reports a cast.
      GOAL.raise = 1.5 + 0.12 * Math.sin(3 * time);
      GOAL.tip = 1.2;
      GOAL.pitch = 0.1;
      return;
  }
  if (clip.startsWith('attack')) return;
  const breath = Math.sin(time + record.id);
  GOAL.raise = 0.05 * breath;
  GOAL.roll = 0.014 * Math.sin(0.5 * time + record.id);
  GOAL.twist = 0.05 * Math.sin(0.37 * time + record.id);
}

/**
 * Heroes and minions fall on their backs and monsters on their sides, wagons tip over. All bounce slightly.
 */
function fall(record: UnitVisualRecord): void {
  const share = Math.min(1, record.deathSec / FALL_SEC);
  const after = Math.max(0, record.deathSec - FALL_SEC);
  const rebound = 0.1 * Math.sin(15 * after) * Math.exp(-8 * after);
  const way = share * share + rebound;
  const side = record.id % 2 === 0 ? 1 : -1;
  if (record.attackStyle === 'bite') {
    GOAL.roll = side * 0.42 * Math.PI * way;
    GOAL.lift = 0.14 * share;
  } else if (record.attackStyle === 'cannon') {
    GOAL.roll = side * 0.45 * way;
    GOAL.pitch = 0.2 * way;
    GOAL.lift = -0.1 * share;
  } else {
    GOAL.pitch = -FALL_ANGLE * way;
    GOAL.twist = side * 0.35 * way;
    GOAL.lift = 0.18 * share;
    GOAL.raise = 1.1 * way;
    GOAL.tip = 0.3 * way;
  }
}

/** Hits push a figure back for a moment. */
function flinch(record: UnitVisualRecord, dtSec: number): void {
  if (record.flinch <= 0) return;
  GOAL.pitch -= 0.22 * record.flinch;
  GOAL.forward -= 0.08 * record.flinch;
  record.flinch = Math.max(0, record.flinch - 5 * dtSec);
}

function follow(pose: BodyPose, share: number): void {
  pose.raise += (GOAL.raise - pose.raise) * share;
  pose.tip += (GOAL.tip - pose.tip) * share;
  pose.pitch += (GOAL.pitch - pose.pitch) * share;
  pose.twist += (GOAL.twist - pose.twist) * share;
  pose.roll += (GOAL.roll - pose.roll) * share;
  pose.forward += (GOAL.forward - pose.forward) * share;
  pose.lift += (GOAL.lift - pose.lift) * share;
}

function placeBody(record: UnitVisualRecord, isWalking: boolean): void {
  const { pose, modelHolder, stride, procPhase, heightM, baseScale, clothSec } = record;
  const size = Math.min(1.7, Math.max(0.5, heightM / HERO_HEIGHT_M));
  const step = Math.sin(procPhase);
  const hop = STEP.hopM * stride * Math.abs(step);
  const isFlung = (record.lastState.ccFlags & WireCcFlags.AIRBORNE) !== 0 && record.lastState.alive;
  modelHolder.position.set(0, (pose.lift + hop) * size + record.footGroundLiftY, pose.forward * size);
  modelHolder.rotation.set(
    pose.pitch - (isFlung ? 0.7 : 0),
    pose.twist + STEP.twist * stride * step,
    pose.roll + STEP.roll * stride * step,
  );
  const breath = record.deathSec > 0 ? 0 : 0.011 * Math.sin(clothSec + record.id);
  const scale = baseScale * grownShare(record.ageSec);
  modelHolder.scale.set(scale * (1 - 0.4 * breath), scale * (1 + breath), scale);

  // A figure that lunges while standing puts one foot forward.
  const split = isWalking ? 0 : 1.1 * pose.forward + (isFlung ? 0.8 : 0);
  const legs = stride * step + split;
  const width = Math.max(stride, Math.abs(legs), 0.0001);
  GAIT.phase = Math.asin(legs / width);
  GAIT.stride = width;
  GAIT.time = clothSec;
  GAIT.raise = pose.raise;
  poseFigure(record.figure, GAIT);
  if (record.weapon) turnWeapon(record.weapon, pose, 0.22 * legs);
}
