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
} from '#core/bots/awareness/team-notes';
import { settleShape } from '#core/kernel/record-shape';
import type { LaneId, Vec2 } from '#core/model/basics';

/**
 * What the bots of a team know together. Writers assign the fields, readers read them; notes that expire are read
 * through `liveNote` and may be replaced by whoever finds none alive.
 */
export interface TeamBlackboard {
  // Notes of the bots and of the people of the team.
  gankCall: GankCall | null;
  ambushPlan: AmbushPlan | null;
  divePlan: DivePlan | null;
  buffRaid: BuffRaidPlan | null;
  buffHandoff: BuffHandoffPlan | null;
  teamEngageWindow: TeamEngageWindow | null;
  humanPing: HumanPingNote | null;
  humanFocusTargetId: number | null;
  humanObjectiveAssist: HumanObjectiveAssist | null;
  /** The most urgent first. */
  wardRequests: WardRequest[];

  // What the team thinks of its enemies; kept by the refresh of the tactical map.
  readonly enemyCooldowns: Map<number, EnemyCooldownWatch>;
  readonly enemyJukeHabits: Map<number, EnemyJukeHabit>;
  enemyJunglerSighting: EnemyJunglerSighting | null;
  /** Enemy heroes that the team has lost track of. */
  missingEnemyCount: number;
  /** When an enemy was last seen with the buff of a camp. */
  enemyBuffSeenAt: { red: number; blue: number };
  fogBelief: FogBelief;
  revealedEnemyTraps: Vec2[];
  primaryFocusHeroId: number | null;
  /** The enemy who has become too strong to be left alone. */
  fedEnemyHeroId: number | null;
  /** Epic monsters that are or just were in sight, by unit id. */
  readonly bossDps: Map<number, BossDpsEstimate>;
  /** Match time of the last refresh; -1 before the first. */
  lastUpdatedAt: number;

  // Plans of the whole team; kept by the commander and its planning.
  activeSkirmish: ActiveSkirmish | null;
  strongSide: 'top' | 'bot';
  /** The buff that the team's jungler starts on. */
  jgStartBuff?: 'red' | 'blue';
}

/** When an enemy's spells are expected back. */
export interface EnemyCooldownWatch {
  flashReadyAt: number;
  ultReadyAt: number;
  keyCcReadyAt: number;
  tpReadyAt: number;
  stasisReadyAt: number;
}

/** How an enemy dodges. */
export interface EnemyJukeHabit {
  /** Positive: to the left of the shot. */
  sideBias: number;
  samples: number;
  lastUpdatedAt: number;
}

export interface EnemyJunglerSighting {
  side: LaneId;
  seenAt: number;
}

/** What the team fears of the fog, each from 0 to 1. */
export interface FogBelief {
  pBaronSneak: number;
  pDragonSneak: number;
  laneGankRisk: Record<LaneId, number>;
  predictedEnemies: PredictedEnemy[];
}

export interface PredictedEnemy extends Vec2 {
  confidence: number;
}

/** Smoothed damage per second that an epic monster takes. */
export interface BossDpsEstimate {
  emaDps: number;
  /** Its health at the last look, and when that was. */
  hp: number;
  at: number;
}

export function createTeamBlackboard(): TeamBlackboard {
  return settleShape<TeamBlackboard>({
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
    enemyBuffSeenAt: { red: 0, blue: 0 },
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
