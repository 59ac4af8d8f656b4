import { ITEM_CATALOG } from '#core/catalogs/item-catalog';
import {
  INVENTORY_SLOT_COUNT,
  type InventoryItem,
  type ItemDefinition,
  TRINKET_INDEX,
} from '#core/model/items';
import type { Unit } from '#core/model/unit';
import type { WireBuff } from '#shared/wire/entity-record';
import { BUFF_ICON_ITEM_SLOT_BASE, ITEM_ENCHANT_IDS } from '#shared/wire/id-tables';

/**
 * Types of counters shown on item slots. Those for mana and quest progress are sent as half their value.
 */
export const ItemBadgeKind = { None: 0, Stacks: 1, Tear: 2, Energize: 3, Quest: 4 } as const;

/** The place after the trinket: present if the hero has sold the item of the support quest. */
export const LOST_QUEST_SLOT = TRINKET_INDEX + 1;
/** The place after that: present while the item that revives its holder recharges. */
export const SPENT_REVIVE_SLOT = TRINKET_INDEX + 2;
/** The next one: present if the hero may not trade again before it dies, even at its fountain. */
export const SHOP_LOCK_SLOT = TRINKET_INDEX + 3;
/** The last one: present while the ultimate cools down or isn't learned. Only the hero's team is told. */
export const NO_ULTIMATE_SLOT = TRINKET_INDEX + 4;

type BadgeSource = 'tear' | 'glory' | 'energize' | 'quest' | 'stacks' | 'charges';

const BADGE_SOURCES: ReadonlyMap<string, BadgeSource> = new Map(
  ITEM_CATALOG.map((item) => [item.id, badgeSourceOf(item)]),
);

/** Adds the counter and enchantment of each item slot that has one. */
export function appendItemSlotBadges(unit: Unit, list: WireBuff[]): void {
  for (let slot = 0; slot < INVENTORY_SLOT_COUNT; slot++)
    appendSlot(unit, slot, unit.inventory?.[slot], list);
  appendSlot(unit, TRINKET_INDEX, unit.trinket, list);
  if (unit.soldQuestItemLocked) list.push(factAt(LOST_QUEST_SLOT));
  if (unit.gaCooldown > 0) list.push(factAt(SPENT_REVIVE_SLOT));
  if (unit.leftFountainSinceRespawn) list.push(factAt(SHOP_LOCK_SLOT));
}

export function factAt(slot: number): WireBuff {
  return { iconId: BUFF_ICON_ITEM_SLOT_BASE + slot, remDeci: 0, stacks: 1 };
}

function appendSlot(
  unit: Unit,
  slot: number,
  held: InventoryItem | null | undefined,
  list: WireBuff[],
): void {
  if (!held) return;
  const enchant = held.enchantId ? ITEM_ENCHANT_IDS.indexOf(held.enchantId) + 1 : 0;
  const badge = badgeOf(unit, held);
  if (enchant === 0 && badge.kind === ItemBadgeKind.None) return;
  list.push({
    iconId: BUFF_ICON_ITEM_SLOT_BASE + slot,
    remDeci: enchant | (badge.kind << 3),
    stacks: Math.min(255, Math.max(0, Math.floor(badge.value) || 0)),
  });
}

const BADGE: { kind: number; value: number } = { kind: 0, value: 0 };

/** The returned record is reused by the next call. */
function badgeOf(unit: Unit, held: InventoryItem): typeof BADGE {
  switch (BADGE_SOURCES.get(held.itemId)) {
    case 'tear':
      return badge(ItemBadgeKind.Tear, unit.tearManaStacks / 2);
    case 'glory':
      return badge(ItemBadgeKind.Stacks, unit.gloryStacks);
    case 'energize':
      return badge(ItemBadgeKind.Energize, unit.energizeStacks);
    case 'quest':
      return badge(ItemBadgeKind.Quest, (held.questGold ?? 0) / 2);
    case 'stacks':
      return badge(ItemBadgeKind.Stacks, held.stacks);
    default:
      return held.charges === undefined
        ? badge(ItemBadgeKind.None, 0)
        : badge(ItemBadgeKind.Stacks, held.charges);
  }
}

function badge(kind: number, value: number): typeof BADGE {
  BADGE.kind = kind;
  BADGE.value = value;
  return BADGE;
}

function badgeSourceOf({ id, category, uniquePassives = [] }: ItemDefinition): BadgeSource {
  if (uniquePassives.includes('p_mana_charge')) return 'tear';
  if (id === 'i_dark_seal' || id === 'i_mejai') return 'glory';
  if (uniquePassives.some((passive) => passive.startsWith('p_energize'))) return 'energize';
  if (id === 'i_sup1' || id === 'i_sup2') return 'quest';
  return category === 'consumable' ? 'stacks' : 'charges';
}
