import { rollPrdChance } from '#core/kernel/critical-roll';
import { atan2 } from '#core/kernel/deterministic-math';
import { dist } from '#core/kernel/geometry';
import { fixRecordLayout } from '#core/kernel/record-shape';
import type { AttackInstance, AutoAttackCallbacks, AutoAttackState } from '#core/model/auto-attacks';
import { BALANCE_RULES } from '#core/model/balance-rules';
import { type Team, TIME_SLACK, type Vec2 } from '#core/model/basics';
import { canAttack, hasCc, isTargetable } from '#core/model/crowd-control';
import type { SkillDefinition } from '#core/model/hero-definition';
import type { Unit } from '#core/model/unit';
import { isStructure } from '#core/model/unit-kinds';
import type { RangeType } from '#core/model/unit-stats';

// When units attack, which target they choose and how much damage the attack carries. What a hit does to
// its target is decided in `damage/`. The client uses the same timing to predict attacks, so this file must
// not depend on the world.

type VisibilityTest = (team: Team, target: Unit) => boolean;

/**
 * Length of one attack and of its windup, in seconds. The modifier says how far attack speed beyond
 * the base shortens the windup: 1 in full, 0 not at all.
 */
export function computeAttackTiming(
  attackSpeed: number,
  baseAttackSpeed: number,
  windupPct: number,
  windupMod: number,
): { periodSec: number; windupSec: number } {
  const periodSec = attackPeriod(attackSpeed);
  const basePeriodSec = attackPeriod(baseAttackSpeed);
  const windupSec = windupPct * (basePeriodSec + (periodSec - basePeriodSec) * windupMod);
  return { periodSec, windupSec: Math.min(windupSec, periodSec) };
}

function attackPeriod(attackSpeed: number): number {
  return 1 / Math.max(BALANCE_RULES.attackSpeed.min, attackSpeed);
}

export function createAutoAttackState(): AutoAttackState {
  const state: AutoAttackState = {
    phase: 'idle',
    phaseRemaining: 0,
    cooldownRemaining: 0,
    targetId: null,
    targetBeforeTaunt: undefined,
    totalAttackPeriod: 0,
    windupDuration: 0,
    asAtCommit: 0,
    attackSeq: 0,
    attackMovePos: null,
    attackMoveChampionsOnly: false,
    attackMoveNearestToSelf: false,
    holding: false,
    sticky: false,
    noChase: false,
    lastSeen: null,
  };
  return fixRecordLayout(state, ['attackSeq']);
}

/**
 * Advances a unit's attacks by one tick: windup, commit, backswing, next windup. Runs for almost every
 * unit on every tick and allocates only where a windup starts or an attack commits.
 */
export function stepAutoAttack(unit: Unit, dt: number, callbacks: AutoAttackCallbacks): void {
  const attack = unit.autoAttack;
  const attackSpeed = Math.max(BALANCE_RULES.attackSpeed.min, unit.stats.as);
  rescaleToAttackSpeed(attack, attackSpeed);
  const carry = stepCooldown(attack, dt);

  if (!unit.alive) {
    attack.phase = 'idle';
    attack.phaseRemaining = 0;
    return;
  }
  if (attack.phase === 'backswing') {
    attack.phaseRemaining -= dt;
    if (attack.phaseRemaining <= TIME_SLACK) {
      attack.phase = 'idle';
      attack.phaseRemaining = 0;
    }
  }
  if (isKeptFromAttacking(unit)) {
    interruptAutoAttack(unit);
    return;
  }
  if (hasCc(unit, 'taunt')) followTaunt(unit);
  // Even a cast that does not interrupt attacks prevents a new one from starting.
  if (unit.castState && attack.phase !== 'windup') return;
  if (attack.targetId === null) {
    interruptAutoAttack(unit);
    return;
  }

  const target = callbacks.getUnit(attack.targetId);
  if (!target || !isValidAttackTarget(unit, target, callbacks.isTargetVisible)) {
    interruptAutoAttack(unit);
    attack.targetId = null;
    return;
  }

  if (attack.phase === 'windup') {
    if (!isInAttackRange(unit, target, windupRangeSlack(unit.stats.rangeType))) {
      interruptAutoAttack(unit);
      return;
    }
    faceTarget(unit, target);
    attack.phaseRemaining -= dt;
    if (attack.phaseRemaining <= TIME_SLACK) commitAttack(unit, target, attackSpeed, callbacks);
    return;
  }

  const inRange = isInAttackRange(unit, target);
  const isRecovering = attack.phase === 'backswing' || (attack.cooldownRemaining > 0 && inRange);
  if (isRecovering && unit.moveWaypoints.length === 0 && !unit.analogDir) faceTarget(unit, target);
  if (attack.phase === 'idle' && attack.cooldownRemaining <= TIME_SLACK && inRange) {
    startWindup(unit, target, carry, attackSpeed);
    callbacks.onAttackWindupStart?.(unit, target);
  }
}

/** Cancels a running windup before it hits; the unit keeps its target. */
export function interruptAutoAttack(unit: Unit): void {
  if (unit.autoAttack.phase !== 'windup') return;
  unit.autoAttack.phase = 'idle';
  unit.autoAttack.phaseRemaining = 0;
}

/** Makes the next attack available immediately. The cooldown alone is not enough, since the backswing lasts as long. */
export function readyNextAttack({ autoAttack }: Unit): void {
  autoAttack.cooldownRemaining = 0;
  if (autoAttack.phase !== 'backswing') return;
  autoAttack.phase = 'idle';
  autoAttack.phaseRemaining = 0;
}

/** Creates the record of an attack that lands now, with its critical strike already rolled. */
export function createAttackInstance(attacker: Unit, target: Unit): AttackInstance {
  const { stats } = attacker;
  // Attacks on structures never crit and do not roll, so they leave the chance built up by earlier misses
  // untouched.
  const isCrit = !isStructure(target) && rollPrdChance(attacker.prdCrit, stats.crit);

  // Heroes who build ability power would otherwise barely hurt structures.
  const spellDamage = STRUCTURE_AP_RATIO * stats.ap;
  const hitsWithAp = isStructure(target) && attacker.kind === 'hero' && spellDamage > stats.bonusAd;

  const instance: AttackInstance = {
    id: attacker.ids.nextRecordId++,
    attackerId: attacker.id,
    targetId: target.id,
    attackerRangeType: stats.rangeType,
    isCrit,
    baseDamage: hitsWithAp ? stats.baseAd + spellDamage : stats.ad,
    damageType: hitsWithAp ? 'magical' : 'physical',
    bonusMagicDamage: 0,
    bonusPhysicalDamage: 0,
    bonusTrueDamage: 0,
    appliesLifeSteal: true,
    tags: [],
  };
  for (const { rangeOverride } of attacker.buffs) {
    if (!rangeOverride) continue;
    if (rangeOverride.splashRadius) {
      instance.splashRadius = rangeOverride.splashRadius;
      instance.splashMagicDamage = rangeOverride.splashMagicDamage;
    }
    if (rangeOverride.nonBlockable) instance.nonBlockable = true;
  }
  return instance;
}

const STRUCTURE_AP_RATIO = 0.6;

/**
 * Chooses whom a unit attacks by itself, among units in its range. With a cursor position, what lies
 * near the cursor comes first.
 */
export function pickAutoAttackTarget(
  attacker: Unit,
  candidates: readonly Unit[],
  isTargetVisible: VisibilityTest,
  cursorPos?: Vec2 | null,
  heroesOnly = false,
): Unit | null {
  let nearest: Unit | null = null;
  let nearestScore = Infinity;
  let atCursor: Unit | null = null;
  let atCursorScore = Infinity;

  for (const unit of candidates) {
    if (heroesOnly && unit.kind !== 'hero') continue;
    if (!isInAttackRange(attacker, unit) || !isPickable(unit)) continue;
    if (!isValidAttackTarget(attacker, unit, isTargetVisible)) continue;

    const distance = dist(attacker.x, attacker.y, unit.x, unit.y);
    const priority = attackPriority(unit);
    if (cursorPos) {
      const fromCursor = Math.max(0, dist(cursorPos.x, cursorPos.y, unit.x, unit.y) - unit.radius);
      const score = fromCursor + 0.05 * distance + 1.5 * priority;
      if (fromCursor <= CURSOR_REACH && isBetter(score, unit, atCursorScore, atCursor)) {
        atCursor = unit;
        atCursorScore = score;
      }
    }
    const score = Math.max(0, distance - attacker.radius - unit.radius) + 2 * priority;
    if (isBetter(score, unit, nearestScore, nearest)) {
      nearest = unit;
      nearestScore = score;
    }
  }
  return atCursor ?? nearest;
}

const CURSOR_REACH = 300;

/** Whether one unit may attack another at all, wherever they stand. */
export function isValidAttackTarget(
  attacker: Unit,
  target: Unit | null | undefined,
  isTargetVisible: VisibilityTest,
): boolean {
  if (!target || !isTargetable(target) || target.team === attacker.team || target.kind === 'flag')
    return false;
  // Neutral units do not need vision of their target: their camps decide whom they fight.
  return attacker.team === 'neutral' || isTargetVisible(attacker.team, target);
}

/** Attack range is measured from edge to edge. */
export function isInAttackRange(attacker: Unit, target: Unit, extraRange = 0): boolean {
  const reach = attacker.stats.range + extraRange + attacker.radius + target.radius;
  const dx = target.x - attacker.x;
  const dy = target.y - attacker.y;
  return dx * dx + dy * dy <= reach * reach;
}

/**
 * How far a target may slip out of range during the windup and still be hit: as far as anybody walks in that time, or
 * nobody could strike a fleeing enemy. A flash escapes a melee attack even from close up.
 */
export function windupRangeSlack(rangeType: RangeType): number {
  return rangeType === 'melee' ? 190 : 200;
}

/**
 * Whether casting the skill cancels an attack. Instant self-casts do not, unless they move the hero or
 * reset the attack.
 */
export function castBlocksAutoAttack(skill: SkillDefinition): boolean {
  const { interruptsAA, castTime, targetType, isMobility, isFormSwitch, resetsAA } = skill;
  if (interruptsAA !== undefined) return interruptsAA;
  const isInstantSelfCast = castTime <= 0 && (targetType === 'self' || targetType === 'none');
  return !isInstantSelfCast || isMobility === true || isFormSwitch === true || resetsAA === true;
}

/**
 * A change of attack speed rescales the wait for the next attack, but not a windup that is already running.
 */
function rescaleToAttackSpeed(attack: AutoAttackState, attackSpeed: number): void {
  if (!(attack.asAtCommit > 0.1) || Math.abs(attack.asAtCommit - attackSpeed) <= 0.0001) return;
  const ratio = attack.asAtCommit / attackSpeed;
  if (attack.cooldownRemaining > 0) attack.cooldownRemaining *= ratio;
  if (attack.phase === 'backswing' && attack.phaseRemaining > 0) attack.phaseRemaining *= ratio;
  attack.totalAttackPeriod = 1 / attackSpeed;
  attack.asAtCommit = attackSpeed;
}

/**
 * Returns how much of the tick is left after the cooldown ends, so that the next windup can start with it.
 */
function stepCooldown(attack: AutoAttackState, dt: number): number {
  if (attack.cooldownRemaining <= 0) return 0;
  attack.cooldownRemaining -= dt;
  if (attack.cooldownRemaining >= 0) return 0;
  const carry = -attack.cooldownRemaining;
  attack.cooldownRemaining = 0;
  return carry;
}

function isKeptFromAttacking(unit: Unit): boolean {
  if (unit.channelState || unit.activeDash || unit.activeDisplace || !canAttack(unit)) return true;
  return unit.castState !== null && castBlocksAutoAttack(unit.castState.def);
}

/** A taunted unit attacks its taunter, whatever it was ordered to do. */
function followTaunt(unit: Unit): void {
  const { autoAttack: attack, ccs } = unit;
  for (let i = 0; i < ccs.length; i++) {
    const entry = ccs[i];
    if (entry?.type !== 'taunt' || entry.sourceId <= 0) continue;
    if (entry.sourceId !== attack.targetId) {
      interruptAutoAttack(unit);
      if (attack.targetBeforeTaunt === undefined) attack.targetBeforeTaunt = attack.targetId;
      attack.targetId = entry.sourceId;
    }
    return;
  }
}

/** After a taunt, the unit would otherwise pursue its taunter wherever it goes. */
export function forgetTaunter(unit: Unit): void {
  const { autoAttack: attack } = unit;
  if (attack.targetBeforeTaunt === undefined) return;
  interruptAutoAttack(unit);
  attack.targetId = attack.targetBeforeTaunt;
  attack.targetBeforeTaunt = undefined;
}

function startWindup(unit: Unit, target: Unit, carry: number, attackSpeed: number): void {
  const { stats, autoAttack: attack } = unit;
  const { periodSec, windupSec } = computeAttackTiming(
    stats.as,
    stats.baseAs,
    stats.attackWindupPct,
    stats.attackWindupMod,
  );
  attack.totalAttackPeriod = periodSec;
  attack.windupDuration = windupSec;
  attack.asAtCommit = attackSpeed;
  attack.phase = 'windup';
  attack.phaseRemaining = Math.max(0.0001, windupSec - Math.min(carry, windupSec / 2));
  attack.attackSeq++;
  faceTarget(unit, target);
  unit.moveWaypoints.length = 0;
  // An attack-move goes on after the fight, and so does the way that is queued after it.
  if (!attack.attackMovePos) unit.moveQueue.length = 0;
  unit.analogDir = null;
}

function commitAttack(unit: Unit, target: Unit, attackSpeed: number, callbacks: AutoAttackCallbacks): void {
  const attack = unit.autoAttack;
  const overdue = Math.max(0, -attack.phaseRemaining);
  const restSec = Math.max(0, Math.max(0, attack.totalAttackPeriod - attack.windupDuration) - overdue);
  attack.phase = restSec > TIME_SLACK ? 'backswing' : 'idle';
  attack.phaseRemaining = restSec;
  attack.cooldownRemaining = restSec;
  attack.asAtCommit = attackSpeed;

  if (unit.bushId > 0 && target.team !== 'neutral') callbacks.onBushAttackCommit(unit, target);
  if (hasCc(unit, 'blind')) {
    callbacks.onBlindMiss(unit, target);
    return;
  }
  const instance = createAttackInstance(unit, target);
  if (unit.stats.rangeType === 'melee') callbacks.onMeleeCommit(unit, target, instance);
  else callbacks.onRangedCommit(unit, target, instance);
}

function faceTarget(unit: Unit, target: Unit): void {
  const dx = target.x - unit.x;
  const dy = target.y - unit.y;
  if (dx !== 0 || dy !== 0) unit.facing = atan2(dy, dx);
}

/** Units do not attack passive monsters or river fruit unless ordered to. */
function isPickable(unit: Unit): boolean {
  if (unit.kind === 'monster') return unit.monsterData?.aggroTargetId != null;
  return !(unit.team === 'neutral' && unit.summonData?.templateId === 'spirit_fruit_plant');
}

/** Lower numbers are attacked first. */
function attackPriority(unit: Unit): number {
  switch (unit.kind) {
    case 'hero':
      return 1;
    case 'ward':
      return 2;
    case 'summon':
      return unit.summonData?.isTrap ? 2 : 3;
    case 'minion':
    case 'monster':
      return 3;
    default:
      return 4;
  }
}

/**
 * Nearly equal scores are decided by unit id, so that the choice does not depend on the order of the list.
 */
function isBetter(score: number, unit: Unit, bestScore: number, best: Unit | null): boolean {
  if (!best || score < bestScore - 0.0001) return true;
  return score <= bestScore + 0.0001 && unit.id < best.id;
}
