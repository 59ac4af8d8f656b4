import type { LaneId, PlayTeam } from '#core/model/basics';
import type { DoctrineUnitUpgrade } from '#core/model/doctrine';
import type { UnitBaseStats } from '#core/model/unit-stats';

/** All minions that can appear in a wave. */
export type MinionType =
  'melee' | 'ranged' | 'mage' | 'healer' | 'cannon' | 'warlord' | 'super' | 'super_ranged' | 'vanguard';

/** Taller than the others. Only these are worth a Smite, and each of them threatens a turret alone. */
export const LARGE_MINIONS: ReadonlySet<MinionType | undefined> = new Set<MinionType>([
  'cannon',
  'warlord',
  'super',
  'super_ranged',
]);

/** State of one lane minion. */
export interface MinionData {
  lane: LaneId;
  minionType: MinionType;
  /** Index of the next lane waypoint. */
  waypointIndex: number;
  goldReward: number;
  xpReward: number;
  retargetTimer: number;
  /** The hero it was called to attack. */
  aggroHeroId: number | null;
  aggroHeroUntil: number;
  baronEmpowered: boolean;
  doctrineTier: number;
  doctrinePoints: number;
  /** Number of the most upgraded stat; 0 if there is none. */
  dominantStat: number;
  doctrineAttackRank: number;
  doctrineRegenRank: number;
  scaleCount: number;
  /** Position across the lane: 0 is the centre line, negative and positive numbers are the two sides. */
  formationSlot?: number;
  healCooldown?: number;
  castAnimUntil?: number;
  /** Whether it is returning to its lane after it was lured away. */
  returningToLane?: boolean;
  /** Position where it started to fight a hero or summoned unit; absent if it fights neither. */
  aggroOriginX?: number | undefined;
  aggroOriginY?: number | undefined;
  /** When that target was last in range. */
  aggroLastAttackAt?: number | undefined;
  /** A hero it gave up chasing, and the time until which it ignores that hero. */
  leashIgnoreHeroId?: number | undefined;
  leashIgnoreUntil?: number;
  /** Damage per second it currently takes from enemy minions. */
  incomingMinionDps?: number;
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
