import { describedTable } from '#core/model/described-table';

/** The numbers that the match uses for gold, experience and respawn times. */
const rules = {
  startGold: 500,
  minionGold: { melee: 21, ranged: 14, super: 60, cannon: { base: 60, perStep: 3, max: 90 } },
  minionXp: { melee: 60, ranged: 30, cannon: 93, super: 97 },
  xpShare: {
    range: 1600,
    /** Factor on kill experience for one to five sharers. */
    shareMult: [1, 1.24, 1.5, 1.7, 1.9],
  },
  /** Experience from level n to n + 1, for n = 1 to 17. */
  xpTable: [280, 380, 480, 580, 680, 780, 880, 980, 1080, 1180, 1280, 1380, 1480, 1580, 1680, 1780, 1880],
  levelCap: { default: 18 },
  kill: {
    baseGold: 300,
    firstBloodBonus: 100,
    streakStart: 2,
    /** Bounty by the victim's kill streak; longer streaks use the last entry. */
    streakTable: [300, 300, 450, 600, 700, 800, 900, 1000],
    /** Bounty by the victim's death streak; longer streaks use the last entry. */
    deathTable: [300, 274, 220, 176, 140, 112, 100],
    farmBounty: { thresholdGold: 1000, stepGold: 1000, bonusPerStep: 50, maxBonus: 500, maxTotalGold: 1000 },
    xpBase: 140,
    xpPerLevel: 45,
    catchUpPct: 0.16,
    catchUpMaxBonus: 1,
    overLevelPenaltyPct: 0.1,
    overLevelMinMult: 0.3,
  },
  assist: { windowSec: 10, goldPct: 0.5 },
  plating: { count: 5, gold: 125, untilSec: 840, range: 1200 },
  turret: {
    teamGold: 50,
    firstTowerBonus: 300,
    sideTier2Bonus: 675,
    midTier2Bonus: 425,
    destroyerBonus: { 1: 250, 2: 550, 3: 375, 4: 0 },
  },
  respawn: {
    byLevel: [10, 10, 12, 12, 14, 16, 20, 25, 28, 32.5, 35, 37.5, 40, 42.5, 45, 47.5, 50, 52.5],
    maxSec: 90,
  },
};

/**
 * Descriptions only: changing a number here changes nothing in the match. Passive gold and the limits of a mode come
 * from the mode rules, refunds from the shop's code.
 */
const description = {
  passiveGold: { startSec: 110, perSec: 2.04 },
  minionGold: { cannon: { stepSec: 90 } },
  levelCap: { '1v1': 15, '3v3': 15 },
  kill: { streakStep: 150, streakMaxBonus: 700, deathPenaltyPct: 0.15, minGold: 100 },
  assist: { range: 1600, xpPct: 0.5 },
  plating: { xp: 25 },
  turret: { teamXp: 120 },
  sell: { refundPct: 0.7, undoWindowSec: 10, fountainRange: 1100 },
  respawn: { baseSec: 10, perLevelSec: 2.5, maxTimeMult: 1.5 },
  rulesets: { urf: { startGold: 1200, goldMult: 1.8, xpMult: 1.8, passivePerSec: 6 } },
};

export const ECONOMY_CONFIG = describedTable(rules, description);

/** Total experience required for each level: entry 0 for level 1, entry 17 for level 18. */
export const LEVEL_XP_THRESHOLDS: readonly number[] = runningSums(rules.xpTable);

function runningSums(steps: readonly number[]): number[] {
  const sums = [0];
  let total = 0;
  for (const step of steps) {
    total += step;
    sums.push(total);
  }
  return sums;
}
