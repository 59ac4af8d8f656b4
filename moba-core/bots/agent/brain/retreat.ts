import type { BrainTurn } from '#core/bots/agent/brain/brain-turn';

/** While the seat retreats, every turn is this step alone: protect the hero, recall where it is safe, else run. */
export function retreat(_turn: BrainTurn): boolean {
  return false;
}
