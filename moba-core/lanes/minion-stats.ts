/*
 * Computes a minion's combat stats, gold and experience from a table with one row per type and a
 * number of growth steps. Health and attack damage grow at an early and a late rate, resistances
 * in whole points, and speed in stages common to all types. The table is only read: each call
 * builds a new stats object, so callers can change theirs. Armor can also be derived from health
 * alone, by searching for the step count that yields that health.
 */
import { LANE_CONFIG } from '#core/lanes/lane-config';
import { ECONOMY_CONFIG } from '#core/model/economy-config';
import type { MinionType } from '#core/model/minions';
import type { UnitBaseStats } from '#core/model/unit-stats';
import { NO_GROWTH_OR_MANA } from '#core/model/unit-stats';
import { MINION_VISION_RADIUS } from '#core/vision/vision-config';

export interface MinionStatsResult {
  /** Owned by the caller and may be changed. */
  baseStats: UnitBaseStats;
  /** Gold for the last hit. */
  gold: number;
  /**
   * Depends on the bounty class alone and does not grow.
   */
  xp: number;
}

const MAX_SCALE = 25;
/** The first steps of growth are small, later ones larger. */
const EARLY_STEPS = 5;

/** A minion's stats after `scaleCount` growth steps; undefined for an unknown type. */
export function computeMinionStats(minionType: string, scaleCount: number): MinionStatsResult | undefined {
  // The cast only satisfies the compiler; a string that is not a key finds no row.
  const row = ROWS.get(minionType as MinionType);
  if (!row) return undefined;
  // Counts outside 0 to 25 are clamped, so -3 gives the initial stats and 99 those after 25 steps.
  const steps = Math.min(MAX_SCALE, Math.max(0, scaleCount));
  // The growth records and the bounty are taken out here, so that only plain stats remain in
  // `fixed` and are spread into the result. A row without armor or magic resistance gets 0.
  const { hp, ad, armor = NONE, mr = NONE, bounty, ...fixed } = row;
  return {
    baseStats: {
      ...NO_GROWTH_OR_MANA,
      ...fixed,
      hp: grown(hp, steps),
      ad: Math.round(grown(ad, steps) * 10) / 10,
      armor: hardened(armor, steps),
      mr: hardened(mr, steps),
      ms: BASE_SPEED + speedBonus(steps),
      visionRadius: MINION_VISION_RADIUS,
    },
    gold: bountyGold(bounty, steps),
    xp: ECONOMY_CONFIG.minionXp[bounty],
  };
}

/** The armor of a minion with this much health, since both grow together. */
export function armorOfMinion(minionType: MinionType, maxHp: number): number {
  // Expects a type that has a row; unlike computeMinionStats, it throws for an unknown one.
  const { hp, armor = NONE } = ROWS.get(minionType)!;
  let steps = 0;
  // Finds the fewest steps that reach the health. A vanguard with 980 needs 13, as 540 + 5 * 24 +
  // 8 * 40 = 980, and so has 6 + 9 = 15 armor. Health beyond the table's reach stops at 25 steps.
  while (steps < MAX_SCALE && grown(hp, steps) < maxHp) steps += 1;
  return hardened(armor, steps);
}

/** Initial value, growth per early and per late step, and upper limit. */
interface Growth {
  from: number;
  early: number;
  late: number;
  /**
   * Limits the final value, not the amount gained.
   */
  most: number;
}

interface ResistanceGrowth {
  from: number;
  /** Rounded down to whole points. */
  perStep: number;
  most: number;
}

/**
 * Names the class for gold and experience, which several types share: a warlord pays like a
 * cannon.
 */
type Bounty = keyof typeof ECONOMY_CONFIG.minionXp;

/**
 * The picked fields go into the base stats unchanged, so a stat added here reaches the result
 * without further code.
 */
interface MinionRow
  extends Pick<
    UnitBaseStats,
    'as' | 'range' | 'rangeType' | 'projectileSpeed' | 'attackWindupPct' | 'collisionRadius' | 'terrainRadius'
  > {
  hp: Growth;
  ad: Growth;
  armor?: ResistanceGrowth;
  mr?: ResistanceGrowth;
  bounty: Bounty;
}

const NONE: ResistanceGrowth = { from: 0, perStep: 0, most: 0 };
const { melee, ranged, cannon, super: superMinion } = LANE_CONFIG.minions.stats;
/**
 * All types start at the melee speed, so that they differ in speed only by their growth steps.
 */
const BASE_SPEED = melee.speed;

/**
 * The `satisfies` check covers the form of each row, but not whether every minion type has one. A
 * new type needs its own row here.
 */
const ROWS: ReadonlyMap<MinionType, MinionRow> = new Map([
  [
    'melee',
    {
      hp: { from: melee.hp, early: 21, late: melee.hpPer, most: 1300 },
      ad: { from: melee.ad, early: 1.5, late: melee.adPer, most: 80 },
      armor: { from: 0, perStep: 0.65, most: 16 },
      as: melee.attackSpeed,
      range: melee.range,
      rangeType: 'melee',
      projectileSpeed: 0,
      attackWindupPct: 0.25,
      collisionRadius: 48,
      terrainRadius: 25,
      bounty: 'melee',
    },
  ],
  [
    'ranged',
    {
      hp: { from: ranged.hp, early: 6, late: ranged.hpPer, most: 600 },
      ad: { from: ranged.ad, early: 1.5, late: ranged.adPer, most: 120 },
      as: ranged.attackSpeed,
      range: ranged.range,
      rangeType: 'ranged',
      projectileSpeed: 960,
      attackWindupPct: 0.22,
      collisionRadius: 46,
      terrainRadius: 25,
      bounty: 'ranged',
    },
  ],
  [
    'mage',
    {
      hp: { from: 285, early: 6, late: 14, most: 580 },
      ad: { from: 10, early: 1, late: 1.8, most: 48 },
      mr: { from: 4, perStep: 0, most: 4 },
      as: 0.667,
      range: 560,
      rangeType: 'ranged',
      projectileSpeed: 980,
      attackWindupPct: 0.23,
      collisionRadius: 46,
      terrainRadius: 25,
      bounty: 'ranged',
    },
  ],
  [
    'cannon',
    {
      hp: { from: cannon.hp, early: 50, late: cannon.hpPer, most: 2300 },
      ad: { from: cannon.ad, early: cannon.adPer, late: cannon.adPer, most: 82 },
      as: cannon.attackSpeed,
      range: cannon.range,
      rangeType: 'ranged',
      projectileSpeed: 1100,
      attackWindupPct: 0.22,
      collisionRadius: 70,
      terrainRadius: 25,
      bounty: 'cannon',
    },
  ],
  [
    'warlord',
    {
      hp: { from: 940, early: 48, late: 60, most: 2350 },
      ad: { from: 36, early: 2.2, late: 2.2, most: 92 },
      armor: { from: 10, perStep: 1, most: 35 },
      mr: { from: 8, perStep: 0.7, most: 25 },
      as: 0.95,
      range: 150,
      rangeType: 'melee',
      projectileSpeed: 0,
      attackWindupPct: 0.24,
      collisionRadius: 64,
      terrainRadius: 28,
      bounty: 'cannon',
    },
  ],
  [
    'super',
    {
      hp: { from: superMinion.hp, early: superMinion.hpPer, late: superMinion.hpPer, most: 6000 },
      ad: { from: superMinion.ad, early: superMinion.adPer, late: superMinion.adPer, most: 480 },
      armor: { from: 100, perStep: 0, most: 100 },
      // Super minions take extra magic damage.
      mr: { from: -30, perStep: 0, most: -30 },
      as: superMinion.attackSpeed,
      range: superMinion.range,
      rangeType: 'melee',
      projectileSpeed: 0,
      attackWindupPct: 0.25,
      collisionRadius: 95,
      terrainRadius: 32,
      bounty: 'super',
    },
  ],
  [
    'vanguard',
    {
      hp: { from: 540, early: 24, late: 40, most: 1500 },
      ad: { from: 9, early: 1.2, late: 2.4, most: 64 },
      armor: { from: 6, perStep: 0.75, most: 24 },
      mr: { from: 4, perStep: 0.5, most: 16 },
      as: 1,
      range: 105,
      rangeType: 'melee',
      projectileSpeed: 0,
      attackWindupPct: 0.26,
      collisionRadius: 50,
      terrainRadius: 25,
      bounty: 'melee',
    },
  ],
  [
    'healer',
    {
      hp: { from: 380, early: 8, late: 16, most: 720 },
      ad: { from: 11, early: 1, late: 1.6, most: 48 },
      mr: { from: 4, perStep: 0, most: 4 },
      as: 0.667,
      range: 500,
      rangeType: 'ranged',
      projectileSpeed: 900,
      attackWindupPct: 0.22,
      collisionRadius: 44,
      terrainRadius: 25,
      bounty: 'ranged',
    },
  ],
  [
    'super_ranged',
    {
      hp: { from: 1280, early: 80, late: 80, most: 4200 },
      ad: { from: 240, early: 6, late: 6, most: 480 },
      armor: { from: 45, perStep: 0, most: 45 },
      mr: { from: 20, perStep: 0, most: 20 },
      as: 0.85,
      range: 560,
      rangeType: 'ranged',
      projectileSpeed: 1050,
      attackWindupPct: 0.22,
      collisionRadius: 76,
      terrainRadius: 30,
      bounty: 'super',
    },
  ],
] satisfies [MinionType, MinionRow][]);

function grown({ from, early, late, most }: Growth, steps: number): number {
  // The late rate applies only from the sixth step on: a warlord after 10 steps has 940 + 5 * 48 +
  // 5 * 60 = 1480 health.
  const earlySteps = Math.min(steps, EARLY_STEPS);
  return Math.min(most, from + early * earlySteps + late * (steps - earlySteps));
}

function hardened({ from, perStep, most }: ResistanceGrowth, steps: number): number {
  // The total growth is rounded down, not each step. At 0.65 per step, 5 steps give 3 points,
  // while rounding each step would give none.
  return Math.min(most, from + Math.floor(perStep * steps));
}

/** Later waves move faster, so that they reach the front in time. */
function speedBonus(steps: number): number {
  // The highest stage is tested first, and the stages do not add up: 16 steps give 100 in total.
  if (steps >= 16) return 100;
  if (steps >= 13) return 75;
  if (steps >= 10) return 50;
  return steps >= 6 ? 25 : 0;
}

function bountyGold(bounty: Bounty, steps: number): number {
  const { cannon: growing, super: superGold, ...plain } = ECONOMY_CONFIG.minionGold;
  // Melee and ranged bounties are flat. Cannon and super bounties start from different amounts but
  // share the growth per step and the upper limit of the cannon entry.
  if (bounty === 'melee' || bounty === 'ranged') return plain[bounty];
  const from = bounty === 'cannon' ? growing.base : superGold;
  return Math.min(growing.max, from + growing.perStep * steps);
}
