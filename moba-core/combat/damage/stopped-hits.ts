/*
 * Ends the hits that never become ordinary damage and records why. `stopHit` tests a blinded
 * attack first, then abilities against structures, the target's protections and finally wards, and
 * the first match finishes the hit. A hit that is let through has changed nothing in `result`.
 * Events and traces are separate outputs: some outcomes emit a Damage event, while others leave a
 * trace at most.
 */
import { popSpellShield } from '#core/combat/crowd-control-effects';
import { areEnemyHeroes } from '#core/combat/damage/hit-sides';
import { emitDamageTrace, type TraceDraft } from '#core/combat/inspector/trace-builder';
import { CC_FLAGS } from '#core/model/crowd-control';
import type { DamageRequest, DamageResult } from '#core/model/damage';
import type { DamageOutcome } from '#core/model/damage-trace';
import type { DamageEvent } from '#core/model/match-events';
import { isStructure } from '#core/model/unit-kinds';
import type { DamageCtx } from '#core/model/world-contexts';

/** Minimum time between two reported hits on an invulnerable unit. */
const INVULNERABLE_REPORT_SEC = 0.25;

/**
 * Lets one test skip targets without any protection. A flag missing here would never reach its
 * check in `stopByProtection`.
 */
const MASK_STOPPING = CC_FLAGS.stasis | CC_FLAGS.untargetable | CC_FLAGS.invulnerable | CC_FLAGS.spell_shield;

/**
 * Handles hits that deal no ordinary damage: misses, blocks, immunities, and the fixed damage of wards.
 * Returns true when the hit is finished; `result` then holds the outcome.
 */
export function stopHit(
  ctx: DamageCtx,
  request: DamageRequest,
  result: DamageResult,
  draft: TraceDraft | null,
): boolean {
  const { source, target } = request;
  const isBlinded = source !== null && (source.ccMask & CC_FLAGS.blind) !== 0;
  // Tested before the protections, so a missed attack neither uses up a spell shield nor runs
  // `onHitSuccess`.
  if (isBlinded && request.isAutoAttack && !request.skipBlindCheck) {
    result.missed = true;
    emitStopped(ctx, request, { isMiss: true });
    emitDamageTrace(ctx, request, result, 'miss_blind', draft);
    return true;
  }
  if ((request.isAbility || request.isSummonerSpell) && !request.canDamageStructures && isStructure(target)) {
    return endUnnoticed(ctx, request, result, 'blocked_structure_ability', draft);
  }
  // A set flag does not settle the matter: a hit that passes all the protections goes on to the
  // ward rule or to ordinary damage.
  if ((target.ccMask & MASK_STOPPING) !== 0 && stopByProtection(ctx, request, result, draft)) return true;
  if (target.kind !== 'ward') return false;
  hitWard(ctx, request, result, draft);
  return true;
}

function stopByProtection(
  ctx: DamageCtx,
  request: DamageRequest,
  result: DamageResult,
  draft: TraceDraft | null,
): boolean {
  const { target } = request;
  // Stasis has no exceptions, whereas damage over time passes untargetability and the fountain's
  // laser passes invulnerability. A hit excepted from one check still faces the next ones.
  if ((target.ccMask & CC_FLAGS.stasis) !== 0) {
    return endUnnoticed(ctx, request, result, 'blocked_stasis', draft);
  }
  if ((target.ccMask & CC_FLAGS.untargetable) !== 0 && !request.isDoT) {
    return endUnnoticed(ctx, request, result, 'blocked_untargetable', draft);
  }
  if ((target.ccMask & CC_FLAGS.invulnerable) !== 0 && !request.isFountainLaser) {
    blockByInvulnerability(ctx, request, result, draft);
    return true;
  }
  // The order matters: `popSpellShield` acts on the shield, so it may run only for hits that a
  // shield can block. This line is also reached when another flag of the mask is set, and its
  // return value then decides.
  if (!isBlockable(request) || !popSpellShield(target)) return false;
  result.blockedBySpellShield = true;
  emitStopped(ctx, request, { isBlockedBySpellShield: true });
  emitDamageTrace(ctx, request, result, 'blocked_spell_shield', draft);
  return true;
}

/**
 * Emits no event and leaves `result` as it came; hits without a positive amount leave no trace
 * either. The literal return type lets callers return the call directly.
 */
function endUnnoticed(
  ctx: DamageCtx,
  request: DamageRequest,
  result: DamageResult,
  outcome: DamageOutcome,
  draft: TraceDraft | null,
): true {
  if (request.amount > 0) emitDamageTrace(ctx, request, result, outcome, draft);
  return true;
}

/** The attack still counts as landed for on-hit effects, but deals no damage. */
function blockByInvulnerability(
  ctx: DamageCtx,
  request: DamageRequest,
  result: DamageResult,
  draft: TraceDraft | null,
): void {
  const { source, target } = request;
  // Runs before the amount is checked, so an attack of 0 damage still sets off its on-hit effects.
  request.onHitSuccess?.();
  if (areEnemyHeroes(source, target)) ctx.onHeroHarmHero(source, target, request);
  if (!(request.amount > 0)) return;
  // The default lies far enough in the past for the first hit to be reported. Hits at 10.0, 10.1
  // and 10.3 seconds emit events at 10.0 and 10.3, but all three are traced.
  const lastReportAt = target.customState._lastInvulnEvtAt ?? -999;
  if (ctx.timeSec - lastReportAt >= INVULNERABLE_REPORT_SEC) {
    target.customState._lastInvulnEvtAt = ctx.timeSec;
    emitStopped(ctx, request, { isInvulnerableBlocked: true });
  }
  emitDamageTrace(ctx, request, result, 'blocked_invulnerable', draft);
}

function isBlockable(request: DamageRequest): boolean {
  const { source, target } = request;
  if (source === null || source.team === target.team) return false;
  // An explicit setting overrides the default rule below in both directions, but not the team
  // check above.
  if (request.blockableBySpellShield !== undefined) return request.blockableBySpellShield;
  return request.isAbility === true && !request.isAutoAttack && !request.isProc && source.kind === 'hero';
}

/** Wards lose one point per attack, whatever its damage; turrets and monsters destroy them at once. */
function hitWard(
  ctx: DamageCtx,
  request: DamageRequest,
  result: DamageResult,
  draft: TraceDraft | null,
): void {
  const { source, target: ward } = request;
  const isCrushed = source?.kind === 'turret' || source?.kind === 'monster';
  // A crushing hit takes exactly the health that is left. Abilities and procs of other units come
  // to 0.
  const damage = isCrushed ? ward.hp : request.isAutoAttack && !request.isProc ? 1 : 0;
  // The ward ignores the hit without event or trace, yet `stopHit` still returns true, so no
  // ordinary damage follows.
  if (damage === 0) return;
  ward.hp = Math.max(0, ward.hp - damage);
  ward.lastDamagedAt = ctx.timeSec;
  if (ward.wardData) ward.wardData.lastDamagedAt = ctx.timeSec;
  result.finalHpDamage = damage;
  result.postMitigationDamage = damage;
  if (ward.hp === 0) {
    result.killed = true;
    ward.alive = false;
    ctx.onUnitDeath(ward, source, []);
  }
  ctx.events.emit({
    type: 'Damage',
    tick: ctx.tick,
    timeSec: ctx.timeSec,
    sourceId: source?.id ?? 0,
    targetId: ward.id,
    amount: damage,
    rawAmount: damage,
    shieldAbsorbed: 0,
    damageType: 'true',
    isCrit: false,
  });
  // Neither crit nor resistance applies to wards, so both stages of the trace hold the same
  // number.
  if (draft !== null) {
    draft.postCritDamage = damage;
    draft.postResistDamage = damage;
    emitDamageTrace(ctx, request, result, 'ward_rule', draft);
  }
}

function emitStopped(
  ctx: DamageCtx,
  request: DamageRequest,
  reason: Pick<DamageEvent, 'isMiss' | 'isInvulnerableBlocked' | 'isBlockedBySpellShield'>,
): void {
  // `rawAmount` keeps what the hit would have brought in, while the flag in `reason` tells
  // listeners why `amount` is 0. A source id of 0 means that there is no source.
  ctx.events.emit({
    type: 'Damage',
    tick: ctx.tick,
    timeSec: ctx.timeSec,
    sourceId: request.source?.id ?? 0,
    targetId: request.target.id,
    amount: 0,
    rawAmount: request.amount,
    shieldAbsorbed: 0,
    damageType: request.damageType,
    isCrit: false,
    ...reason,
  });
}
