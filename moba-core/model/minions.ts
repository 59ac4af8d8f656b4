import type { LaneId, PlayTeam } from '#core/model/basics';
import type { DoctrineUnitUpgrade } from '#core/model/doctrine';
import type { UnitBaseStats } from '#core/model/unit-stats';

/** Every minion that a wave can hold. */
export type MinionType =
  | 'melee'
  | 'ranged'
  | 'mage'
  | 'healer'
  | 'cannon'
  | 'warlord'
  | 'super'
  | 'super_ranged'
  | 'vanguard';

/** State of one lane minion. */
export interface MinionData {
  lane: LaneId;
  minionType: MinionType;
  /** The lane waypoint that it walks to. */
  waypointIndex: number;
  goldReward: number;
  xpReward: number;
  retargetTimer: number;
  /** The hero that it was called to fight. */
  aggroHeroId: number | null;
  aggroHeroUntil: number;
  baronEmpowered: boolean;
  doctrineTier: number;
  doctrinePoints: number;
  /** Number of the strongest upgraded stat; 0 for none. */
  dominantStat: number;
  doctrineAttackRank: number;
  doctrineRegenRank: number;
  scaleCount: number;
  /** Place across the lane: 0 the centre line, negative and positive the two sides. */
  formationSlot?: number;
  healCooldown?: number;
  castAnimUntil?: number;
  /** Working state of movement and targeting, owned by the lane rules. */
  // biome-ignore lint/suspicious/noExplicitAny: each key belongs to one lane file
  [key: string]: any;
}

export interface MinionSpawnRequest {
  team: PlayTeam;
  lane: LaneId;
  minionType: MinionType;
  x: number;
  y: number;
  baseStats: UnitBaseStats;
  goldReward: number;
  xpReward: number;
  unitUpgrade?: DoctrineUnitUpgrade | undefined;
  scaleCount?: number;
}
