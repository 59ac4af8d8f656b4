import { settleShape } from '#core/kernel/record-shape';
import type { LaneId, Vec2 } from '#core/model/basics';

export const LANES: readonly LaneId[] = ['top', 'mid', 'bot'];

export type WaveTrend =
  'even' | 'pushing_to_enemy' | 'pushing_to_us' | 'crashing_enemy_tower' | 'crashing_ally_tower';

/** What stands on one lane, as the team sees it. */
export interface LaneWaveState {
  readonly lane: LaneId;
  // The minions at the front; those still on their way to it do not count.
  allyMinions: number;
  enemyMinions: number;
  allyRanged: number;
  enemyRanged: number;
  allyCannons: number;
  enemyCannons: number;
  allyTotalHp: number;
  enemyTotalHp: number;
  /** Where the waves meet, or the leading one stands. */
  frontlineX: number;
  frontlineY: number;
  /** The front's place on the lane: -1 own base, 1 enemy base. */
  pushDepth: number;
  waveState: WaveTrend;
  /** Enemy minions threaten an own turret and no own hero is there. */
  unattendedTowerThreat: boolean;
  /** Since when; infinite while there is no such threat. */
  unattendedSince: number;
  /** The wave comes in and its laner is away. */
  needsJunglerCover: boolean;
  /** An own hero other than the jungler is at the front. */
  hasAllyLanerNear: boolean;
  /** The threatened own turret, guarded or not. */
  threatenedTowerPos: Vec2 | null;
  enemyLanerId: number | null;
  enemyLanerPushDepth: number;
  enemyLanerIds: number[];
  /** Plates left on the enemy's outer turret. */
  enemyT1PlatesLeft: number;
}

export function createLaneWaveState(lane: LaneId, frontX: number, frontY: number): LaneWaveState {
  return settleShape<LaneWaveState>({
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
    unattendedSince: Number.POSITIVE_INFINITY,
    needsJunglerCover: false,
    hasAllyLanerNear: false,
    threatenedTowerPos: null,
    enemyLanerId: null,
    enemyLanerPushDepth: 0,
    enemyLanerIds: [],
    enemyT1PlatesLeft: 0,
  });
}
