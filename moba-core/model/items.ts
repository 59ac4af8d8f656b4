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

/** An item as the content tables write it; `normalizeItemDef` fills in the rest. */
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
  /** How many of it one hero may hold in all slots together. */
  maxStack?: number;
  sellable?: boolean;
  sellPrice?: number;
  tags?: readonly string[];
  /** In force once, however many copies are held. */
  uniquePassives?: readonly string[];
  /** Every held copy counts. */
  passives?: readonly string[];
  active?: ItemActive;
  limitGroup?: ItemLimitGroup;
  /** 1 for plain boots, 2 for finished ones, which carry enchants. */
  bootTier?: number;
  /** Hero level needed; enforced for trinkets. */
  minLevel?: number;
  requiresSmite?: boolean;
  forbidsSmite?: boolean;
  notDirectlyPurchasable?: boolean;
  tacticalDescZh?: string;
  tacticalDescEn?: string;
  /** Cooldown that the passive of an item without active runs on; screens draw it as a ring. */
  passiveCooldown?: number;
}

export interface ItemDefinition extends RawItemDefinition {
  from: readonly string[];
  maxStack: number;
  sellable: boolean;
  sellPrice: number;
  tags: readonly string[];
}

/** The active ability of an item: its numbers. Names and descriptions are in `ITEM_ACTIVES`. */
export interface ItemActive {
  id: string;
  cooldown: number;
  /** The cooldown is scaled by the hero's `itemActiveCdrMult`. */
  affectedByCdr: boolean;
  usableWhileDead: boolean;
  range?: number;
  radius?: number;
  /** How the touch input aims it. */
  targetKind?: 'none' | 'unit' | 'point';
  targetFilter?: 'ally' | 'enemy';
}

export interface ItemActiveInfo {
  id: string;
  /** Cooldown group; an active without one is a group of its own. */
  uniqueGroup?: string;
  nameZh: string;
  nameEn: string;
  descZh: string;
  descEn: string;
  usableWhileCc?: 'none' | 'stasis' | 'qss';
  usableWhileDead?: boolean;
}

export interface ItemPassiveInfo {
  nameZh: string;
  nameEn: string;
  descZh: string;
  descEn: string;
  unique: boolean;
  /** Of one group only the passive with the highest priority is in force. */
  uniqueGroup?: string;
  /** 1 when absent. */
  priority?: number;
}

/** What one item slot, or the trinket slot, holds. */
export interface InventoryItem {
  itemId: string;
  stacks: number;
  /** Seconds until the item's active is ready; up to 0.05 counts as ready. */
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
/** Where a list of all that a hero holds has the trinket: behind the bag. */
export const TRINKET_INDEX = INVENTORY_SLOT_COUNT;

/** A trade that can be taken back, with the hero's state before it. */
export interface ShopUndoEntry {
  kind: 'buy' | 'sell';
  itemId: string;
  /** Minus the price of a purchase, plus the refund of a sale. */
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
  /** Infinite when the hero cannot buy the item at all. */
  cost: number;
  /** Slots that the purchase takes, in the order in which they were found. */
  consumedSlots: number[];
}
