/*
 * Decides which clip a unit shows for an attack, a cast or an emote, and for how long that action
 * holds the unit. A trigger looks up the unit's record, refuses if the unit is dead or disabled,
 * picks a clip and a duration, writes them as a lock into the record and then starts the playback.
 * The lock is the shared state: its clip name and remaining time tell later triggers whether to
 * wait, replace the action or cancel it. Attack durations follow the attack speed, whereas casts
 * last as long as their own clip or a fixed time.
 */
import {
  computeClipTimeScale,
  playOneShotClipImmediate,
  resolveClipAction,
  transitionToAction,
} from '#client/units/animation/clip-playback';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import { computeAttackTiming } from '#core/combat/auto-attacks';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { getHeroDefinitionFromData } from '#core/heroes/hero-registry';
import { clamp } from '#core/kernel/geometry';
import { CC_MASK_DISABLING } from '#core/model/crowd-control';
import { NORMAL_ATTACK_SPEED } from '#shared/projection/unit-status';
import { WireCcFlags } from '#shared/wire/wire-enums';

const { STUN, SLEEP, SUPPRESS, AIRBORNE, KNOCKBACK, PULL, POLYMORPH, RECALLING } = WireCcFlags;

export const HARD_DISABLE_CC_MASK = STUN | SLEEP | SUPPRESS | AIRBORNE | KNOCKBACK | PULL;
/**
 * Emotes are also refused to a polymorphed or recalling hero, on top of what prevents attacks and
 * casts.
 */
const NO_EMOTE_MASK = CC_MASK_DISABLING | POLYMORPH | RECALLING;

/** Heroes whose clips for skills need no procedural motion: all but the first. */
export const NATIVE_RIG_HERO_IDS: ReadonlySet<string> = new Set(
  [...HERO_DATA_TABLE.keys()].filter((heroId) => heroId !== 'pk_jianxian'),
);

/**
 * Indexed by slot, from 0 to 3. A slot beyond that has no clip of its own and gets `cast1` or
 * `cast2`.
 */
const SLOT_CLIPS = ['cast_q', 'cast_w', 'cast_e', 'cast_r'] as const;
/**
 * In the order of the emote ids, which start at 1.
 */
const EMOTE_CLIPS = ['taunt', 'dance', 'cheer', 'salute'] as const;

/** An action that ends sooner than this can be replaced by the next one. */
export const ALMOST_OVER_SEC = 0.08;
/** Minions and monsters hit after about this share of an attack's duration. */
const COMMON_WINDUP = 0.24;

export interface AttackTrigger {
  /** Attack speed relative to 0.65 attacks per second. */
  rate?: number;
  /**
   * A wish for a certain clip. It gives way to a critical hit that has a clip, and is ignored if
   * it names a clip other than `attack1` or `attack2` that the unit lacks.
   */
  clipHint?: string | undefined;
  isCrit?: boolean;
}

/** Starts the animation of an attack, unless the unit cannot fight or is busy with another action. */
export function triggerAttack(
  stage: UnitStage,
  unitId: number,
  { rate = 1, clipHint, isCrit = false }: AttackTrigger,
): void {
  const record = stage.records.get(unitId);
  if (!record || !canAct(record, CC_MASK_DISABLING)) return;
  const hasCritClip = record.clips.has('attack_crit') || record.isFallback;
  // A running attack blocks the next one until it is almost over. The exception is a critical hit
  // in the first 0.25 s, which may replace a plain attack once.
  if (isLockedBy(record, 'attack') && record.actionLockTimer > ALMOST_OVER_SEC) {
    const isUpgrade = isCrit && hasCritClip && record.actionLockClip !== 'attack_crit';
    if (!isUpgrade || stage.elapsedSec - record.lastActionTriggerAt >= 0.25) return;
  }
  // Choosing a clip advances the combination, so it must come after the checks above. Otherwise
  // ignored triggers would skip clips.
  const clip = sanitizeAttackClip(stage, record, chooseAttackClip(record, clipHint, isCrit && hasCritClip));
  const speed = clampRate(rate);
  const duration = computeAttackAnimDuration(stage, record, clip, speed);
  holdAction(stage, record, { clip, rate: computeClipTimeScale(record, clip, duration, speed), duration });
  // The share of the animation at which the hit falls. A minion at rate 1 winds up for 0.37 s of
  // 1.17 s, which gives 0.32. At rate 0.3 it would be 1.2 / 1.35 = 0.89, so the limit of 0.8
  // applies.
  record.actionHitShare = Math.min(0.8, Math.max(0.15, windupSecOf(record, speed) / duration));
  playOneShotClipImmediate(record, clip, record.actionLockRate);
}

/**
 * Turns an attack that has just landed into a critical one. The match only reports it then, so the new clip
 * continues where the attack was.
 */
export function turnCritical(stage: UnitStage, unitId: number): void {
  const record = stage.records.get(unitId);
  // An attack that is already critical must stop here, or its remaining time would be shortened
  // again below.
  if (!record || !isLockedBy(record, 'attack') || record.actionLockClip === 'attack_crit') return;
  // Has to be read before the new attack starts, which overwrites both values.
  const left = record.actionLockTimer / record.actionLockDuration;
  if (record.actionLockTimer <= ALMOST_OVER_SEC) return;
  triggerAttack(stage, unitId, { rate: record.lastState.animRate, isCrit: true });
  // The trigger may have refused, for example because the attack began over 0.25 s ago or there is
  // no critical clip. The running attack then stays untouched.
  if (!isLockedBy(record, 'attack_crit')) return;
  // With 0.8 of the attack left, the new lock keeps 0.8 of its duration and the clip jumps to 0.2
  // of its length.
  record.actionLockTimer *= left;
  const { activeAction } = record;
  if (activeAction) activeAction.time = (1 - left) * activeAction.getClip().duration;
}

export function triggerCast(stage: UnitStage, unitId: number, isUltimate: boolean, slot?: number): void {
  const record = stage.records.get(unitId);
  if (!record || !canAct(record, CC_MASK_DISABLING)) return;
  const slotClip = slot === undefined ? undefined : SLOT_CLIPS[slot];
  if (slot !== undefined) record.lastCastSlot = slot;
  const hasSlotClip = slotClip !== undefined && record.clips.has(slotClip);
  // A clip made for the slot comes first, even for an ultimate. The two general clips only tell
  // ultimates from other casts.
  const clip = hasSlotClip ? slotClip : isUltimate ? 'cast2' : 'cast1';
  const { heroId } = record.lastState;
  const isNative = hasSlotClip && NATIVE_RIG_HERO_IDS.has(heroId ?? '');
  if (isCastTaken(stage, record, { clip, hasSlotClip, isNative, isUltimate, slot })) return;

  const isBastion = heroId === 'pk_jianxian' && clip === 'cast_e';
  const nativeLength = isNative ? (record.clips.get(clip)?.getClip().duration ?? 0) : 0;
  // A native clip plays for its own length. If that is unknown or 0, the fixed duration is used.
  const duration = nativeLength || castDurationOf(heroId, { clip, isUltimate, slot });
  if (record.isFallback) {
    // The match reports when the spell is released.
    record.actionHitShare = Math.min(0.75, Math.max(0.3, record.lastState.castRemainSec / duration));
  }
  const rate = isBastion ? 1 : computeClipTimeScale(record, clip, duration, isUltimate ? 1.05 : 1.2);
  holdAction(stage, record, { clip, rate, duration });
  // This cast is held for 3 s and has to repeat its clip meanwhile, so it cannot use the one-shot
  // playback of the others.
  const action = isBastion ? resolveClipAction(record, clip) : undefined;
  if (!isBastion) playOneShotClipImmediate(record, clip, rate);
  else if (action) {
    transitionToAction(record, action, { clipName: clip, once: false, rate: 1, fadeSec: 0.08, force: true });
  }
}

/** Returns whether the hero performs the emote. */
export function triggerEmote(stage: UnitStage, unitId: number, emoteId: number): boolean {
  const record = stage.records.get(unitId);
  // An unknown unit fails the first test as well, since it has no kind.
  if (record?.kind !== 'hero' || record.victoryActive || !canAct(record, NO_EMOTE_MASK)) return false;
  const clip = EMOTE_CLIPS[emoteId - 1] ?? 'taunt';
  // The dance repeats its clip and is held for longer; the other emotes play once.
  holdAction(stage, record, { clip, rate: 1, duration: clip === 'dance' ? 8 : 2.1 });
  const action = resolveClipAction(record, clip);
  if (action) {
    const once = clip !== 'dance';
    transitionToAction(record, action, { clipName: clip, once, rate: 1, fadeSec: 0.08, force: true });
  }
  // The emote counts as performed even if no action was found for its clip, because the lock is
  // held either way.
  return true;
}

export function isEmoteClip(clip: string | null): boolean {
  return clip !== null && (EMOTE_CLIPS as readonly string[]).includes(clip);
}

/** Ends the animation of an attack or cast that was predicted but that the match did not confirm. */
export function cancelAction(stage: UnitStage, unitId: number, kind: 'attack' | 'cast'): void {
  const record = stage.records.get(unitId);
  // If another kind of action has replaced the predicted one in the meantime, that one goes on.
  if (record && isLockedBy(record, kind)) releaseAction(record);
}

/**
 * Clears only the lock. The clip that is playing is not stopped here.
 */
export function releaseAction(record: UnitVisualRecord): void {
  record.actionLockClip = null;
  record.actionLockTimer = 0;
}

/** How long the animation of an attack lasts, in seconds. */
export function computeAttackAnimDuration(
  stage: UnitStage,
  record: UnitVisualRecord,
  clip: string,
  rate: number,
): number {
  const attacksPerSec = Math.max(0.2, rate * NORMAL_ATTACK_SPEED);
  if (record.kind === 'minion' || record.kind === 'monster') {
    const period = 1 / attacksPerSec;
    // For periods above 0.5 s the share of 76 % is the smaller value; for shorter ones it is the
    // period less 0.12 s, which leaves a gap before the next attack.
    return clamp(Math.min(0.76 * period, period - 0.12), 0.28, 1.35);
  }
  const { periodSec, windupSec } = heroAttackTiming(record, attacksPerSec);
  const hitTime = stage.assets.getAnimationMeta(record.assetId, clip)?.hitTime;
  // The hit time is a share of the clip. Values outside 0.2 to 0.65 are treated like a missing
  // one.
  const hitShare = hitTime !== undefined && hitTime >= 0.2 && hitTime <= 0.65 ? hitTime : 0.35;
  // Stretches the clip so that its hit falls at the end of the windup, but within 92 % of the
  // period. A windup of 0.3 s and a share of 0.35 give 0.86 s if the period is 1.5 s.
  return clamp(Math.min(0.92 * periodSec, Math.max(1.45 * windupSec, windupSec / hitShare)), 0.24, 1.35);
}

/** Some minions have a second attack clip that is far too long for a fight. */
export function sanitizeAttackClip(stage: UnitStage, record: UnitVisualRecord, clip: string): string {
  if (record.kind !== 'minion' || clip !== 'attack2' || !record.clips.has('attack1')) return clip;
  const first = clipLength(stage, record, 'attack1');
  // An `attack1` of unknown length counts as 0 and is therefore not used as a replacement.
  const isTooLong = clipLength(stage, record, 'attack2') > 3.2 && first > 0.1 && first <= 2.5;
  return isTooLong ? 'attack1' : clip;
}

export function clampRate(rate: number): number {
  // A rate of 0 or NaN counts as 1, not as the lower limit.
  return clamp(rate || 1, 0.3, 3.5);
}

/** Seconds from the start of an attack until it hits or the shot leaves. */
export function windupSecOf(record: UnitVisualRecord, rate: number): number {
  const attacksPerSec = Math.max(0.2, rate * NORMAL_ATTACK_SPEED);
  if (record.kind !== 'hero') return COMMON_WINDUP / attacksPerSec;
  return heroAttackTiming(record, attacksPerSec).windupSec;
}

function heroAttackTiming(
  { heroId, lastState }: UnitVisualRecord,
  attacksPerSec: number,
): { periodSec: number; windupSec: number } {
  const definition = getHeroDefinitionFromData(heroId ?? '');
  const stats = definition?.baseStats;
  const form = definition?.forms?.[lastState.formId ?? ''];
  // The current form's windup goes before the hero's own; without either it is a fifth.
  const windupPct = form?.attackWindupPct ?? stats?.attackWindupPct ?? 0.2;
  const baseSpeed = Math.max(0.2, stats?.as ?? NORMAL_ATTACK_SPEED);
  return computeAttackTiming(attacksPerSec, baseSpeed, windupPct, stats?.attackWindupMod ?? 1);
}

function chooseAttackClip(record: UnitVisualRecord, hint: string | undefined, isCrit: boolean): string {
  const { clips } = record;
  if (isCrit || (record.lastState.heroId === 'sushuang' && clips.has('attack_crit'))) return 'attack_crit';
  if (hint && (hint === 'attack1' || hint === 'attack2' || clips.has(hint))) {
    // Remembers the hint, so that the next attack without one uses the other clip.
    record.attackAlt = hint === 'attack2';
    return hint;
  }
  const combo = ['attack1', 'attack2'];
  if (clips.has('attack3')) combo.push('attack3');
  if (record.lastState.heroId === 'lyra' && clips.has('attack4')) combo.push('attack4');
  if (combo.length === 2) {
    // Switches before it chooses, so a record whose flag is false starts with `attack2`.
    record.attackAlt = !record.attackAlt;
    return record.attackAlt ? 'attack2' : 'attack1';
  }
  // The remainder keeps the index valid if the combination is now shorter than when it was stored.
  const chosen = record.attackComboIdx % combo.length;
  record.attackComboIdx = (chosen + 1) % combo.length;
  record.attackAlt = record.attackComboIdx % 2 === 1;
  return combo[chosen]!;
}

interface CastRequest {
  clip: string;
  hasSlotClip: boolean;
  isNative: boolean;
  isUltimate: boolean;
  slot: number | undefined;
}

/** Whether the running cast animation continues. The match reports each cast more than once. */
function isCastTaken(
  stage: UnitStage,
  record: UnitVisualRecord,
  { clip, hasSlotClip, isNative, isUltimate, slot }: CastRequest,
): boolean {
  const { actionLockClip: held, actionLockTimer } = record;
  if (!held || actionLockTimer <= 0) return false;
  // A native clip runs to its end however late the repeated report comes; other clips are
  // protected for 0.18 s only.
  if (isNative && held === clip) return true;
  if (slot === 1 && record.lastState.heroId === 'pk_jianxian' && held === 'cast_e') return true;
  if (!held.startsWith('cast') || stage.elapsedSec - record.lastActionTriggerAt >= 0.18) return false;
  // Within that time a cast still gives way to a slot's own clip, such as `cast_w` after `cast_q`,
  // or to an ultimate if none is running.
  const isMorePrecise = hasSlotClip && held !== clip;
  const isStronger = isUltimate && held !== 'cast2' && held !== 'cast_r';
  return !isMorePrecise && !isStronger;
}

function castDurationOf(
  heroId: string | undefined,
  { clip, isUltimate, slot }: Pick<CastRequest, 'clip' | 'isUltimate' | 'slot'>,
): number {
  if (heroId === 'pk_jianxian' && clip === 'cast_e') return 3;
  if (heroId === 'pk_jianxian' && clip === 'cast_r') return 0.96;
  if (heroId === 'vezore') return isUltimate ? 0.8 : slot === 1 ? 0.4 : slot === 2 ? 0.57 : 0.64;
  return isUltimate ? 0.74 : slot === 1 ? 0.42 : 0.5;
}

function holdAction(
  stage: UnitStage,
  record: UnitVisualRecord,
  { clip, rate, duration }: { clip: string; rate: number; duration: number },
): void {
  // The timer starts at the full duration, so dividing the two later gives the share that is left.
  // The start time is what the limits for replacing an action are measured from.
  record.actionLockClip = clip;
  record.actionLockRate = rate;
  record.actionLockDuration = duration;
  record.actionLockTimer = duration;
  record.lastActionTriggerAt = stage.elapsedSec;
}

function canAct({ lastState }: UnitVisualRecord, preventedBy: number): boolean {
  return lastState.alive && (lastState.ccFlags & preventedBy) === 0;
}

function isLockedBy({ actionLockClip, actionLockTimer }: UnitVisualRecord, prefix: string): boolean {
  // Matching by prefix lets "attack" cover `attack_crit` and "cast" cover the clips of all slots.
  return actionLockTimer > 0 && actionLockClip !== null && actionLockClip.startsWith(prefix);
}

function clipLength(stage: UnitStage, record: UnitVisualRecord, clip: string): number {
  const own = record.clips.get(clip)?.getClip().duration;
  // The loaded clip goes before the asset's metadata; 0 means that neither knows the length.
  return own ?? stage.assets.getAnimationMeta(record.assetId, clip)?.duration ?? 0;
}
