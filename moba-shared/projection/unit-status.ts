import type { SiegePioneerState } from '#core/jungle/epic/siege-pioneer';
import type { CcEntry } from '#core/model/crowd-control';
import { CC_FLAGS, CC_MASK_DISABLING, CC_MASK_IMMOBILIZING } from '#core/model/crowd-control';
import type { ShieldEntry } from '#core/model/damage';
import type { Unit } from '#core/model/unit';
import { ULTIMATE_SLOT } from '#core/model/unit-command';
import { AnimState, ShieldType, WireCcFlags } from '#shared/wire/wire-enums';

/** Status bits with the same meaning in the simulation and the network format: stun to spell shield. */
const SHARED_CC_BITS = 8388607;

/** Slower units are shown standing. */
export const MOVING_SPEED = 18;
/** Attack and movement speed at which animations play at normal speed. */
export const NORMAL_ATTACK_SPEED = 0.65;
export const NORMAL_MOVE_SPEED = 345;

/** To the rules, a hero's leap backwards is a knockback, but players must not take it for an enemy's. */
export function isOwnLeap({ type, sourceId }: CcEntry, { id }: Unit): boolean {
  return type === 'knockback' && sourceId === id;
}

function isLeaping(unit: Unit): boolean {
  if ((unit.ccMask & CC_FLAGS.knockback) === 0) return false;
  return unit.ccs.every((cc) => cc.type !== 'knockback' || isOwnLeap(cc, unit));
}

/** The unit's status flags. `aiTakeover`: a bot controls the hero while its player is absent. */
export function unitToWireCcFlags(unit: Unit, aiTakeover = false): number {
  const { ccMask, stats, channelState } = unit;
  let flags = ccMask & SHARED_CC_BITS;
  if (isLeaping(unit)) flags &= ~WireCcFlags.KNOCKBACK;
  if (stats.grievousWounds > 0) flags |= WireCcFlags.GRIEVOUS;
  if (ccMask & CC_FLAGS.stealth) flags |= WireCcFlags.STEALTH;
  if (ccMask & CC_FLAGS.true_sight) flags |= WireCcFlags.REVEALED;
  if (stats.unstoppable || unit.activeDash?.unstoppable) flags |= WireCcFlags.UNSTOPPABLE;
  if (stats.ghosted) flags |= WireCcFlags.GHOST;
  if (unit.bushId > 0) flags |= WireCcFlags.IN_BUSH;
  if (unit.wardData?.disabled) flags |= WireCcFlags.DISARM;
  if (channelState) {
    flags |= channelState.kind === 'recall' ? WireCcFlags.RECALLING : WireCcFlags.CHANNELING;
  }
  if (aiTakeover) flags |= WireCcFlags.AI_TAKEOVER;
  return flags >>> 0;
}

export interface UnitAnimation {
  animState: AnimState;
  /** 1 = normal speed. */
  animRate: number;
}

const RESULT: UnitAnimation = { animState: AnimState.Idle, animRate: 1 };

/**
 * The animation to display. Without a time, casts of monsters and minions are ignored. Runs for every unit
 * in every frame, so the returned record is reused by the next call.
 */
export function unitAnimState(unit: Unit, now?: number): Readonly<UnitAnimation> {
  RESULT.animRate = 1;
  RESULT.animState = actionOf(unit, now) ?? gaitOf(unit);
  return RESULT;
}

function actionOf(unit: Unit, now: number | undefined): AnimState | undefined {
  if (!unit.alive) return AnimState.Death;
  if (unit.activeDash || isLeaping(unit)) return AnimState.Dash;
  if (unit.channelState) return unit.channelState.kind === 'recall' ? AnimState.Recall : AnimState.Channel;
  if (unit.castState) return unit.castState.slot === ULTIMATE_SLOT ? AnimState.Cast2 : AnimState.Cast1;
  const { monsterData, minionData } = unit;
  if (now !== undefined && monsterData?.animAction && (monsterData.animActionUntil ?? 0) > now) {
    return monsterData.animAction === 'cast1' ? AnimState.Cast1 : AnimState.Cast2;
  }
  const siege = unit.summonData?.siegePioneer as SiegePioneerState | undefined;
  if (siege?.chargingTurretId) return AnimState.Cast2;
  if (now !== undefined && minionData?.castAnimUntil && minionData.castAnimUntil > now)
    return AnimState.Cast1;
  return unit.ccMask & CC_MASK_DISABLING ? AnimState.Stun : undefined;
}

/** Attacking, running or standing; also sets the speed of the first two. */
function gaitOf(unit: Unit): AnimState {
  const { autoAttack, vx, vy } = unit;
  const speed = Math.sqrt(vx * vx + vy * vy);
  const isMoving = (unit.ccMask & CC_MASK_IMMOBILIZING) === 0 && speed > MOVING_SPEED;
  const attackSpeed = Math.max(0.2, unit.stats.as || 0.7);
  const period = autoAttack.totalAttackPeriod > 0 ? autoAttack.totalAttackPeriod : 1 / attackSpeed;
  const isFollowingThrough =
    autoAttack.phase === 'backswing' && !isMoving && autoAttack.cooldownRemaining > 0.42 * period;
  if (autoAttack.phase === 'windup' || isFollowingThrough) {
    RESULT.animRate = Math.min(3.5, Math.max(0.3, attackSpeed / NORMAL_ATTACK_SPEED));
    return (autoAttack.attackSeq ?? 1) % 2 === 1 ? AnimState.Attack1 : AnimState.Attack2;
  }
  if (!isMoving) return AnimState.Idle;
  RESULT.animRate = Math.min(2.2, Math.max(0.45, speed / NORMAL_MOVE_SPEED));
  return AnimState.Run;
}

/** The type of most of the unit's shields; in a tie magic first, then physical. */
export function dominantShieldType(shields: readonly Pick<ShieldEntry, 'amount' | 'type'>[]): ShieldType {
  let magic = 0;
  let physical = 0;
  let generic = 0;
  for (let i = 0; i < shields.length; i++) {
    const { amount, type } = shields[i]!;
    if (!(amount > 0)) continue;
    if (type === 'magic') magic += amount;
    else if (type === 'physical') physical += amount;
    else generic += amount;
  }
  if (!(magic + physical + generic > 0)) return ShieldType.None;
  if (magic > 0 && magic >= physical && magic >= generic) return ShieldType.Magic;
  return physical > 0 && physical >= generic ? ShieldType.Physical : ShieldType.Generic;
}
