/*
 * Turns the compact status list of a hero into the fields the HUD reads. The range in which an
 * `iconId` lies decides how `remDeci` and `stacks` are understood, and each reader writes its part
 * into one shared `HudBuffData`. Optional fields stay unset until an entry needs them.
 */
import { getBuffIcon } from '#core/catalogs/status-icons';
import {
  ItemBadgeKind,
  LOST_QUEST_SLOT,
  NO_ULTIMATE_SLOT,
  SHOP_LOCK_SLOT,
  SPENT_REVIVE_SLOT,
} from '#shared/projection/item-badges';
import type { HudBuffData, HudBuffEntry, ItemSlotBadge } from '#shared/view/hud-buffs';
import { WIRE_ITEM_SLOTS, type WireBuff } from '#shared/wire/entity-record';
import {
  BUFF_ICON_CANNON_MODE,
  BUFF_ICON_CC_BASE,
  BUFF_ICON_ITEM_SLOT_BASE,
  BUFF_ICON_RECAST_BASE,
  BUFF_ICON_XP,
  ITEM_ENCHANT_IDS,
} from '#shared/wire/id-tables';
import { dequantizeBuffDuration } from '#shared/wire/quantizers';

/** Converts a hero's status list for display in the HUD; the inverse of `unitToWireBuffs`. */
export function decodeWireBuffs(buffs: readonly WireBuff[]): HudBuffData {
  const data: HudBuffData = { isDapengCannon: false, hudBuffs: [], marks: [] };
  for (const buff of buffs) {
    const { iconId, remDeci, stacks } = buff;
    // The bases are tested from the highest down, so each branch needs only a lower bound. Another
    // order would let a lower range swallow the higher ones.
    if (iconId >= BUFF_ICON_CC_BASE) {
      data.ccDurationSec = remDeci / 10;
      // Both numbers are tenths of a second. The maximum is never less than the time left: 30 left
      // with 25 in `stacks` gives 3 s for both.
      data.ccMaxDurationSec = Math.max(remDeci / 10, stacks / 10);
    } else if (iconId >= BUFF_ICON_RECAST_BASE) readRecast(data, buff);
    else if (iconId >= BUFF_ICON_ITEM_SLOT_BASE) readItemSlot(data, buff);
    else if (iconId === BUFF_ICON_CANNON_MODE) data.isDapengCannon = true;
    else if (iconId === BUFF_ICON_XP) data.xpRatio = Math.min(1, Math.max(0, stacks / 100));
    else readCatalogBuff(data, buff);
  }
  return data;
}

function readRecast(data: HudBuffData, { iconId, remDeci, stacks }: WireBuff): void {
  const index = iconId - BUFF_ICON_RECAST_BASE;
  const left = remDeci / 10;
  // The full time comes in fifths of a second, so 40 means 8 s.
  const whole = Math.max(left, stacks / 5);
  // Indexes 0 to 3 fill the skill arrays, 4 and 5 the spell arrays; higher ones are ignored.
  if (index < 4) {
    data.recastRemainSec ??= [0, 0, 0, 0];
    data.recastMaxSec ??= [0, 0, 0, 0];
    data.recastRemainSec[index] = left;
    data.recastMaxSec[index] = whole;
  } else if (index < 6) {
    data.spellRecastRemainSec ??= [0, 0];
    data.spellRecastMaxSec ??= [0, 0];
    data.spellRecastRemainSec[index - 4] = left;
    data.spellRecastMaxSec[index - 4] = whole;
  }
}

function readItemSlot(data: HudBuffData, { iconId, remDeci, stacks }: WireBuff): void {
  const slot = iconId - BUFF_ICON_ITEM_SLOT_BASE;
  if (slot === LOST_QUEST_SLOT) data.hasSoldQuestItem = true;
  if (slot === SPENT_REVIVE_SLOT) data.hasSpentRevive = true;
  if (slot === SHOP_LOCK_SLOT) data.isShopLocked = true;
  if (slot === NO_ULTIMATE_SLOT) data.lacksUltimate = true;
  // Later places have no badge or enchantment and must not write past the end of the arrays.
  if (slot >= WIRE_ITEM_SLOTS) return;
  data.itemSlotBadges ??= new Array(WIRE_ITEM_SLOTS).fill(null);
  data.itemSlotEnchants ??= new Array(WIRE_ITEM_SLOTS).fill(null);
  // The low three bits hold the enchantment's index plus one, the next three the badge kind. 18
  // gives index 1 and kind 2 (`Tear`); 0 in the low bits gives index -1 and thus no enchantment.
  const enchant = ITEM_ENCHANT_IDS[(remDeci & 7) - 1];
  if (enchant) data.itemSlotEnchants[slot] = enchant;
  const badge = toBadge((remDeci >> 3) & 7, stacks);
  if (badge) data.itemSlotBadges[slot] = badge;
}

function toBadge(kind: number, value: number): ItemSlotBadge | undefined {
  switch (kind) {
    case ItemBadgeKind.Stacks:
      return { kind: 'stacks', value };
    case ItemBadgeKind.Tear:
      // `badgeOf` halves this value and `appendSlot` rounds it down, so 361 is sent as 180 and
      // shown as 360.
      return { kind: 'tear', value: value * 2 };
    case ItemBadgeKind.Energize:
      return { kind: 'energize', value };
    case ItemBadgeKind.Quest:
      return { kind: 'quest', value: value * 2 };
    default:
      return undefined;
  }
}

function readCatalogBuff(data: HudBuffData, { iconId, remDeci, stacks }: WireBuff): void {
  const icon = getBuffIcon(iconId);
  if (!icon) return;
  const entry: HudBuffEntry = { ...icon, remainingSec: dequantizeBuffDuration(remDeci, icon), stacks };
  data.hudBuffs.push(entry);
  // Marks appear in both lists as the same object, so a change to one shows in the other.
  if (icon.isMark) data.marks.push(entry);
}
