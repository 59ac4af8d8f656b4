import type { BrainTurn } from '#core/bots/agent/brain/brain-turn';

/** Keeps a hero from standing too deep in a side lane while enemies are unseen. */

export function holdSplitPush(_turn: BrainTurn): boolean {
  return false;
}

export function holdAgainstFog(_turn: BrainTurn): boolean {
  return false;
}
