import type { BrainTurn } from '#core/bots/agent/brain/brain-turn';

/** Short ways out of a lane that needs nobody now. */

export function escortToCrab(_turn: BrainTurn): boolean {
  return false;
}

export function roamToSideLane(_turn: BrainTurn): boolean {
  return false;
}

export function coverMidRiver(_turn: BrainTurn): boolean {
  return false;
}
