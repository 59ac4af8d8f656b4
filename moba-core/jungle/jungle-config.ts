import { clamp } from '#core/kernel/geometry';
import { describedTable } from '#core/model/described-table';
import type { DragonElement } from '#core/model/systems';

/**
 * The numbers that the match uses for camps, objectives and their buffs. Gold and experience are totals for the
 * whole camp. Every camp first spawns with the red buff's, and all small camps respawn after the wolves' time.
 */
const rules = {
  camps: {
    red_buff: {
      hp: 2300,
      ad: 66,
      attackSpeed: 0.493,
      firstSpawnSec: 90,
      respawnSec: 300,
      gold: 100,
      xp: 110,
    },
    blue_buff: { hp: 2300, ad: 66, attackSpeed: 0.493, respawnSec: 300, gold: 100, xp: 110 },
    wolf: { hp: 1600, ad: 30, attackSpeed: 0.625, respawnSec: 135, gold: 85, xp: 95 },
    raptor: { hp: 1100, ad: 20, attackSpeed: 0.667, gold: 85, xp: 95 },
    golem: { hp: 1350, ad: 57, attackSpeed: 0.613, gold: 120, xp: 160 },
    toad: { hp: 2100, ad: 70, attackSpeed: 0.425, gold: 80, xp: 120 },
    crab: { hp: 1550, ad: 0, attackSpeed: 0, firstSpawnSec: 210, respawnSec: 150, gold: 55, xp: 100 },
    dragon: { hp: 5730, ad: 100, respawnSec: 300, gold: 25, xp: 150, teamGold: 25 },
    elder: { hp: 12200, ad: 150, attackSpeed: 0.5, respawnSec: 360, gold: 250, xp: 650, teamGold: 100 },
    herald: { hp: 7125, ad: 100, attackSpeed: 0.5, respawnSec: 300, gold: 100, xp: 300, teamGold: 100 },
    baron: {
      hp: 15000,
      ad: 175,
      attackSpeed: 0.625,
      respawnSec: 360,
      gold: 25,
      xp: 800,
      teamGold: 300,
      teamXp: 600,
    },
  },
  buffs: { baron: { durationSec: 180, ad: 48, ap: 80 }, elder: { durationSec: 150 } },
  dragons: {
    /**
     * The order matters: it decides which element a random number selects and which one wins a tie for the
     * soul.
     */
    elements: ['fire', 'mountain', 'ocean', 'cloud', 'thunder'] as DragonElement[],
    /** The number of the dragon whose element all later ones share. */
    riftAfter: 3,
    soulAt: 4,
    /** Time from the kill that grants a soul until the first elder dragon. */
    elderDelaySec: 360,
  },
};

/**
 * Descriptions only: changing a number here changes nothing in the match. The mode rules say when objectives first
 * spawn; the code of buffs, souls, monster skills and smite has its own numbers.
 */
const description = {
  camps: {
    blue_buff: { firstSpawnSec: 90 },
    wolf: { firstSpawnSec: 90 },
    raptor: { firstSpawnSec: 90, respawnSec: 135 },
    golem: { firstSpawnSec: 90, respawnSec: 135 },
    toad: { firstSpawnSec: 90, respawnSec: 135 },
    dragon: { attackSpeed: 0.5, firstSpawnSec: 300 },
    elder: { firstSpawnSec: 0 },
    herald: { firstSpawnSec: 480 },
    baron: { firstSpawnSec: 1200 },
  },
  leash: {
    leashRange: 700,
    resetHealPct: 0.25,
    returnSpeed: 420,
    chaseSpeed: 330,
    attackRange: 150,
    attackCooldown: 1.6,
  },
  buffs: {
    red: { durationSec: 120, burnDps: 12, burnSec: 3, slowAmount: 0.1, slowSec: 3, hpRegenPerSec: 2 },
    blue: { durationSec: 120, haste: 10, manaRegenPerSec: 5 },
    baron: { recallSec: 4, auraRange: 1000, minionDamageMult: 1.5, minionDamageTakenMult: 0.5 },
    elder: { burnDps: 75, burnSec: 3, executePct: 0.2 },
  },
  dragons: {
    stacks: {
      fire: { adPct: 0.05, apPct: 0.05 },
      mountain: { armorPct: 0.06, mrPct: 0.06 },
      ocean: { regenMissingPctPer5s: 0.025 },
      cloud: { moveSpeedPct: 0.04, oocMoveSpeedPct: 0.03, slowResist: 0.04 },
      thunder: { asPct: 0.06, cdr: 0.03 },
    },
    souls: {
      fire: { adPct: 0.08, apPct: 0.08 },
      mountain: { armorPct: 0.12, mrPct: 0.12 },
      ocean: { regenMissingPctPer5s: 0.06 },
      cloud: { moveSpeedPct: 0.1 },
      thunder: { asPct: 0.08, cdr: 0.06 },
    },
  },
  herald: { despawnSec: 1185, summon: { hp: 3180, ad: 110, structureMult: 6, speed: 340, lifeSec: 120 } },
  bossAbilities: {
    dragon: { everySec: 6, radius: 320, damage: 140, burnSec: 2, burnDps: 20 },
    elder: { everySec: 5, radius: 350, damage: 260, burnSec: 2, burnDps: 40 },
    baron: { everySec: 8, radius: 420, damage: 200, knockupSec: 0.75, armorShredSec: 4, armorShred: 15 },
    herald: { everySec: 7, radius: 280, damage: 160, knockupSec: 0.5 },
  },
  smite: {
    charges: 2,
    rechargeSec: 90,
    range: 500,
    monsterDamageBase: 600,
    monsterDamagePerLevel: 40,
    healPctMaxHp: 0.1,
    upgradedItems: ['i_jg'],
    heroDamageBase: 80,
    heroDamagePerLevel: 10,
    heroSlowAmount: 0.25,
    heroSlowSec: 2,
  },
};

export const JUNGLE_CONFIG = describedTable(rules, description);

/** Attack style of each element's dragon: fast and weak, or slow and strong. */
export const DRAGON_ELEMENT_PROFILES: Readonly<Record<DragonElement, DragonElementProfile>> = {
  fire: { attackSpeed: 0.5, adMult: 1, windupPct: 0.25 },
  ocean: { attackSpeed: 0.5, adMult: 1, windupPct: 0.25 },
  thunder: { attackSpeed: 0.75, adMult: 0.67, windupPct: 0.25 },
  cloud: { attackSpeed: 1, adMult: 0.5, windupPct: 0.25 },
  mountain: { attackSpeed: 0.25, adMult: 1.5, windupPct: 0.16 },
};

export interface DragonElementProfile {
  readonly attackSpeed: number;
  readonly adMult: number;
  readonly windupPct: number;
}

/** Factors for a camp monster's health, attack damage and experience at this average hero level. */
export function scaleCampMonsterStats(level: number): { hpMult: number; adMult: number; xpMult: number } {
  const whole = clamp(Math.round(level), 1, 18);
  return { hpMult: healthFactor(whole), adMult: 1 + 0.1 * (whole - 1), xpMult: experienceFactor(whole) };
}

function healthFactor(level: number): number {
  if (level <= 2) return 1;
  return level <= 11 ? 1 + 0.15 * (level - 2) : 2.35 + 0.02 * (level - 11);
}

function experienceFactor(level: number): number {
  if (level <= 2) return 1;
  if (level === 3) return 1.025;
  return level === 4 ? 1.075 : Math.min(1.35, 1.15 + 0.05 * (level - 5));
}
