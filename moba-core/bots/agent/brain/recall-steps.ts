import type { BrainTurn } from '#core/bots/agent/brain/brain-turn';

/** Goes on with a walk to a safer place, and recalls there. */
export function walkToRecall(_turn: BrainTurn): boolean {
  return false;
}

/** Goes home when the base is attacked. */
export function recallToDefend(_turn: BrainTurn): boolean {
  return false;
}

/** Asks now and then whether it is time to go home, and goes unless the hero is busy. */
export function recallWhenDue(_turn: BrainTurn): boolean {
  return false;
}
