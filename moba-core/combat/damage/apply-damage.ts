/*
 * Turns one damage request into lost health, events and callbacks, and fills a result object on
 * the way. After the early exits, the amount is mitigated, passed through shields and taken from
 * health; then lethal outcomes and the attacker's healing are settled, and only then do the event,
 * the hooks and the death follow. Two numbers must be kept apart: damage after mitigation, which
 * drives healing and credit, and what remains after shields, which drives health. An optional
 * trace draft travels along to record the steps and is null when nobody inspects.
 */
import { recordDamageCredit } from '#core/combat/combat-credits';
import { wakeFromSleep } from '#core/combat/crowd-control-effects';
import { applyBonePlating } from '#core/combat/damage/bone-plating';
import { modifyDamage } from '#core/combat/damage/damage-modifiers';
import { areEnemyHeroes } from '#core/combat/damage/hit-sides';
import { isTrainingImmortal, settleLethalHit } from '#core/combat/damage/lethal-outcome';
import { absorbBelowThreshold, fireLifeline } from '#core/combat/damage/lifeline-shields';
import {
  buildResistanceBreakdown,
  computeEffectiveResistance,
  resistanceMultiplier,
} from '#core/combat/damage/resistance';
import { stopHit } from '#core/combat/damage/stopped-hits';
import { readDamageFacts } from '#core/combat/damage/unit-damage-facts';
import { healAttacker } from '#core/combat/damage/vamp-healing';
import { dotKindFromSourceKey } from '#core/combat/damage-kinds';
import { absorbDamageWithShields } from '#core/combat/heals-and-shields';
import { beginTrace, emitDamageTrace, type TraceDraft } from '#core/combat/inspector/trace-builder';
import { processUnitDeath } from '#core/combat/unit-death';
import { rollPrdChance } from '#core/kernel/critical-roll';
import type { DamageRequest, DamageResult } from '#core/model/damage';
import type { ExecuteReason } from '#core/model/damage-trace';
import type { DamageEvent } from '#core/model/match-events';
import type { Unit } from '#core/model/unit';
import { isPickup, isStructure } from '#core/model/unit-kinds';
import type { DamageCtx } from '#core/model/world-contexts';

/**
 * The only function through which a unit takes damage. The order of the steps is a rule of the game: items,
 * runes, kits and event handlers rely on it. Runs for every hit; without an inspector it allocates only the
 * result and the event. May be re-entered from `onHitSuccess`, from hooks after the event and from deaths.
 */
export function applyDamage(ctx: DamageCtx, request: DamageRequest): DamageResult {
  const { source, target } = request;
  const result: DamageResult = {
    finalHpDamage: 0,
    postMitigationDamage: 0,
    shieldAbsorbed: 0,
    isCrit: false,
    missed: false,
    blockedBySpellShield: false,
    killed: false,
    triggeredRevive: false,
  };
  // Written as a negated comparison so that NaN is rejected along with negative amounts; 0 passes
  // and counts as a hit.
  if (!target.alive || isPickup(target) || !(request.amount >= 0)) return result;
  const draft = beginTrace(ctx, request);
  // Has to come before `mitigate`, so that a stopped hit uses no critical roll.
  if (stopHit(ctx, request, result, draft)) return result;

  // Read before anything can change health: an execution, a revival or the clamp to 1 would
  // otherwise hide the value from the event.
  const hpBefore = target.hp;
  const damage = mitigate(ctx, request, result, draft);
  // Credit is noted before `onHitSuccess`, so a death caused inside that callback already finds
  // this hit recorded.
  noteCombat(request, damage, ctx.timeSec);
  if (request.onHitSuccess !== undefined) {
    request.onHitSuccess();
    // A reaction to the hit may already have killed the target; a unit must not die twice.
    if (!target.alive) return result;
  }

  // A hit of 0 neither touches shields nor triggers a lifeline.
  const remaining = damage > 0 ? passShields(ctx, request, damage, result, draft) : 0;
  loseHealth(request, remaining, result);
  let executeReason: ExecuteReason | undefined;
  // Such a unit skips `settleLethalHit`, so it can be neither executed nor killed. `finalHpDamage`
  // keeps the full loss: 5000 on 1000 health reports 1000 and leaves 1.
  if (isTrainingImmortal(target)) {
    if (target.hp <= 0) {
      target.hp = 1;
      if (draft !== null) draft.clampedByTrainingImmortal = true;
    }
  } else {
    executeReason = settleLethalHit(ctx, request, result);
  }
  // Takes the damage before shields, so an attacker also heals from a hit that a shield absorbs
  // completely.
  healAttacker(ctx, request, damage, draft === null ? null : draft.vampHeals);

  // Must precede the hooks and the death, so that readers get this `Damage` before the events
  // caused by it.
  emitDamageEvent(ctx, request, result, hpBefore, executeReason !== undefined);
  if (draft !== null) {
    draft.executeReason = executeReason;
    emitDamageTrace(ctx, request, result, 'normal', draft);
  }
  // Damage caused by a reaction triggers no further reactions, which could go on forever.
  if (source !== null && !request.isProc) ctx.onPostDamageHooks(request, result);
  if (result.killed) processUnitDeath(ctx, target, source, request);
  // Runs for procs and for hits of 0 too, and after the death has been processed.
  if (areEnemyHeroes(source, target)) ctx.onHeroHarmHero(source, target, request);
  return result;
}

/**
 * Damage after critical strike, resistance, reductions and amplifiers. True damage is only affected by the
 * critical strike.
 */
function mitigate(
  ctx: DamageCtx,
  request: DamageRequest,
  result: DamageResult,
  draft: TraceDraft | null,
): number {
  const { source, target } = request;
  let damage = request.amount;
  // With a forced critical strike but no source, the hit is marked critical while its amount stays
  // the same, as there is no multiplier to read.
  if (isCriticalHit(request)) {
    result.isCrit = true;
    if (source !== null) damage *= source.stats.critMult * target.stats.critDamageTakenMult;
  }
  if (draft !== null) draft.postCritDamage = damage;
  if (request.damageType !== 'true') {
    damage *= draft === null ? resistanceFactor(request) : explainResistance(request, draft);
  }
  if (draft !== null) draft.postResistDamage = damage;
  if (request.damageType !== 'true') {
    const steps = draft === null ? null : draft.modifiers;
    // Bone plating comes second and therefore works on damage that the other modifiers have
    // already changed.
    damage = modifyDamage(damage, readDamageFacts(ctx, request), steps);
    damage = applyBonePlating(request, damage, ctx.timeSec, steps);
  }
  // Keeps a negative amount from reaching shields and health, where it would act as healing.
  damage = Math.max(0, damage);
  result.postMitigationDamage = damage;
  return damage;
}

/**
 * The checks run from strongest to weakest: structures never take critical strikes, then an
 * override decides either way, then the chance. The roll stands last behind `&&`, so hits that
 * cannot be critical leave the attacker's `prdCrit` alone.
 */
function isCriticalHit(request: DamageRequest): boolean {
  const { source } = request;
  if (isStructure(request.target)) return false;
  if (request.isCritOverride !== undefined) return request.isCritOverride;
  const canCrit = request.canCrit ?? request.isAutoAttack === true;
  return canCrit && source !== null && rollPrdChance(source.prdCrit, source.stats.crit);
}

/**
 * Callers exclude true damage first, because everything that is not physical is treated as magical
 * here. Without a source there is no penetration, but the target's shred still applies.
 */
function resistanceFactor({ source, target, damageType }: DamageRequest): number {
  const own = target.stats;
  const other = source === null ? null : source.stats;
  const resistance =
    damageType === 'physical'
      ? computeEffectiveResistance(
          own.armor,
          own.armorShredFlat,
          own.armorShredPct,
          other === null ? 0 : other.armorPenPct,
          other === null ? 0 : other.armorPenFlat,
        )
      : computeEffectiveResistance(
          own.mr,
          own.mrShredFlat,
          own.mrShredPct,
          other === null ? 0 : other.magicPenPct,
          other === null ? 0 : other.magicPenFlat,
        );
  return resistanceMultiplier(resistance);
}

/** The same factor as `resistanceFactor`, with its steps recorded in the draft for the inspector. */
function explainResistance({ source, target, damageType }: DamageRequest, draft: TraceDraft): number {
  const own = target.stats;
  const other = source?.stats;
  draft.resistance =
    damageType === 'physical'
      ? buildResistanceBreakdown(
          'armor',
          own.armor,
          own.armorShredFlat,
          own.armorShredPct,
          other?.armorPenPct ?? 0,
          other?.armorPenFlat ?? 0,
        )
      : buildResistanceBreakdown(
          'mr',
          own.mr,
          own.mrShredFlat,
          own.mrShredPct,
          other?.magicPenPct ?? 0,
          other?.magicPenFlat ?? 0,
        );
  return draft.resistance.multiplier;
}

/**
 * Updates combat timers, removes buffs that last only out of combat, and credits the attacker for a later
 * kill or assist.
 */
function noteCombat({ source, target }: DamageRequest, damage: number, now: number): void {
  // The timers move even for a hit of 0, whereas buffs and the undo stack are only touched by real
  // damage.
  target.lastCombatAt = now;
  target.lastDamagedAt = now;
  if (damage > 0) {
    // Damage from minions or without a source lets the target keep its speed; the attacker's side
    // below has no such exception.
    if (target.kind === 'hero' && source !== null && source.kind !== 'minion') endHomeguard(target);
    target.undoStack.length = 0;
  }
  if (source === null) return;
  source.lastCombatAt = now;
  if (damage > 0) {
    if (source.kind === 'hero') endHomeguard(source);
    source.undoStack.length = 0;
  }
  if (target.kind === 'hero') source.lastHeroDamageDealtAt = now;
  if (source.kind === 'hero') target.lastHeroDamageTakenAt = now;
  // Receives damage before shields, so an attacker whose hit was absorbed is still credited.
  recordDamageCredit(target, source, damage, now);
}

/** A hero that enters combat loses the fountain's movement speed. */
function endHomeguard(hero: Unit): void {
  for (let i = 0; i < hero.buffs.length; i++) {
    if (hero.buffs[i]!.key !== 'homeguard_ms') continue;
    // Removing an entry while iterating is fine only because the function returns right after; one
    // call removes one buff.
    hero.buffs.splice(i, 1);
    hero.dirtyStats = true;
    return;
  }
}

/** Returns the damage left after shields, including the emergency shield that this hit may trigger. */
function passShields(
  ctx: DamageCtx,
  request: DamageRequest,
  damage: number,
  result: DamageResult,
  draft: TraceDraft | null,
): number {
  const details = draft === null ? null : draft.shieldDetails;
  let remaining = damage;
  // Existing shields go first, so the lifeline is judged by what they let through.
  if (!request.ignoresShield && request.target.shields.length > 0) {
    const absorption = absorbDamageWithShields(request.target, damage, request.damageType, ctx, details);
    remaining = absorption.remaining;
    result.shieldAbsorbed = absorption.absorbed;
  }
  const lifeline = fireLifeline(ctx, request, remaining);
  if (lifeline === undefined) return remaining;
  if (draft !== null) draft.lifelineTriggered = lifeline;
  // The lifeline may fire on a hit that ignores shields, but it does not reduce that hit.
  if (request.ignoresShield) return remaining;
  // Catches only the part that would cross the threshold. With 500 health, a limit of 300 and 350
  // incoming, it catches 150 and returns 200.
  const caught = absorbBelowThreshold(ctx, request, remaining, details);
  result.shieldAbsorbed += caught;
  return remaining - caught;
}

function loseHealth(request: DamageRequest, remaining: number, result: DamageResult): void {
  const { source, target } = request;
  // Capped at current health, so health never drops below 0 and excess damage is not reported.
  const loss = Math.min(target.hp, remaining);
  target.hp -= loss;
  result.finalHpDamage = loss;
  // A hit fully absorbed by shields ends here: it breaks no channel and wakes nobody.
  if (!(loss > 0)) return;
  const channel = target.channelState;
  if (channel?.interruptibleByDamage) {
    // Cleared before the callback runs, so that damage dealt inside it cannot interrupt the same
    // channel twice, and a channel started there is kept.
    target.channelState = null;
    channel.onInterrupt?.('damage');
  }
  // Lasting damage, minions, monsters, allies and damage without a source leave a sleeper asleep.
  const isWaking =
    !request.isDoT &&
    source !== null &&
    source.team !== target.team &&
    (source.kind === 'hero' || source.kind === 'turret');
  if (isWaking) wakeFromSleep(target);
}

function emitDamageEvent(
  ctx: DamageCtx,
  request: DamageRequest,
  result: DamageResult,
  preHp: number,
  isExecute: boolean,
): void {
  // `rawAmount` is the damage after mitigation but before shields, not the requested amount. If
  // the source no longer exists, its remembered id is used, or 0 when there is none.
  const event: DamageEvent = {
    type: 'Damage',
    tick: ctx.tick,
    timeSec: ctx.timeSec,
    sourceId: request.source === null ? (request.goneSourceId ?? 0) : request.source.id,
    targetId: request.target.id,
    amount: result.finalHpDamage,
    rawAmount: result.postMitigationDamage,
    shieldAbsorbed: result.shieldAbsorbed,
    damageType: request.damageType,
    isCrit: result.isCrit,
  };
  // The optional fields are set only when they apply, so readers find them missing rather than
  // false.
  if (request.isDoT) {
    event.isDoT = true;
    const dotKind = request.dotKind ?? dotKindFromSourceKey(request.sourceKey);
    if (dotKind !== undefined) event.dotKind = dotKind;
  }
  if (request.isAutoAttack) event.isAutoAttack = true;
  if (request.isAbility) event.isAbility = true;
  if (isExecute) event.isExecute = true;
  if (request.isFountainLaser) event.isFountainLaser = true;
  if (request.sourceKey !== undefined) event.causeId = request.sourceKey;
  event.preHp = preHp;
  ctx.events.emit(event);
}
