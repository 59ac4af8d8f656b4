/** Data of a hero that only its own player and spectators see. */
export interface SelfDetail {
  /** Ranks of Q, W, E, R. */
  skillLevels: number[];
  /** Tenths of a second: four skills, two summoner spells, inventory slots 0 to 6 (6 = trinket). */
  cooldownsDeci: number[];
  skillPoints: number;
  ad: number;
  ap: number;
  armor: number;
  mr: number;
  /** Attack speed × 100. */
  asCenti: number;
  ms: number;
  critPct: number;
  cdrPct: number;
  attackRange: number;
  /** 1 = ranged. */
  rangeType: 0 | 1;
  undoDepth: number;
  wardCount: number;
}
