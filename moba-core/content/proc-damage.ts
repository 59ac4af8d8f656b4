import { applyDamage } from '#core/combat/damage/apply-damage';
import type { DamageRequest, DamageResult } from '#core/model/damage';
import type { DamageCtx } from '#core/model/world-contexts';

/**
 * Deals damage that another hit has set off: it never crits and sets off nothing itself. Takes over the
 * request, which is made for this one hit.
 */
export function dealProc(ctx: DamageCtx, request: DamageRequest): DamageResult {
  request.isProc = true;
  request.canCrit = false;
  return applyDamage(ctx, request);
}
