import { mixSeed } from '#core/kernel/hashing';
import { Mulberry32Random } from '#core/kernel/random-streams';

/**
 * A unit's pseudo-random critical strikes: each miss raises the chance of the next roll. Streaks become
 * rare while the average stays at the stat's value.
 */
export interface PrdCritState {
  rng: Mulberry32Random;
  /** Failed rolls since the last success. */
  missStreak: number;
}

/** A unit's sequence of rolls depends on the match seed and its id alone. */
export function createPrdCritState(matchSeed: number, unitId: number): PrdCritState {
  return { rng: new Mulberry32Random(mixSeed(matchSeed, unitId)), missStreak: 0 };
}

/**
 * Rolls with the nominal chance `p`. Chances of 0 and 1 use no random number, and 0 keeps the miss streak.
 */
export function rollPrdChance(state: PrdCritState, p: number): boolean {
  if (p <= 0) return false;
  if (p >= 1) {
    state.missStreak = 0;
    return true;
  }
  const chance = Math.min(1, prdBaseChance(p) * (state.missStreak + 1));
  if (state.rng.next() < chance) {
    state.missStreak = 0;
    return true;
  }
  state.missStreak++;
  return false;
}

/** Chance of the first roll after a success, for the nominal chance `p`. */
export function prdBaseChance(p: number): number {
  if (p <= 0) return 0;
  if (p >= 1) return 1;
  const x = p / PRD_TABLE_STEP;
  const k = Math.floor(x);
  const lower = PRD_CHANCE_TABLE[k];
  const upper = PRD_CHANCE_TABLE[k + 1];
  if (lower === undefined || upper === undefined) return 1;
  return lower + (upper - lower) * (x - k);
}

const PRD_TABLE_STEP = 0.05;

/** Base chances for the nominal chances 0, 0.05, 0.10 ... 1. */
export const PRD_CHANCE_TABLE: readonly number[] = [
  0, 0.0038, 0.01475, 0.03222, 0.0557, 0.08475, 0.11895, 0.15798, 0.20155, 0.24931, 0.3021, 0.3604, 0.42265,
  0.48113, 0.57143, 0.66667, 0.75, 0.82353, 0.88889, 0.94737, 1,
];
