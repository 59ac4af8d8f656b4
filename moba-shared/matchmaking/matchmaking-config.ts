import type { HeroClass } from '#core/heroes/data/hero-data';

const LANES = ['top', 'jungle', 'mid', 'bot', 'support'] as const;

const ROLE_LANES: Readonly<Record<HeroClass, readonly (typeof LANES)[number][]>> = {
  战士: ['top', 'jungle'],
  坦克: ['top', 'support'],
  刺客: ['jungle', 'mid'],
  法师: ['mid', 'support'],
  射手: ['bot'],
  辅助: ['support'],
};

export const DRAFT_TIMING = {
  laneRevealSec: 3,
  intentSec: 10,
  /** Each ban or pick step. */
  stepSec: 30,
  swapSec: 20,
  finalSec: 15,
  blindSec: 45,
  bansPerTeam: { low: 3, high: 5 },
  /** The realm from which the high count of bans applies. */
  highBanTierIndex: 4,
  /** Seats per pick step; the sides alternate, blue first. */
  pickOrder: [1, 2, 2, 2, 2, 1],
  dodgePenaltySec: 0,
  dodgeCreditPenalty: 0,
} as const;

/** The tuning of the lobby server's matchmaker. Of it the client reads only `draft` and `roleLanes`. */
export const MATCHMAKING_CONFIG = {
  tickSec: 1,
  /** How far ratings may lie apart, by the time waited. */
  mmrWindow: [
    { waitSec: 0, range: 60 },
    { waitSec: 30, range: 100 },
    { waitSec: 60, range: 200 },
    { waitSec: 120, range: 400 },
    { waitSec: 240, range: 800 },
  ],
  /** Rating added for each member of a party beyond the first. */
  partyBonus: { perExtraMember: 20 },
  maxTeamGap: 150,
  newbieLevelBelow: 6,
  aiFillAfterSec: 4,
  aiFillMinHumanRatio: 0.1,
  readyCheckSec: 15,
  declinePenalty: { baseSec: 0, maxSec: 0, resetAfterSec: 3600 },
  draft: DRAFT_TIMING,
  lanes: LANES,
  roleLanes: ROLE_LANES,
  /** What makes two teams even. */
  skillParity: {
    blueSideMmrAdvantage: 12,
    /** The spread of ratings inside one team, which grows with the wait. */
    maxIntraSpreadBase: 260,
    maxIntraSpreadPerSec: 4,
    maxIntraSpreadCap: 700,
    /** Above this spread a party's highest rating weighs in. */
    partyHighSpreadThreshold: 220,
    partyHighMmrWeight: 0.35,
    /** A new account on a winning streak is taken for a hidden strong player. */
    smurfMaxGames: 18,
    smurfMinWinStreak: 4,
    smurfBaseBoost: 80,
    smurfPerExtraWinBoost: 25,
    smurfMaxBoost: 180,
    /** Above this deviation a rating counts as uncertain. */
    highRdThreshold: 170,
    roleMirrorWeight: 0.35,
    varianceGapWeight: 0.2,
    topCarryGapWeight: 0.25,
    rdImbalanceWeight: 0.12,
    momentumImbalanceWeight: 18,
    /** For players who must not share a team. */
    avoidSameTeamPenalty: 1200,
  },
  /** Behaviour credit and the low-priority queue. */
  behavior: {
    cleanMinCredit: 94,
    /** Any one of these five sends a player to low priority. */
    lowPriorityBelowCredit: 85,
    lowPriorityPenalties14d: 2,
    lowPriorityPenalties30d: 3,
    lowPriorityRiskScore: 180,
    lowPriorityStrikes: 3,
    watchRiskScore: 60,
    lowPriorityDelayBaseSec: 20,
    lowPriorityDelayPerExtraPenaltySec: 15,
    lowPriorityDelayMaxSec: 120,
    /** After this wait, watched players may meet the others. */
    watchMergeAfterSec: 25,
    watchImbalancePenalty: 55,
  },
  /** What is relaxed when few players are queued. */
  lowPopulation: {
    highPopMinPlayers: 30,
    lowPopMaxPlayers: 12,
    windowAccelAfterSec: 30,
    windowSpeedMult: 1.6,
    maxMmrRange: 550,
    gapRelaxAfterSec: 60,
    gapRelaxPer30Sec: 25,
    gapRelaxMaxBonus: 100,
    /** Bots wait longer for each human who is already gathered. */
    humanGatheringGracePerHumanSec: 6,
    humanGatheringGraceMaxSec: 30,
    rankedAiFillMaxTierIndex: 6,
    rankedAiFillMaxMmr: 2000,
    /** The lowest acceptable quality of a match, which drops with the wait. */
    minQualityInitial: 62,
    minQualityDecayPer15Sec: 12,
    minQualityFloor: 20,
  },
} as const;
