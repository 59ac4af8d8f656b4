import type { BuffIconCategory } from '#core/content/catalogs/status-icons';

/** A status as the HUD and the unit overlay show it: its catalog entry and what is left of it. */
export interface HudBuffEntry {
  iconId: number;
  key: string;
  nameZh: string;
  nameEn: string;
  shortZh?: string;
  descZh?: string;
  descEn?: string;
  isDebuff: boolean;
  /** Shown over the unit. */
  isMark?: boolean;
  category: BuffIconCategory;
  color: string;
  maxDurationSec?: number;
  /** 0 for states without an end. */
  remainingSec: number;
  stacks: number;
}

/** Counter on an item slot. Tear and quest values are out of 360 and 500, energize out of 100. */
export interface ItemSlotBadge {
  kind: 'stacks' | 'tear' | 'energize' | 'quest';
  value: number;
}

/** What a hero's status list tells; members are absent unless the list has such an entry. */
export interface HudBuffData {
  /** The strongest crowd control on the hero, in seconds. */
  ccDurationSec?: number;
  ccMaxDurationSec?: number;
  /** The hero's cannon form is on. */
  isDapengCannon: boolean;
  /** Progress within the level, 0 to 1. */
  xpRatio?: number;
  hudBuffs: HudBuffEntry[];
  /** Those of `hudBuffs` that are marks. */
  marks: HudBuffEntry[];
  /** Recast windows of Q, W, E, R; 0 without one. */
  recastRemainSec?: number[];
  recastMaxSec?: number[];
  spellRecastRemainSec?: number[];
  spellRecastMaxSec?: number[];
  /** Six inventory slots and the trinket. */
  itemSlotBadges?: (ItemSlotBadge | null)[];
  itemSlotEnchants?: (string | null)[];
}
