import { fixRecordLayout } from '#core/kernel/record-shape';
import type { LaneId, Vec2 } from '#core/model/basics';

export const LANES: readonly LaneId[] = ['top', 'mid', 'bot'];

export type WaveTrend =
  'even' | 'pushing_to_enemy' | 'pushing_to_us' | 'crashing_enemy_tower' | 'crashing_ally_tower';

/** The situation on one lane from the team's point of view. */
export interface LaneWaveState {
  readonly lane: LaneId;
  // Minions at the front, excluding those still on their way.
  allyMinions: number;
  enemyMinions: number;
  allyRanged: number;
  enemyRanged: number;
  allyCannons: number;
  enemyCannons: number;
  allyTotalHp: number;
  enemyTotalHp: number;
  /** Where the two waves meet, or the position of the leading one. */
  frontlineX: number;
  frontlineY: number;
  /** Position of the front along the lane: -1 is the own base, 1 the enemy's. */
  pushDepth: number;
  waveState: WaveTrend;
  /** Enemy minions threaten one of the team's turrets and no allied hero is there. */
  unattendedTowerThreat: boolean;
  /** Enemy minions are approaching while the lane's own player is away. */
  needsJunglerCover: boolean;
  /** Whether an allied hero other than the jungler is at the front. */
  hasAllyLanerNear: boolean;
  /** Position of the threatened turret, whether or not it is defended. */
  threatenedTowerPos: Vec2 | null;
  enemyLanerId: number | null;
  enemyLanerPushDepth: number;
  enemyLanerIds: number[];
  /** Remaining plates of the enemy's outer turret. */
  enemyT1PlatesLeft: number;
}

export function createLaneWaveState(lane: LaneId, frontX: number, frontY: number): LaneWaveState {
  return fixRecordLayout<LaneWaveState>({
    lane,
    allyMinions: 0,
    enemyMinions: 0,
    allyRanged: 0,
    enemyRanged: 0,
    allyCannons: 0,
    enemyCannons: 0,
    allyTotalHp: 0,
    enemyTotalHp: 0,
    frontlineX: frontX,
    frontlineY: frontY,
    pushDepth: 0,
    waveState: 'even',
    unattendedTowerThreat: false,
    needsJunglerCover: false,
    hasAllyLanerNear: false,
    threatenedTowerPos: null,
    enemyLanerId: null,
    enemyLanerPushDepth: 0,
    enemyLanerIds: [],
    enemyT1PlatesLeft: 0,
  });
}
