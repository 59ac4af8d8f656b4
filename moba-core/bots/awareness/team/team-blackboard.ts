import type {
  ActiveSkirmish,
  AmbushPlan,
  BuffHandoffPlan,
  BuffRaidPlan,
  DivePlan,
  GankCall,
  HumanObjectiveAssist,
  HumanPingNote,
  TeamEngageWindow,
  WardRequest,
} from '#core/bots/awareness/team/team-notes';
import { fixRecordLayout } from '#core/kernel/record-shape';
import type { LaneId, Vec2 } from '#core/model/basics';

/**
 * Knowledge shared by the bots of a team. Notes with an expiry time must be read through `liveNote`, and
 * may be replaced once they have expired.
 */
export interface TeamBlackboard {
  // Notes from the team's bots and human players.
  gankCall: GankCall | null;
  ambushPlan: AmbushPlan | null;
  divePlan: DivePlan | null;
  buffRaid: BuffRaidPlan | null;
  buffHandoff: BuffHandoffPlan | null;
  teamEngageWindow: TeamEngageWindow | null;
  humanPing: HumanPingNote | null;
  humanFocusTargetId: number | null;
  humanObjectiveAssist: HumanObjectiveAssist | null;
  /** Sorted by urgency. */
  wardRequests: WardRequest[];

  // Estimates about enemies, updated by the tactical map.
  readonly enemyCooldowns: Map<number, EnemyCooldownWatch>;
  readonly enemyJukeHabits: Map<number, EnemyJukeHabit>;
  enemyJunglerSighting: EnemyJunglerSighting | null;
  /** Number of enemy heroes whose position is unknown. */
  missingEnemyCount: number;
  fogBelief: FogBelief;
  revealedEnemyTraps: Vec2[];
  primaryFocusHeroId: number | null;
  /** The enemy hero that has become the strongest threat. */
  fedEnemyHeroId: number | null;
  /** Epic monsters that are or recently were visible, by unit id. */
  readonly bossDps: Map<number, BossDpsEstimate>;
  /** Match time of the last refresh; -1 before the first. */
  lastUpdatedAt: number;

  // Plans for the whole team, made by the commander.
  activeSkirmish: ActiveSkirmish | null;
  strongSide: 'top' | 'bot';
  /** The buff with which the team's jungler starts. */
  jgStartBuff?: 'red' | 'blue';
}

/** When an enemy's spells are expected to be ready again. */
export interface EnemyCooldownWatch {
  flashReadyAt: number;
  ultReadyAt: number;
  keyCcReadyAt: number;
  tpReadyAt: number;
  stasisReadyAt: number;
}

/** An enemy's habit when dodging. */
export interface EnemyJukeHabit {
  /** Positive if it usually moves to the left of the skill's direction. */
  sideBias: number;
  samples: number;
  lastUpdatedAt: number;
}

export interface EnemyJunglerSighting {
  side: LaneId;
  seenAt: number;
}

/** Estimated dangers from hidden enemies, each from 0 to 1. */
export interface FogBelief {
  pBaronSneak: number;
  pDragonSneak: number;
  laneGankRisk: Record<LaneId, number>;
  predictedEnemies: PredictedEnemy[];
}

export interface PredictedEnemy extends Vec2 {
  confidence: number;
}

/** Averaged damage per second that an epic monster takes. */
export interface BossDpsEstimate {
  emaDps: number;
  /** Its health and the time at the last update. */
  hp: number;
  at: number;
}

export function createTeamBlackboard(): TeamBlackboard {
  return fixRecordLayout<TeamBlackboard>({
    gankCall: null,
    ambushPlan: null,
    divePlan: null,
    buffRaid: null,
    buffHandoff: null,
    teamEngageWindow: null,
    humanPing: null,
    humanFocusTargetId: null,
    humanObjectiveAssist: null,
    wardRequests: [],
    enemyCooldowns: new Map(),
    enemyJukeHabits: new Map(),
    enemyJunglerSighting: null,
    missingEnemyCount: 0,
    fogBelief: {
      pBaronSneak: 0,
      pDragonSneak: 0,
      laneGankRisk: { top: 0, mid: 0, bot: 0 },
      predictedEnemies: [],
    },
    revealedEnemyTraps: [],
    lastUpdatedAt: -1,
    primaryFocusHeroId: null,
    fedEnemyHeroId: null,
    activeSkirmish: null,
    bossDps: new Map(),
    strongSide: 'bot',
    jgStartBuff: undefined,
  });
}
