/*
 * Turns one hit of the damage function into a DamageTrace for an attached inspector. beginTrace
 * has to run before the hit changes the target, because it stores the health, shields and
 * breakdown keys of that moment in a draft. The steps of the hit are then recorded in that draft,
 * and emitDamageTrace joins it with the request, the result and the present state of both units.
 * Without an inspector the draft is null, emitDamageTrace returns at once and no trace id is used
 * up.
 */
import { getShieldTotal } from '#core/combat/heals-and-shields';
import { classifyDamageSource } from '#core/combat/inspector/source-label';
import type { DamageRequest, DamageResult, ShieldAbsorbDetail } from '#core/model/damage';
import type {
  DamageModifierStep,
  DamageOutcome,
  DamageTrace,
  DamageTraceFlags,
  ExecuteReason,
  ResistanceBreakdown,
  VampHeal,
} from '#core/model/damage-trace';
import type { DamageCtx } from '#core/model/world-contexts';

/** What the damage function records about one hit while an inspector is attached. */
export interface TraceDraft {
  hpBefore: number;
  shieldBefore: number;
  attackerBreakdownKey: string | undefined;
  targetBreakdownKey: string | undefined;
  /**
   * Starts at 0 and goes into the trace as it stands, so a hit that ends before this step shows 0
   * here, whatever its raw amount.
   */
  postCritDamage: number;
  resistance: ResistanceBreakdown | null;
  postResistDamage: number;
  modifiers: DamageModifierStep[];
  shieldDetails: ShieldAbsorbDetail[];
  lifelineTriggered: string | undefined;
  clampedByTrainingImmortal: boolean;
  executeReason: ExecuteReason | undefined;
  vampHeals: VampHeal[];
}

/** Starts the record of a hit before anything changes; null without an inspector. */
export function beginTrace(ctx: DamageCtx, request: DamageRequest): TraceDraft | null {
  if (!ctx.onDamageTrace) return null;
  const { source, target } = request;
  // Health, shields and keys have to be taken now, since emitDamageTrace sees the units only after
  // the hit. The arrays are new for each hit and enter the trace uncopied, so a draft must not be
  // reused for a second hit.
  return {
    hpBefore: target.hp,
    shieldBefore: getShieldTotal(target, ctx.timeSec),
    attackerBreakdownKey: source ? ctx.resolveUnitBreakdownKey?.(source) : undefined,
    targetBreakdownKey: ctx.resolveUnitBreakdownKey?.(target),
    postCritDamage: 0,
    resistance: null,
    postResistDamage: 0,
    modifiers: [],
    shieldDetails: [],
    lifelineTriggered: undefined,
    clampedByTrainingImmortal: false,
    executeReason: undefined,
    vampHeals: [],
  };
}

/** Completes the record and passes it to the inspector. Does nothing without a draft. */
export function emitDamageTrace(
  ctx: DamageCtx,
  request: DamageRequest,
  result: DamageResult,
  outcome: DamageOutcome,
  draft: TraceDraft | null,
): void {
  // The second check covers an inspector that was detached during the hit; the draft is then
  // dropped.
  if (draft === null || !ctx.onDamageTrace) return;
  const { source, target } = request;
  // Under the ward rule the request's amount and the crit stats are replaced: with a finalHpDamage
  // of 1 the trace shows true damage, rawAmount 1, critChance 0 and both crit multipliers 1.
  const isWardRule = outcome === 'ward_rule';
  const info = classifyDamageSource({
    source,
    sourceKey: request.sourceKey,
    sourceLabel: request.sourceLabel,
    isAutoAttack: request.isAutoAttack,
    isAbility: request.isAbility,
    isDoT: request.isDoT,
    isProc: request.isProc,
    isSummonerSpell: request.isSummonerSpell,
    isFountainLaser: request.isFountainLaser,
    activeCast: source ? ctx.getActiveCastLabel?.(source.id) : undefined,
  });
  // A hit without a source unit gets id 0 and 'environment' as kind and team, while its hero id,
  // level, ad and ap are left out. The "after" values read the target as it is now, so health and
  // shields must already be changed.
  const trace: DamageTrace = {
    id: ++lastTraceId,
    tick: ctx.tick,
    timeSec: ctx.timeSec,
    sourceId: source?.id ?? 0,
    sourceName: source?.name ?? (request.isFountainLaser ? '泉水禁制' : '环境'),
    sourceKind: source?.kind ?? 'environment',
    sourceTeam: source?.team ?? 'environment',
    ...(source && {
      sourceHeroId: source.heroId,
      sourceLevel: source.level,
      sourceAd: source.stats.ad,
      sourceAp: source.stats.ap,
    }),
    targetId: target.id,
    targetName: target.name,
    targetKind: target.kind,
    targetTeam: target.team,
    targetHeroId: target.heroId,
    targetLevel: target.level,
    targetHpBefore: draft.hpBefore,
    targetMaxHp: target.stats.maxHp,
    targetHpAfter: target.hp,
    targetShieldBefore: draft.shieldBefore,
    targetShieldAfter: getShieldTotal(target, ctx.timeSec),
    damageType: isWardRule ? 'true' : request.damageType,
    sourceKindTag: info.tag,
    sourceKey: info.key,
    sourceLabel: info.label,
    rawFormula: request.rawFormula,
    flags: flagsOf(request),
    outcome,
    rawAmount: isWardRule ? result.finalHpDamage : request.amount,
    isCrit: result.isCrit,
    critChance: isWardRule ? 0 : (source?.stats.crit ?? 0),
    critMult: isWardRule ? 1 : (source?.stats.critMult ?? 1),
    critDamageTakenMult: isWardRule ? 1 : target.stats.critDamageTakenMult,
    postCritDamage: draft.postCritDamage,
    resistance: draft.resistance,
    postResistDamage: draft.postResistDamage,
    modifiers: draft.modifiers,
    postMitigationDamage: result.postMitigationDamage,
    shieldAbsorbed: result.shieldAbsorbed,
    shieldDetails: draft.shieldDetails,
    lifelineTriggered: draft.lifelineTriggered,
    finalHpDamage: result.finalHpDamage,
    clampedByTrainingImmortal: draft.clampedByTrainingImmortal,
    killed: result.killed,
    isExecute: draft.executeReason !== undefined,
    executeReason: draft.executeReason,
    triggeredRevive: result.triggeredRevive,
    vampHeals: draft.vampHeals,
    attackerBreakdownKey: draft.attackerBreakdownKey,
    targetBreakdownKey: draft.targetBreakdownKey,
  };
  ctx.onDamageTrace(withoutEmptyFields(trace));
}

/**
 * Shared by all worlds, so that ids keep rising when a collector moves to another world. No event or
 * snapshot contains them.
 */
let lastTraceId = 0;

/**
 * Comparing with true turns an absent flag of the request into false, so readers of the trace need
 * not tell false from undefined.
 */
function flagsOf(request: DamageRequest): DamageTraceFlags {
  return {
    isAutoAttack: request.isAutoAttack === true,
    isAbility: request.isAbility === true,
    isAoE: request.isAoE === true,
    isDoT: request.isDoT === true,
    isProc: request.isProc === true,
    isPet: request.isPet === true,
    isSummonerSpell: request.isSummonerSpell === true,
    ignoresShield: request.ignoresShield === true,
    ignoresReduction: request.ignoresReduction === true,
    isFountainLaser: request.isFountainLaser === true,
  };
}

/**
 * Changes the trace it is given, which is new and not yet handed out. Null survives: a hit without
 * a resistance step keeps resistance as null, while an undefined sourceKey vanishes as a key.
 */
function withoutEmptyFields(trace: DamageTrace): DamageTrace {
  for (const key of Object.keys(trace) as (keyof DamageTrace)[]) {
    if (trace[key] === undefined) delete trace[key];
  }
  return trace;
}
