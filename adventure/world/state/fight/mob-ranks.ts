/*
 * Holds the fighting values of mobs by rank and those for activity mobs, and derives a mob's rank
 * from its two flags.
 */
import type { WorldMob } from '#adventure/world/state/world-records';

export const MOB_RANKS = {
  normal: { aggroRadius: 15, leashRadius: 28, attackCooldown: 1.45, respawnSec: 12, killStyle: 45 },
  elite: { aggroRadius: 18, leashRadius: 28, attackCooldown: 1.45, respawnSec: 22, killStyle: 110 },
  boss: { aggroRadius: 22, leashRadius: 34, attackCooldown: 1.25, respawnSec: 40, killStyle: 220 },
} as const;

/** Overrides the values of the rank for mobs created by activities. */
export const ACTIVITY_MOB = { aggroRadius: 42, leashRadius: 52, respawnSec: 9999 } as const;

export function mobRank({ isWorldBoss, isElite }: WorldMob): keyof typeof MOB_RANKS {
  // Checked first, so a mob with both flags counts as a boss.
  if (isWorldBoss) return 'boss';
  return isElite ? 'elite' : 'normal';
}
