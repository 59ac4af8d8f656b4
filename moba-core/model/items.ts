import type { ItemLimitGroup } from '#core/model/balance-rules';
import type { StatModifiers } from '#core/model/unit-stats';

export type ItemCategory =
  | 'starter'
  | 'basic'
  | 'epic'
  | 'legendary'
  | 'boots'
  | 'enchant'
  | 'jungle'
  | 'support'
  | 'consumable'
  | 'trinket';

/** An item as written in the content tables; `normalizeItemDef` fills in defaults. */
export interface RawItemDefinition {
  /** "i_" items, "t_" trinkets, "c_" consumables. */
  id: string;
  name: string;
  nameEn?: string;
  category: ItemCategory;
  /** Full price, components included. */
  cost: number;
  stats: StatModifiers;
  /** Recipe components, in order. */
  from?: readonly string[];
  /** Maximum number one hero may hold across all slots. */
  maxStack?: number;
  sellable?: boolean;
  sellPrice?: number;
  tags?: readonly string[];
  /** Active only once, however many copies are held. */
  uniquePassives?: readonly string[];
  /** Applied for every copy held. */
  passives?: readonly string[];
  active?: ItemActive;
  limitGroup?: ItemLimitGroup;
  /** 1 for basic boots, 2 for finished ones, which can be enchanted. */
  bootTier?: number;
  /** Required hero level; only checked for trinkets. */
  minLevel?: number;
  requiresSmite?: boolean;
  forbidsSmite?: boolean;
  notDirectlyPurchasable?: boolean;
  tacticalDescZh?: string;
  tacticalDescEn?: string;
  /** Cooldown of the passive, shown on the item's button if it has no active. */
  passiveCooldown?: number;
}

export interface ItemDefinition extends RawItemDefinition {
  from: readonly string[];
  maxStack: number;
  sellable: boolean;
  sellPrice: number;
  tags: readonly string[];
}

/** Numbers of an item's active ability. Names and descriptions are in `ITEM_ACTIVES`. */
export interface ItemActive {
  id: string;
  cooldown: number;
  /** Whether the hero's `itemActiveCdrMult` applies. */
  affectedByCdr: boolean;
  usableWhileDead: boolean;
  range?: number;
  radius?: number;
  /** How the player aims it. */
  targetKind?: 'none' | 'unit' | 'point';
  /** Whom it is meant for. Buttons without aiming choose their target by this. */
  targetFilter?: 'ally' | 'enemy';
}

export interface ItemActiveInfo {
  id: string;
  /** Actives of one group share a cooldown; without a group an active has its own. */
  uniqueGroup?: string;
  nameZh: string;
  nameEn: string;
  descZh: string;
  descEn: string;
  /** Only a mark in the shop; `mayUseItemActive` has the rule. */
  usableWhileCc?: 'none' | 'stasis' | 'qss';
  /** Only repeats the flag of the item's `ItemActive`, which is the one that counts. */
  usableWhileDead?: boolean;
}

export interface ItemPassiveInfo {
  nameZh: string;
  nameEn: string;
  descZh: string;
  descEn: string;
  unique: boolean;
  /** Only the passive with the highest priority in its group is active. */
  uniqueGroup?: string;
  /** 1 when absent. */
  priority?: number;
}

/** The content of one item slot or the trinket slot. */
export interface InventoryItem {
  itemId: string;
  stacks: number;
  /** Seconds until the active is ready; 0.05 or less counts as ready. */
  cooldownRemaining: number;
  purchasedAt: number;
  /** Enchant on boots of tier 2. */
  enchantId?: string;
  charges?: number;
  maxCharges?: number;
  chargeTimer?: number;
  /** Progress of the support quest. */
  questGold?: number;
}

/** The six item slots of a hero. */
export type InventorySlots = (InventoryItem | null)[];

export const INVENTORY_SLOT_COUNT = 6;
export const BAG_SLOTS: readonly number[] = [0, 1, 2, 3, 4, 5];
/** Position of the trinket in lists of everything a hero holds: after the item slots. */
export const TRINKET_INDEX = INVENTORY_SLOT_COUNT;

/** A trade that can be undone, with the hero's state before it. */
export interface ShopUndoEntry {
  kind: 'buy' | 'sell';
  itemId: string;
  /** Negative price of a purchase, or refund of a sale. */
  goldDelta: number;
  slotIndex: number;
  prevInventory: InventorySlots;
  prevTrinket: InventoryItem | null;
  prevSoldQuestLocked: boolean;
  prevGloryStacks: number;
  prevTearManaStacks: number;
  prevHp: number;
  prevMp: number;
  timestamp: number;
}

export interface ItemPurchaseCost {
  /** Infinite if the hero cannot buy the item at all. */
  cost: number;
  /** Slots whose items are used up by the purchase. */
  consumedSlots: number[];
}
