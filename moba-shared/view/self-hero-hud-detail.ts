import type { PlayTeam } from '#core/model/basics';
import type { HudBuffEntry, ItemSlotBadge } from '#shared/view/hud-buffs';
import type { ViewChannelKind, ViewShieldType } from '#shared/view/interpolated-unit';

/** Data about the local hero shown in the HUD. The adventure modes only provide the required fields. */
export interface SelfHeroHudDetail {
  entityId: number;
  heroId: string;
  team: PlayTeam;
  level: number;
  hp: number;
  maxHp: number;
  mp: number;
  maxMp: number;
  shield: number;
  shieldType?: ViewShieldType;
  gold: number;
  cs: number;
  kills: number;
  deaths: number;
  assists: number;
  respawnSec: number;

  skillPoints: number;
  /** Ranks of Q, W, E, R. */
  skillLevels: number[];
  /** By cast slot: 0-3 skills, 4-5 summoner spells, 6-11 inventory, 12 trinket. */
  cooldownsSec: number[];
  skillMaxCooldownsSec: number[];
  skillCosts: number[];
  skillRanges: number[];
  /** Seconds left to use Q, W, E, R and both summoner spells a second time. */
  recastRemainSec?: number[];
  recastMaxSec?: number[];
  spellRecastRemainSec?: number[];
  spellRecastMaxSec?: number[];

  ad: number;
  ap: number;
  armor: number;
  mr: number;
  attackSpeed: number;
  moveSpeed: number;
  critPct: number;
  cdrPct: number;
  attackRange: number;
  rangeType: 'melee' | 'ranged';

  /** Item numbers in the network format: six inventory slots, then the trinket. */
  items: number[];
  itemSlotBadges?: (ItemSlotBadge | null)[];
  itemSlotEnchants?: (string | null)[];
  /** The shop no longer sells the item of the support quest to this hero. */
  hasSoldQuestItem?: boolean;
  /** Leaves the minions of the lane to a teammate. */
  isSupport?: boolean;
  undoDepth: number;
  wardCount: number;
  inShopZone: boolean;
  inBaseDoctrineZone?: boolean;

  recalling: boolean;
  channelKind?: ViewChannelKind;
  castRemainSec?: number;
  castMaxSec?: number;
  /** `WireCcFlags`. */
  ccFlags: number;
  formId?: string;
  buffs?: HudBuffEntry[];
  /** Progress within the level, 0 to 1. */
  xpRatio?: number;
}

/** A cooldown or a time for a second cast counts as over when this many seconds are left. */
export const OVER_SEC = 0.05;

/** The trinket's button then summons the siege pioneer, in place of what the trinket does. */
export function isPioneerEyeHeld(self: Pick<SelfHeroHudDetail, 'buffs'> | null | undefined): boolean {
  return self?.buffs?.some(({ key }) => key === 'pioneer_eye') ?? false;
}
