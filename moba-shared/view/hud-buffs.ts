import type { BuffIconEntry } from '#core/catalogs/status-icons';

/** A status as displayed in the HUD: its catalog entry and remaining time. */
export interface HudBuffEntry extends BuffIconEntry {
  /** 0 for states that do not expire. */
  remainingSec: number;
  stacks: number;
}

/**
 * The counter shown on an item slot. Maximum values are 360 for mana, 500 for quests and 100 for charge.
 */
export interface ItemSlotBadge {
  kind: 'stacks' | 'tear' | 'energize' | 'quest';
  value: number;
}

/** The information in a hero's status list; fields are absent if there is no such entry. */
export interface HudBuffData {
  /** Remaining seconds of the strongest crowd control. */
  ccDurationSec?: number;
  ccMaxDurationSec?: number;
  /** Whether the hero is in its cannon form. */
  isDapengCannon: boolean;
  /** Progress within the level, 0 to 1. */
  xpRatio?: number;
  hudBuffs: HudBuffEntry[];
  /** The entries of `hudBuffs` that are marks. */
  marks: HudBuffEntry[];
  /** Seconds left to cast Q, W, E, R a second time; 0 if not possible. */
  recastRemainSec?: number[];
  recastMaxSec?: number[];
  spellRecastRemainSec?: number[];
  spellRecastMaxSec?: number[];
  /** Six inventory slots and the trinket. */
  itemSlotBadges?: (ItemSlotBadge | null)[];
  itemSlotEnchants?: (string | null)[];
  hasSoldQuestItem?: boolean;
  /** The item that revives its holder recharges. */
  hasSpentRevive?: boolean;
  /** The hero may not trade again before it dies. */
  isShopLocked?: boolean;
  /** The ultimate cools down or isn't learned. */
  lacksUltimate?: boolean;
}
