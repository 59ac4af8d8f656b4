import { distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import type { ShopCtx } from '#core/model/world-contexts';

/** What the shop reads of its context; sessions pass no more than this. */
export type ShopRulesCtx = Pick<
  ShopCtx,
  'timeSec' | 'fountainPos' | 'isAramMode' | 'allowAnywhereShop' | 'customShopZone'
>;

const SHOP_RADIUS = 1200;

/**
 * Whether the unit may trade where it is. A session's own rule decides alone; else a dead hero may,
 * and a living one at its fountain. In the single-lane mode it may only until it leaves the fountain.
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
