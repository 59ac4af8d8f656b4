import { describedTable } from '#core/model/described-table';

/** The numbers that the match uses for lane minions, structures and fountains. */
const rules = {
  minions: {
    /** All of them walk as fast as the melee ones. */
    stats: {
      melee: { hp: 477, hpPer: 36, ad: 12, adPer: 3, attackSpeed: 1.25, range: 110, speed: 325 },
      ranged: { hp: 296, hpPer: 14, ad: 24, adPer: 4.5, attackSpeed: 0.667, range: 550 },
      cannon: { hp: 912, hpPer: 62, ad: 41, adPer: 1.5, attackSpeed: 1, range: 300 },
      super: { hp: 1600, hpPer: 100, ad: 230, adPer: 5, attackSpeed: 0.85, range: 185 },
    },
  },
  turrets: {
    tiers: {
      1: { hp: 5000, ad: 182, adPerMin: 12, adMax: 350, armorEarly: 40, armorLate: 40 },
      2: { hp: 4000, ad: 170, adPerMin: 9, adMax: 305, armorEarly: 55, armorLate: 70 },
      3: { hp: 3500, ad: 170, adPerMin: 9, adMax: 305, armorEarly: 70, armorLate: 70 },
    },
    range: 775,
    attackCooldown: 1.2,
    armorDecay: { startSec: 840, durationSec: 900 },
    plateArmor: 40,
    heroRamp: { perHit: 0.4, maxBonus: 1.2 },
  },
  inhibitor: { hp: 4000, armor: 20, respawnSec: 300, goldTeam: 50 },
  nexusTowers: { hp: 3000, ad: 170, adPerMin: 9, adMax: 305, armor: 70, regenPerSec: 6 },
  nexus: { hp: { '5v5': 5500 }, armor: 0, regenPerSec: 20, regenDelaySec: 10 },
  fountain: { range: 1000, healPctPerSec: 0.104, manaPctPerSec: 0.124, laserDps: 2000, laserTickSec: 0.5 },
};

/**
 * Descriptions only: changing a number here changes nothing in the match. Wave timing belongs to the mode rules, the
 * make-up of waves to `wave-composition`, and ranges are defined beside the behaviour that uses them.
 */
const description = {
  waves: {
    firstWaveSec: 65,
    intervalSec: 30,
    composition: { melee: 3, ranged: 3 },
    compositionLarge: { melee: 2, ranged: 2 },
    cannonEvery: [
      { fromSec: 0, every: 3 },
      { fromSec: 900, every: 2 },
      { fromSec: 1500, every: 1 },
    ],
    maxAlive: 120,
  },
  minions: {
    scaleSec: 90,
    stats: { ranged: { speed: 325 }, cannon: { speed: 325 }, super: { speed: 325 } },
    attackCooldown: 0.8,
    siegeVsStructureMult: 1.5,
    acquireRange: 500,
    callForHelp: { range: 600, durationSec: 2.5, leashRange: 800 },
  },
  turrets: {
    fortify: { untilSec: 300, damageReduction: 0.5, breakHeroes: 3, breakRange: 1200 },
    backdoorArmor: 120,
    minionDamagePct: { melee: 0.45, ranged: 0.7, cannon: 0.14, super: 0.05 },
  },
  nexusTowers: { modes: ['5v5', '10v10', 'aram'], regenDelaySec: 8, offset: 10 },
  nexus: { hp: { '1v1': 3800, '3v3': 5200, '10v10': 6800, aram: 5500 }, ad: 235, range: 16.5 },
  fountain: { laserRange: 1350 },
};

export const LANE_CONFIG = describedTable(rules, description);
