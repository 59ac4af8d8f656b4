import { areEnemyHeroes } from '#core/combat/damage/hit-sides';
import { tryReviveProtection } from '#core/combat/revive';
import { grantGold } from '#core/combat/rewards';
import { holdsItem } from '#core/combat/unit-loadout';
import type { DamageRequest, DamageResult } from '#core/model/damage';
import type { ExecuteReason } from '#core/model/damage-trace';
import type { Unit } from '#core/model/unit';
import type { DamageCtx } from '#core/model/world-contexts';

/** Health share below which the elder dragon's buff executes a hero. */
const ELDER_THRESHOLD = 0.2;
const COLLECTOR_THRESHOLD = 0.05;
const COLLECTOR_GOLD = 25;

const ELDER_BURN_PREFIX = 'elder_burn_';

/**
 * Decides whether a hit that used up the target's health kills it, executes it or triggers a revive. Sets
 * `killed` and `triggeredRevive`; returns the reason of an execution.
 */
export function settleLethalHit(
  ctx: DamageCtx,
  request: DamageRequest,
  result: DamageResult,
): ExecuteReason | undefined {
  const { source, target } = request;
  if (result.finalHpDamage > 0 && target.hp > 0 && areEnemyHeroes(source, target)) {
    const reason = findExecute(ctx, request, source, target);
    if (reason !== undefined) {
      dieOrRevive(ctx, target, result, true);
      if (!result.killed) return undefined;
      if (reason === 'collector') {
        grantGold(source, COLLECTOR_GOLD, 'hero_kill', ctx.events, ctx.tick, ctx.timeSec, ctx.goldMult);
      }
      return reason;
    }
  }
  // A hero killed by the fountain's laser cannot be saved by a revive.
  if (target.hp <= 0) dieOrRevive(ctx, target, result, !request.isFountainLaser);
  return undefined;
}

/** Dummies and heroes made invincible by the training tools never fall below 1 health. */
export function isTrainingImmortal(unit: Unit): boolean {
  return unit.customState.isTrainingDummy === true || unit.customState.trainingInvincible === true;
}

function findExecute(
  ctx: DamageCtx,
  request: DamageRequest,
  source: Unit,
  target: Unit,
): ExecuteReason | undefined {
  const { hp } = target;
  const { maxHp } = target.stats;
  if (hp >= ELDER_THRESHOLD * maxHp || request.isFountainLaser) return undefined;
  const isElderBurn = request.isDoT === true && request.sourceKey?.startsWith(ELDER_BURN_PREFIX) === true;
  if ((!request.isProc || isElderBurn) && ctx.hasElderDragonBuff(source)) return 'elder_dragon';
  const isCollected = !request.isProc && hp < COLLECTOR_THRESHOLD * maxHp && holdsItem(source, 'i_collector');
  return isCollected ? 'collector' : undefined;
}

function dieOrRevive(ctx: DamageCtx, target: Unit, result: DamageResult, canRevive: boolean): void {
  if (canRevive && tryReviveProtection(target, ctx)) {
    result.triggeredRevive = true;
    return;
  }
  target.hp = 0;
  target.alive = false;
  result.killed = true;
}
