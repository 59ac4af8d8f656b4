import type { DragonElement } from '#core/model/systems';

export type MonsterType =
  | 'blue_main'
  | 'blue_small'
  | 'red_main'
  | 'red_small'
  | 'wolf_big'
  | 'wolf_small'
  | 'bird_big'
  | 'bird_small'
  | 'golem_big'
  | 'golem_small'
  | 'gromp'
  | 'crab'
  | 'dragon'
  | 'elder_dragon'
  | 'pioneer'
  | 'baron';

/** "soft": it walks home, but can be drawn back into the fight. "hard": it cannot be stopped any more. */
export type MonsterResetPhase = 'none' | 'soft' | 'hard';

/** State of a jungle monster. Monsters in stage fights only use the required fields. */
export interface MonsterData {
  campId: string;
  monsterType: MonsterType;
  /** Whether it is the main monster of its camp. */
  isLarge: boolean;
  /** True for dragons, the rift pioneer and the baron. */
  isEpic: boolean;
  /** The position to which it returns. */
  spawnX: number;
  spawnY: number;
  /** Centre of its leash; defaults to the spawn point. */
  campX?: number;
  campY?: number;
  spawnFacing?: number;
  leashRadius: number;
  goldReward: number;
  xpReward: number;
  dragonElement?: DragonElement | undefined;

  // The fight.
  aggroTargetId: number | null;
  lastDamagedByHeroAt: number;
  lastAttackerId?: number | null;
  /** When it last started an attack. */
  lastAttackDealtAt?: number;
  /** Damage dealt to it by each hero since its last full reset. */
  threatTable?: Map<number, number>;
  aggroSwitchCount?: number;
  lastTargetSwitchAt?: number;
  /** 1, or 2 after an epic monster has lost half its health. */
  phase?: number;
  wakeRoarDone?: boolean;
  attackCount?: number;
  /** Seconds until its special attacks are ready. */
  skillTimer1: number;
  skillTimer2: number;
  skillTimer3?: number;

  // Patience and the way home.
  /** 100 when calm; it gives up the fight at 0. */
  patience: number;
  patienceGraceUntil?: number | undefined;
  /** Since when the fight has been at the camp. */
  inCampSince?: number | undefined;
  resetting: boolean;
  resetPhase?: MonsterResetPhase;
  softResetUntil?: number | undefined;
  resetUntargetableUntil: number;

  /**
   * The rift pioneer's weak spot: the time until which it is exposed, and the earliest time of the next
   * one.
   */
  eyeOpenUntil?: number;
  eyeCooldownUntil?: number;
  /** Direction in which the crab walks along the river: 1 or -1. */
  crabPatrolDir?: number;

  /** The monster's current animation and when it ends. */
  animAction?: 'roar' | 'cast1' | 'cast2';
  animActionUntil?: number;
}
