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

/** "soft": it walks home and can be drawn back into the fight. "hard": nothing stops it any more. */
export type MonsterResetPhase = 'none' | 'soft' | 'hard';

/** State of one jungle monster. Monsters of stage fights fill only the fields without a question mark. */
export interface MonsterData {
  campId: string;
  monsterType: MonsterType;
  /** The large monster of its camp. */
  isLarge: boolean;
  /** Dragon, elder dragon, rift pioneer and baron. */
  isEpic: boolean;
  /** Where it stands and returns to. */
  spawnX: number;
  spawnY: number;
  /** Centre of its leash; the spawn point when absent. */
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
  /** Damage that each hero has done to it since its last full reset. */
  threatTable?: Map<number, number>;
  aggroSwitchCount?: number;
  lastTargetSwitchAt?: number;
  /** 1, and 2 once an epic monster has lost half its health. */
  phase?: number;
  wakeRoarDone?: boolean;
  attackCount?: number;
  /** Seconds until its special attacks. */
  skillTimer1: number;
  skillTimer2: number;
  skillTimer3?: number;

  // Patience and the way home.
  /** 100 when calm; at 0 it gives up. */
  patience: number;
  patienceGraceUntil?: number | undefined;
  /** Since when the fight has been held at the camp. */
  inCampSince?: number | undefined;
  resetting: boolean;
  resetPhase?: MonsterResetPhase;
  softResetUntil?: number | undefined;
  resetUntargetableUntil: number;

  /** The rift pioneer's rear eye: open until, and not open again before. */
  eyeOpenUntil?: number;
  eyeCooldownUntil?: number;
  /** Which way along the river the crab walks: 1 or -1. */
  crabPatrolDir?: number;

  /** What the monster is shown doing, until when. */
  animAction?: 'roar' | 'cast1' | 'cast2';
  animActionUntil?: number;
}
