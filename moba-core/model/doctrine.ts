/*
 * Declares only types, so nothing here exists at run time and no range named in a comment is
 * enforced. A team's state holds two lane plans, active and pending, and one upgrade record per
 * minion type. The snapshot repeats much of that state but gives remaining seconds where the state
 * keeps ready times. Orders arrive as loosely typed commands and are answered by a result that
 * either succeeded or carries a reason.
 */
import type { LaneId, PlayTeam } from '#core/model/basics';

/** Records for the upgrades that a support commander gives to lane minions. */

export type DoctrineBaseType = 'melee' | 'ranged' | 'mage';
export type DoctrineSpecialType = 'healer' | 'cannon' | 'warlord';
/**
 * Keys the `units` records of state and snapshot, so a type added to either union needs an entry
 * wherever such a record is built.
 */
export type DoctrineMinionType = DoctrineBaseType | DoctrineSpecialType;
export type DoctrineStat = 'attack' | 'health' | 'defense' | 'regen' | 'attackSpeed' | 'moveSpeed';

/** Number of each regular minion in a wave: 1 to 4 each, six in total. */
export interface LaneComposition {
  /**
   * With at least one of each kind, the most uneven wave is 4 + 1 + 1 = 6; an even one is 2 + 2 +
   * 2.
   */
  melee: number;
  ranged: number;
  mage: number;
}

export interface LaneDoctrineConfig {
  composition: LaneComposition;
  /**
   * Chosen apart from the composition, whose counts cover only the regular kinds.
   */
  specialUnit: DoctrineSpecialType;
}

export interface DoctrineUnitUpgrade {
  /** 1 to 5. */
  tier: number;
  /** Rank 0 to 5 of each stat. */
  stats: Record<DoctrineStat, number>;
}

export interface DoctrineTierInfo {
  essenceCost: number;
  titleZh: string;
  maxStatPoints: number;
  hpPctBonus: number;
  adPctBonus: number;
  armorBonus: number;
  mrBonus: number;
  bonusKillGold: number;
}

export interface DoctrineTeamState {
  team: PlayTeam;
  revision: number;
  supportHeroId: number | null;
  supportPlayerId: string | null;
  supportName: string;
  /** The last hero whose player gave an order. */
  orderedByHeroId: number | null;
  isCommanderHome: boolean;
  spiritEssence: number;
  crystalsCollected: number;
  trainingSeeded: boolean;
  passiveAccSec: number;
  goldInfuseReadyAt: number;
  /**
   * Kept per lane, so each lane can become ready at a different time.
   */
  laneSaveReadyAt: Record<LaneId, number>;
  fallbackToDefault: boolean;
  activeLanes: Record<LaneId, LaneDoctrineConfig>;
  pendingLanes: Record<LaneId, LaneDoctrineConfig>;
  units: Record<DoctrineMinionType, DoctrineUnitUpgrade>;
  lastSummary: string;
  lastUpdatedAt: number;
  lastActorName: string;
  lastBotDecisionAt: number;
}

/** The bonuses an upgrade gives to new minions. */
export interface DoctrineUnitModifiers {
  modifiers: {
    hpPct: number;
    adPct: number;
    armor: number;
    mr: number;
    hpRegen5: number;
    as: number;
    msPct: number;
  };
  bonusGoldReward: number;
  visualScale: number;
  totalPoints: number;
  dominantStat: number;
  tier: number;
  attackRank: number;
  regenRank: number;
}

export interface DoctrineTeamSnapshot {
  team: PlayTeam;
  revision: number;
  supportHeroId: number | null;
  supportPlayerId: string | null;
  supportName: string;
  spiritEssence: number;
  maxSpiritEssence: number;
  crystalsCollected: number;
  goldInfuseRemainSec: number;
  laneSchemeCooldownRemainSec: Record<LaneId, number>;
  saveCooldownRemainSec: number;
  fallbackToDefault: boolean;
  nextWaveInSec: number;
  waveNumber: number;
  activeLanes: Record<LaneId, LaneDoctrineConfig>;
  pendingLanes: Record<LaneId, LaneDoctrineConfig>;
  units: Record<DoctrineMinionType, DoctrineUnitUpgrade>;
  lastSummary: string;
  lastUpdatedAt: number;
  lastActorName: string;
}

/**
 * An order from a player to the support commander system. It comes from outside, so every field must be
 * checked.
 */
export interface DoctrineCommand {
  kind: string;
  /**
   * A plain string, as are `stat` and `lane`: each must be narrowed to its union before it may
   * index a record keyed by that union.
   */
  unitType?: string;
  stat?: string;
  lane?: string;
  composition?: LaneComposition;
  specialUnit?: string;
  open?: boolean;
}

export type DoctrineAction =
  | 'crystal_pickup'
  | 'infuse_gold'
  | 'upgrade_unit'
  | 'invest_stat'
  | 'reset_stats'
  | 'save_lane'
  | 'afk_fallback'
  | 'bot_auto';

/**
 * Test `ok` first: `reason` exists only on a failure, and the other fields only on a success,
 * where each may still be absent.
 */
export type DoctrineCommandResult =
  | { ok: true; summary?: string; lane?: LaneId | 'all'; action?: DoctrineAction }
  | { ok: false; reason: string };

export interface DoctrineNotice {
  team: PlayTeam;
  actorId: number;
  actorName: string;
  /**
   * "all" is not a `LaneId`, so handle it before using this value as a key of a lane record.
   */
  lane: LaneId | 'all';
  action: DoctrineAction;
  summary: string;
  nextWaveSec: number;
}
