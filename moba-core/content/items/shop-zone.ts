import { distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import type { ShopCtx } from '#core/model/world-contexts';

/** The part of the context that shop rules need; sandbox sessions provide only this. */
export type ShopRulesCtx = Pick<
  ShopCtx,
  'timeSec' | 'fountainPos' | 'isAramMode' | 'allowAnywhereShop' | 'customShopZone'
>;

export const SHOP_RADIUS = 1200;

/**
 * Whether the unit may trade where it is. If the session has its own rule, only that counts. Otherwise dead
 * heroes may, and living ones at their fountain; in the single-lane mode only until they leave it for the
 * first time.
 */
export function isUnitInShopZone(unit: Unit, ctx: ShopRulesCtx): boolean {
  if (ctx.allowAnywhereShop) return true;
  if (ctx.customShopZone) return ctx.customShopZone(unit);
  if (!unit.alive) return true;
  if (unit.team === 'neutral') return false;
  if (ctx.isAramMode && unit.leftFountainSinceRespawn) return false;
  const fountain = ctx.fountainPos[unit.team];
  return distSq(unit.x, unit.y, fountain.x, fountain.y) <= SHOP_RADIUS * SHOP_RADIUS;
}
