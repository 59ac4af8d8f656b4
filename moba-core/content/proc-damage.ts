import { applyDamage } from '#core/combat/damage/apply-damage';
import type { DamageRequest, DamageResult } from '#core/model/damage';
import type { DamageCtx } from '#core/model/world-contexts';

/**
 * Deals damage that was triggered by another hit: it cannot crit and triggers nothing itself. Modifies the
 * request, so it must not be shared.
 */
export function dealProc(ctx: DamageCtx, request: DamageRequest): DamageResult {
  request.isProc = true;
  request.canCrit = false;
  return applyDamage(ctx, request);
}
