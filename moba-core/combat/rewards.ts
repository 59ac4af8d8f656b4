import type { EventBus } from '#core/kernel/event-bus';
import type { PlayTeam } from '#core/model/basics';
import type { KillBounty } from '#core/model/damage';
import { ECONOMY_CONFIG, LEVEL_XP_THRESHOLDS } from '#core/model/economy-config';
import type { GoldReason } from '#core/model/match-events';
import type { Unit } from '#core/model/unit';

export const HERO_LEVEL_CAP = ECONOMY_CONFIG.levelCap.default;

/** Total experience with which a hero of level L reaches level L + 1, at index L; entry 0 is level 1. */
export const HERO_XP_THRESHOLDS = LEVEL_XP_THRESHOLDS;

/**
 * Gives a unit gold and reports it. Returns what was granted, after the multiplier; an amount of 0 or
 * less grants nothing.
 */
export function grantGold(
  unit: Unit,
  amount: number,
  reason: GoldReason,
  events?: EventBus,
  tick = 0,
  timeSec = 0,
  mult = 1,
): number {
  if (!(amount > 0)) return 0;
  const granted = amount * mult;
  unit.gold += granted;
  unit.totalGoldEarned += granted;
  if (unit.kind === 'hero' && isFarmGold(reason)) {
    unit.customState._farmGoldSinceDeath = farmGoldSinceDeath(unit) + granted;
  }
  events?.emit({ type: 'Gold', tick, timeSec, unitId: unit.id, amount: granted, reason });
  return granted;
}

/** Gives a living hero experience and returns the number of levels it gained. */
export function grantXp(
  unit: Unit,
  amount: number,
  events?: EventBus,
  tick = 0,
  timeSec = 0,
  mult = 1,
): number {
  if (unit.kind !== 'hero' || !unit.alive || unit.level >= HERO_LEVEL_CAP || !(amount > 0)) return 0;
  const bonusMult = unit.customState.xpBonusMult || 1;
  unit.xp += amount * mult * bonusMult;
  let gained = 0;
  while (unit.level < HERO_LEVEL_CAP && unit.xp >= (HERO_XP_THRESHOLDS[unit.level] ?? Infinity)) {
    unit.level++;
    unit.skillPoints++;
    unit.dirtyStats = true;
    gained++;
    events?.emit({ type: 'LevelUp', tick, timeSec, unitId: unit.id, level: unit.level });
  }
  return gained;
}

/**
 * The gold for killing a hero: high after a kill streak or with a farm lead, low after several deaths in a
 * row. The mode's gold multiplier is applied later.
 */
export function computeKillBounty(
  victimKillStreak: number,
  victimDeathStreak: number,
  isFirstBlood: boolean,
  farmGoldLead = 0,
): KillBounty {
  const { kill } = ECONOMY_CONFIG;
  let bounty = kill.baseGold;
  let isShutdown = false;
  if (victimKillStreak >= kill.streakStart) {
    bounty = entryOrLast(kill.streakTable, victimKillStreak);
    isShutdown = true;
  } else if (victimDeathStreak >= 1) {
    bounty = entryOrLast(kill.deathTable, victimDeathStreak);
  }
  const { thresholdGold, stepGold, bonusPerStep, maxBonus, maxTotalGold } = kill.farmBounty;
  if (farmGoldLead >= thresholdGold && victimDeathStreak === 0) {
    const steps = Math.floor((farmGoldLead - thresholdGold) / stepGold) + 1;
    bounty = Math.min(maxTotalGold, bounty + Math.min(maxBonus, steps * bonusPerStep));
    isShutdown = true;
  }
  if (isFirstBlood) bounty += kill.firstBloodBonus;
  return { bounty, isShutdown };
}

/** Experience of a hero kill before it is shared. */
export function xpForHeroKill(victimLevel: number): number {
  return ECONOMY_CONFIG.kill.xpBase + ECONOMY_CONFIG.kill.xpPerLevel * victimLevel;
}

/**
 * The share of a reward that each of `receivers` heroes gets. Together they get more than a single hero
 * would; each one gets less.
 */
export function xpShareFactor(receivers: number): number {
  if (receivers <= 0) return 0;
  return entryOrLast(ECONOMY_CONFIG.xpShare.shareMult, receivers - 1) / receivers;
}

/** Heroes below their victim's level gain more, heroes above it gain less. */
export function levelGapXpFactor(receiverLevel: number, victimLevel: number): number {
  const { catchUpPct, catchUpMaxBonus, overLevelPenaltyPct, overLevelMinMult } = ECONOMY_CONFIG.kill;
  const behind = victimLevel - receiverLevel;
  if (behind >= 0) return 1 + Math.min(catchUpMaxBonus, catchUpPct * behind);
  return Math.max(overLevelMinMult, 1 + overLevelPenaltyPct * behind);
}

/** Shares a monster's experience among the living heroes of a team near the point where it fell. */
export function shareMonsterXp(
  units: readonly Unit[],
  team: PlayTeam,
  x: number,
  y: number,
  amount: number,
  events?: EventBus,
  tick = 0,
  timeSec = 0,
  mult = 1,
): void {
  let sharers = 0;
  for (const unit of units) if (sharesXp(unit, team, x, y)) sharers++;
  const part = amount * xpShareFactor(sharers);
  for (const unit of units) {
    if (sharesXp(unit, team, x, y)) grantXp(unit, part, events, tick, timeSec, mult);
  }
}

/** Gold that a hero earned from minions, monsters and plates since its last death. */
export function farmGoldSinceDeath(hero: Unit): number {
  return hero.customState._farmGoldSinceDeath ?? 0;
}

export function isInXpRange(unit: Unit, x: number, y: number): boolean {
  const dx = unit.x - x;
  const dy = unit.y - y;
  return dx * dx + dy * dy <= ECONOMY_CONFIG.xpShare.range * ECONOMY_CONFIG.xpShare.range;
}

function sharesXp(unit: Unit, team: PlayTeam, x: number, y: number): boolean {
  return unit.kind === 'hero' && unit.alive && unit.team === team && isInXpRange(unit, x, y);
}

function isFarmGold(reason: GoldReason): boolean {
  return reason === 'minion_lasthit' || reason === 'monster_kill' || reason === 'turret_plate';
}

function entryOrLast(table: readonly number[], index: number): number {
  return table[Math.min(index, table.length - 1)] ?? 0;
}
