import { getItemDef } from '#core/catalogs/item-catalog';
import { chargePeriodSec, maxItemCharges } from '#core/content/items/item-charges';
import { RAPID_FIRE_COOLDOWN_SHARE } from '#core/model/balance-rules';
import { type InventoryItem, type ItemActive, TRINKET_INDEX } from '#core/model/items';
import type { ModeRules } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';

/** The cooldown shown on an item button in seconds: slots 0 to 5, and 6 for the trinket. */
export function getItemSlotCooldown(unit: Unit, slotIndex: number): number {
  const held = slotIndex === TRINKET_INDEX ? unit.trinket : unit.inventory[slotIndex];
  if (!held) return 0;
  if (maxItemCharges(held.itemId) > 0 && !held.charges) return untilNextCharge(unit, held);
  if (slotIndex === TRINKET_INDEX || getItemDef(held.itemId)?.active) return held.cooldownRemaining;
  return Math.max(0, passiveCooldown(unit, held.itemId) ?? held.cooldownRemaining);
}

/** The full cooldown of an active for screens, which know the mode, but not the hero's items and runes. */
export function getItemCooldownInMode(
  { cooldown, affectedByCdr }: ItemActive,
  { urfMode }: Pick<ModeRules, 'urfMode'>,
): number {
  return cooldown * (urfMode && affectedByCdr ? RAPID_FIRE_COOLDOWN_SHARE : 1);
}

function untilNextCharge(unit: Unit, held: InventoryItem): number {
  const period = chargePeriodSec(held.itemId, unit.level);
  return Math.max(held.cooldownRemaining, period - (held.chargeTimer ?? 0), 0);
}

/** Passives whose cooldown is stored on the unit instead of the item. */
function passiveCooldown(unit: Unit, itemId: string): number | undefined {
  switch (itemId) {
    case 'i_ga':
      return unit.gaCooldown;
    case 'i_banshee':
      return unit.spellShieldCooldown;
    case 'i_sheen':
    case 'i_lich':
    case 'i_trinity':
      return unit.spellbladeCooldown;
    case 'i_hexdrinker':
    case 'i_lifeline':
    case 'i_maw':
    case 'i_seraph':
      return unit.lifelineCooldown;
    case 'i_luden':
      return unit.ludenCooldown;
    default:
      return undefined;
  }
}
