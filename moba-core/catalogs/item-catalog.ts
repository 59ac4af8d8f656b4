import { BOOTS_ITEMS, ENCHANT_ITEMS } from '#core/catalogs/items/boots-and-enchants';
import { EPIC_ITEMS } from '#core/catalogs/items/epics';
import { LEGENDARY_DEFENCE_ITEMS } from '#core/catalogs/items/legendary-defence';
import { LEGENDARY_MAGIC_ITEMS } from '#core/catalogs/items/legendary-magic';
import { LEGENDARY_PHYSICAL_ITEMS } from '#core/catalogs/items/legendary-physical';
import { CONSUMABLE_ITEMS, QUEST_ITEMS, TRINKET_ITEMS } from '#core/catalogs/items/quest-and-consumables';
import { BASIC_ITEMS, STARTER_ITEMS } from '#core/catalogs/items/starters-and-basics';
import type { ItemDefinition, RawItemDefinition } from '#core/model/items';

export { ITEM_ACTIVES } from '#core/catalogs/item-actives';
export { ITEM_PASSIVES } from '#core/catalogs/item-passives';

// The catalog below is built when this module loads, so everything it uses must be declared before it.
const STAT_TAGS: readonly (readonly [string, readonly (keyof RawItemDefinition['stats'])[]])[] = [
  ['ad', ['ad']],
  ['ap', ['ap']],
  ['as', ['as']],
  ['crit', ['crit']],
  ['lifesteal', ['ls', 'sv', 'omnivamp']],
  ['armor_pen', ['armorPenFlat', 'armorPenPct']],
  ['magic_pen', ['magicPenFlat', 'magicPenPct']],
  ['hp', ['hp', 'hpRegen5']],
  ['armor', ['armor']],
  ['mr', ['mr']],
  ['mana', ['mp', 'mpRegen5']],
  ['cdr', ['cdr']],
  ['ms', ['ms', 'msPct']],
  ['tenacity', ['tenacity']],
  ['heal_shield', ['healPowerBonus', 'healReceivedBonus', 'shieldReceivedBonus']],
];

const PASSIVE_TAGS: readonly (readonly [string, readonly string[]])[] = [
  ['grievous', ['p_gw_phys', 'p_gw_magic', 'p_thorn']],
  ['armor_pen', ['p_dirk', 'p_youmuu', 'p_collector', 'p_lw', 'p_bc']],
  ['magic_pen', ['p_boot_sorc', 'p_void']],
  ['tenacity', ['p_boot_merc', 'p_lifeline_soulguard']],
  ['heal_shield', ['p_heal_power_10', 'p_heal_power_12', 'p_spirit_armor', 'p_censer']],
  ['onhit', ['p_recurve', 'p_botrk', 'p_wits', 'p_stinger_fang', 'p_hurricane']],
  ['vision', ['p_sup1', 'p_sup2']],
];

/**
 * Every item of the game. Items are sent over the network by their position plus one, so new ones must be
 * added at the end.
 */
export const ITEM_CATALOG: readonly ItemDefinition[] = [
  ...STARTER_ITEMS,
  ...BASIC_ITEMS,
  ...EPIC_ITEMS,
  ...LEGENDARY_PHYSICAL_ITEMS,
  ...LEGENDARY_MAGIC_ITEMS,
  ...LEGENDARY_DEFENCE_ITEMS,
  ...BOOTS_ITEMS,
  ...ENCHANT_ITEMS,
  ...QUEST_ITEMS,
  ...CONSUMABLE_ITEMS,
  ...TRINKET_ITEMS,
].map(normalizeItemDef);

export const ITEM_DEFS_BY_ID: ReadonlyMap<string, ItemDefinition> = new Map(
  ITEM_CATALOG.map((item) => [item.id, item]),
);

const NUMERIC_IDS: ReadonlyMap<string, number> = new Map(
  ITEM_CATALOG.map((item, index) => [item.id, index + 1]),
);

export function getItemDef(itemId: string): ItemDefinition | undefined {
  return ITEM_DEFS_BY_ID.get(itemId);
}

/** Position in the catalog plus one; 0 for an unknown item. */
export function getItemNumericId(itemId: string): number {
  return NUMERIC_IDS.get(itemId) ?? 0;
}

/** The item of a numeric id; nothing for 0 and numbers outside the catalog. */
export function getItemByNumericId(numericId: number): ItemDefinition | undefined {
  return ITEM_CATALOG[numericId - 1];
}

/** What an item costs beyond its direct components. */
export function computeItemOwnCost(itemId: string): number {
  const item = getItemDef(itemId);
  if (!item) return 0;
  let components = 0;
  for (const id of item.from) components += getItemDef(id)?.cost ?? 0;
  return Math.max(0, item.cost - components);
}

/** 70 % of a price in whole numbers: in floating point, 0.7 x 1300 would give slightly less than 910. */
export function getRegularRefund(cost: number): number {
  return Math.floor((7 * cost) / 10);
}

/** Fills in the defaults of a content record. */
export function normalizeItemDef(raw: RawItemDefinition): ItemDefinition {
  const sellable = raw.sellable ?? (raw.category !== 'consumable' && raw.category !== 'trinket');
  return {
    ...raw,
    from: raw.from ?? [],
    maxStack: raw.maxStack ?? 1,
    sellable,
    sellPrice: raw.sellPrice ?? (sellable ? getRegularRefund(raw.cost) : 0),
    tags: computeItemTags(raw),
  };
}

/** Shop filter tags: the record's own, plus those implied by its stats, category and passives. */
export function computeItemTags(item: RawItemDefinition): string[] {
  const tags = new Set(item.tags);
  for (const [tag, keys] of STAT_TAGS) {
    if (keys.some((key) => item.stats[key])) tags.add(tag);
  }
  if (item.active) tags.add('active');
  if (item.category === 'starter' || item.category === 'jungle' || item.category === 'support') {
    tags.add(item.category);
  }
  if (item.category === 'trinket') tags.add('vision');
  for (const passive of [...(item.passives ?? []), ...(item.uniquePassives ?? [])]) {
    for (const [tag, passives] of PASSIVE_TAGS) {
      if (passives.includes(passive)) tags.add(tag);
    }
  }
  return [...tags];
}
