import type { LaneId, PlayTeam } from '#core/model/basics';
import type { DoctrineUnitUpgrade } from '#core/model/doctrine';
import type { UnitBaseStats } from '#core/model/unit-stats';

/** Every minion that a wave can hold. */
export type MinionType =
  'melee' | 'ranged' | 'mage' | 'healer' | 'cannon' | 'warlord' | 'super' | 'super_ranged' | 'vanguard';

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
  /** On its way back to the lane, after it was drawn too far off; absent counts as false. */
  returningToLane?: boolean;
  /** Where it stood when it began to fight a hero or summon; absent while it fights neither. */
  aggroOriginX?: number | undefined;
  aggroOriginY?: number | undefined;
  /** When that hero or summon was last within reach. */
  aggroLastAttackAt?: number | undefined;
  /** A hero that it chased too far, and until when it leaves it alone. */
  leashIgnoreHeroId?: number | undefined;
  leashIgnoreUntil?: number;
  /** Where its last step began, and when; how long it has been held up, and which way it goes round the others. */
  lastStepX?: number;
  lastStepY?: number;
  lastStepAt?: number;
  heldUpTicks?: number;
  asideUntil?: number;
  asideSide?: number;
  /** Damage per second that enemy minions deal to it now. */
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
