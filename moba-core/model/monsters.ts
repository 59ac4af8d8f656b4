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
  leashRadius: number;
  goldReward: number;
  xpReward: number;
  aggroTargetId: number | null;
  lastDamagedByHeroAt: number;
  resetting: boolean;
  resetUntargetableUntil: number;
  skillTimer1: number;
  skillTimer2: number;
  patience: number;
  campX?: number;
  campY?: number;
  spawnFacing?: number;
  dragonElement?: DragonElement | undefined;
  skillTimer3?: number;
  threatTable?: Map<number, number>;
  phase?: number;
  wakeRoarDone?: boolean;
  attackCount?: number;
  eyeOpenUntil?: number;
  eyeCooldownUntil?: number;
  crabPatrolDir?: number;
  lastAttackerId?: number | null;
  aggroSwitchCount?: number;
  /** Working state of the monsters' behaviour, owned by the jungle rules. */
  // biome-ignore lint/suspicious/noExplicitAny: each key belongs to one jungle file
  [key: string]: any;
}
