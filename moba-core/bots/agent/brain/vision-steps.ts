import type { BrainTurn } from '#core/bots/agent/brain/brain-turn';

/** Wards, sweeps and watched places. */

/** Places and clears wards; keeps the result for the steps that walk to one. */
export function tendWards(_turn: BrainTurn): boolean {
  return false;
}

/** Follows the sweeping trinket while it works. */
export function patrolSweep(_turn: BrainTurn): boolean {
  return false;
}

/** A ward that cannot wait for the intent. */
export function walkToUrgentWard(_turn: BrainTurn): boolean {
  return false;
}

export function holdVision(_turn: BrainTurn): boolean {
  return false;
}

/** A ward that can. */
export function walkToWard(_turn: BrainTurn): boolean {
  return false;
}
