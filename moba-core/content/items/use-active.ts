import { getItemActiveGroup } from '#core/catalogs/item-actives';
import { getItemDef } from '#core/catalogs/item-catalog';
import { accepted, refused } from '#core/content/command-results';
import { COMBAT_ACTIVES } from '#core/content/items/combat-actives';
import { UTILITY_ACTIVES } from '#core/content/items/consumables-and-wards';
import type { ItemUseCtx, ItemUseTarget } from '#core/content/items/item-use';
import { clearShopUndo } from '#core/content/items/shop-undo';
import { READY_COOLDOWN_SEC } from '#core/model/balance-rules';
import { mayUseItemActive } from '#core/model/cast-permission';
import { type InventoryItem, type ItemActive, TRINKET_INDEX } from '#core/model/items';
import type { Unit } from '#core/model/unit';
import type { CommandResult } from '#core/model/unit-command';

/**
 * Uses the active of an item slot (0 to 5, 6 for the trinket) and starts its cooldown or consumes a charge
 * or an item. A refused use changes nothing.
 */
export function useItemActive(
  hero: Unit,
  slotIndex: number,
  ctx: ItemUseCtx,
  target: ItemUseTarget = {},
): CommandResult {
  const held = slotIndex === TRINKET_INDEX ? hero.trinket : hero.inventory[slotIndex];
  if (!held) return refused('E_NOT_OWNED');
  const item = getItemDef(held.itemId);
  const active = item?.active;
  if (!active) return refused('E_BAD_ARG');
  if (!hero.alive && !active.usableWhileDead) return refused('E_DEAD');
  if (held.cooldownRemaining > READY_COOLDOWN_SEC) return refused('E_COOLDOWN');
  if (!mayUseItemActive(hero, active.id)) return refused('E_STATE');

  const use = { hero, held, active, range: active.range ?? 0, ctx, target };
  const combatEffect = COMBAT_ACTIVES.get(active.id);
  const code = combatEffect ? combatEffect(use) : (UTILITY_ACTIVES.get(active.id)?.(use) ?? 'E_BAD_ARG');
  if (code !== 'OK') return refused(code);
  if (combatEffect) startItemActiveCooldown(hero, held, active.id, activeCooldown(hero, active));
  // After a use, earlier trades can no longer be undone. Trinkets and support items are exempt, because an
  // undo does not refill their charges.
  if (combatEffect || item.category === 'consumable') clearShopUndo(hero);
  return accepted();
}

function activeCooldown(hero: Unit, active: ItemActive): number {
  return active.cooldown * (active.affectedByCdr ? hero.stats.itemActiveCdrMult : 1);
}

/** Items whose actives belong to one group share a cooldown, so that a second copy gives no second use. */
export function startItemActiveCooldown(
  hero: Unit,
  used: InventoryItem,
  activeId: string,
  cooldownSec: number,
): void {
  used.cooldownRemaining = cooldownSec;
  const group = getItemActiveGroup(activeId);
  for (const held of hero.inventory) {
    const active = held ? getItemDef(held.itemId)?.active : undefined;
    if (!held || !active || getItemActiveGroup(active.id) !== group) continue;
    held.cooldownRemaining = Math.max(held.cooldownRemaining, cooldownSec);
  }
}
