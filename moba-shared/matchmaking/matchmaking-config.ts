import type { HeroClass } from '#core/heroes/data/hero-data';
import { describedTable } from '#core/model/described-table';

const LANES = ['top', 'jungle', 'mid', 'bot', 'support'] as const;

const ROLE_LANES: Readonly<Record<HeroClass, readonly (typeof LANES)[number][]>> = {
  战士: ['top', 'jungle'],
  坦克: ['top', 'support'],
  刺客: ['jungle', 'mid'],
  法师: ['mid', 'support'],
  射手: ['bot'],
  辅助: ['support'],
};

export const DRAFT_TIMING = describedTable(
  {
    laneRevealSec: 3,
    intentSec: 10,
    /** Seconds for each ban or pick step. */
    stepSec: 30,
    swapSec: 20,
    finalSec: 15,
    blindSec: 45,
    bansPerTeam: { low: 3, high: 5 },
    /** From this rank on, more heroes are banned. */
    highBanTierIndex: 4,
    /** Number of seats per pick step; the teams alternate, blue first. */
    pickOrder: [1, 2, 2, 2, 2, 1],
  } as const,
  // Descriptions only: leaving a draft has no penalty.
  { dodgePenaltySec: 0, dodgeCreditPenalty: 0 },
);

/** The numbers that drafts and the lobby server use. */
const rules = {
  /** Maximum difference of ratings, by waiting time. */
  mmrWindow: [
    { waitSec: 0, range: 60 },
    { waitSec: 30, range: 100 },
    { waitSec: 60, range: 200 },
    { waitSec: 120, range: 400 },
    { waitSec: 240, range: 800 },
  ],
  /** Rating added for each member of a party beyond the first. */
  partyBonus: { perExtraMember: 20 },
  aiFillAfterSec: 4,
  readyCheckSec: 15,
  draft: DRAFT_TIMING,
  lanes: LANES,
  roleLanes: ROLE_LANES,
  skillParity: {
    /** Difference of strength that is accepted to keep two players in different teams who should not be together. */
    avoidSameTeamPenalty: 1200,
  },
  lowPopulation: {
    maxMmrRange: 550,
    /** Additional waiting time before bots are added, for each human player already found. */
    humanGatheringGracePerHumanSec: 6,
    humanGatheringGraceMaxSec: 30,
  },
} as const;

/**
 * Descriptions only, of matchmaking with many players: changing a number here changes nothing. The local server has too
 * few players to compare several possible matches.
 */
const description = {
  tickSec: 1,
  maxTeamGap: 150,
  newbieLevelBelow: 6,
  aiFillMinHumanRatio: 0.1,
  declinePenalty: { baseSec: 0, maxSec: 0, resetAfterSec: 3600 },
  /** Conditions for balanced teams. */
  skillParity: {
    blueSideMmrAdvantage: 12,
    /** Maximum difference of ratings within a team; increases with the waiting time. */
    maxIntraSpreadBase: 260,
    maxIntraSpreadPerSec: 4,
    maxIntraSpreadCap: 700,
    /** If the ratings of a party differ by more than this, its highest one counts more. */
    partyHighSpreadThreshold: 220,
    partyHighMmrWeight: 0.35,
    /** New accounts with many wins are treated as experienced players. */
    smurfMaxGames: 18,
    smurfMinWinStreak: 4,
    smurfBaseBoost: 80,
    smurfPerExtraWinBoost: 25,
    smurfMaxBoost: 180,
    /** Ratings with a higher deviation count as uncertain. */
    highRdThreshold: 170,
    roleMirrorWeight: 0.35,
    varianceGapWeight: 0.2,
    topCarryGapWeight: 0.25,
    rdImbalanceWeight: 0.12,
    momentumImbalanceWeight: 18,
  },
  /** Behaviour score and the low-priority queue. */
  behavior: {
    cleanMinCredit: 94,
    /** Each of these five conditions alone leads to low priority. */
    lowPriorityBelowCredit: 85,
    lowPriorityPenalties14d: 2,
    lowPriorityPenalties30d: 3,
    lowPriorityRiskScore: 180,
    lowPriorityStrikes: 3,
    watchRiskScore: 60,
    lowPriorityDelayBaseSec: 20,
    lowPriorityDelayPerExtraPenaltySec: 15,
    lowPriorityDelayMaxSec: 120,
    /** After this waiting time, players under observation may be matched with others. */
    watchMergeAfterSec: 25,
    watchImbalancePenalty: 55,
  },
  /** Conditions relaxed when few players are in the queue. */
  lowPopulation: {
    highPopMinPlayers: 30,
    lowPopMaxPlayers: 12,
    windowAccelAfterSec: 30,
    windowSpeedMult: 1.6,
    gapRelaxAfterSec: 60,
    gapRelaxPer30Sec: 25,
    gapRelaxMaxBonus: 100,
    rankedAiFillMaxTierIndex: 6,
    rankedAiFillMaxMmr: 2000,
    /** Minimum quality of a match; decreases with the waiting time. */
    minQualityInitial: 62,
    minQualityDecayPer15Sec: 12,
    minQualityFloor: 20,
  },
};

export const MATCHMAKING_CONFIG = describedTable(rules, description);
