/** How a practice dummy moves. */
export type DummyTrajectory = 'stationary' | 'strafe' | 'back_and_forth';

export interface TrainingDummySpec {
  hp?: number;
  armor?: number;
  mr?: number;
  trajectory?: DummyTrajectory;
  moveSpeed?: number;
  /** How far a moving dummy walks to either side of where it was placed. */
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

/** The orb-walk drill: three attacks standing, then three with a walk between them. */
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
  /** No assist has been used: the drill's result counts. */
  isStandardEligible: boolean;
  statusBannerZh: string;
  assists: TrainingAssists;
  dummyCount: number;
  calibration: CalibrationDrillState;
}
