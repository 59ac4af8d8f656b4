/** How a practice dummy moves. */
export type DummyTrajectory = 'stationary' | 'strafe' | 'back_and_forth';

export interface TrainingDummySpec {
  hp?: number;
  armor?: number;
  mr?: number;
  trajectory?: DummyTrajectory;
  moveSpeed?: number;
  /** How far a moving dummy walks to each side of its starting point. */
  patrolHalfSpan?: number;
}

export interface TrainingDummyRecord {
  unitId: number;
  anchorX: number;
  anchorY: number;
  trajectory: DummyTrajectory;
  moveSpeed: number;
  patrolHalfSpan: number;
  dirSign: 1 | -1;
}

export type TrainingAction =
  | { type: 'level_up' | 'max_level' | 'full_restore' | 'reset_cd' }
  | { type: 'add_gold'; amount?: number }
  | { type: 'set_spells'; spells?: readonly string[] }
  | { type: 'spawn_dummy' | 'spawn_ally_dummy'; spec?: TrainingDummySpec }
  | { type: 'clear_dummies' | 'clear_minions' | 'spawn_crystal' }
  | { type: 'toggle_minions'; paused?: boolean }
  | { type: 'teleport_start' | 'teleport_mid' | 'teleport_fountain' }
  | { type: 'toggle_no_cd' | 'toggle_invincible' | 'toggle_infinite_resource'; enabled?: boolean }
  | { type: 'reset_calibration' };

export interface TrainingAssists {
  noCd: boolean;
  invincible: boolean;
  infiniteResource: boolean;
  minionsPaused: boolean;
  grantedGold: boolean;
  boostedLevel: boolean;
}

/**
 * State of the attack-and-move drill: three attacks standing still, then three with a movement in between.
 */
export interface CalibrationDrillState {
  phase: 'stationary_aa' | 'moving_orb_walk' | 'completed';
  stationaryCommitted: number;
  movingEffectiveOrbWalks: number;
  earlyMoveCancels: number;
  lastPostCommitMoveMs: number | null;
  avgPostCommitMoveMs: number | null;
  windupCancelFlashTick: number;
  totalDamage: number;
  recentDps: number;
}

export interface TrainingStatus {
  /** The hero's two summoner spells. */
  spells?: [string, string];
  /** Whether no assistance was used, so that the result counts. */
  isStandardEligible: boolean;
  statusBannerZh: string;
  assists: TrainingAssists;
  dummyCount: number;
  calibration: CalibrationDrillState;
}
