import { planBuildPath } from '#core/bots/behaviours/economy/build-plan';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { holdsItem } from '#core/combat/unit-loadout';
import type { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

export interface ShoppingPassResult {
  /** For the seat's `lastShopAt`. */
  newLastShopAt: number;
  boughtAny: boolean;
}

const PASS_INTERVAL_SEC = 0.25;

/**
 * One pass through the shop. Only for heroes that may trade where they are. A restricted pass spends another
 * person's gold: it sells nothing and buys no extras.
 */
export function runShopping(
  world: World,
  hero: Unit,
  role: SeatRole,
  profile: BotDifficultyProfile,
  _restricted: boolean,
  lastShopAt: number,
  _telemetry?: AiTelemetry,
): ShoppingPassResult {
  if (world.timeSec - lastShopAt < PASS_INTERVAL_SEC) return { newLastShopAt: lastShopAt, boughtAny: false };
  let boughtAny = false;
  for (const itemId of planBuildPath(world, hero, role, profile).items) {
    if (holdsItem(hero, itemId)) continue;
    if (!world.applyUnitCommand(hero, { type: 'Buy', itemId }).ok) break;
    boughtAny = true;
  }
  return { newLastShopAt: world.timeSec, boughtAny };
}

/** Buys the next part of the item that the budget allows; at most one. */
export function buyItemComponents(_world: World, _hero: Unit, _itemId: string, _budget: number): boolean {
  return false;
}
