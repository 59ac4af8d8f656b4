import type { BrainTurn } from '#core/bots/agent/brain/brain-turn';

/** Fights for an epic monster: gathers, hits it, keeps enemies away or backs off. */
export function contestObjective(_turn: BrainTurn): boolean {
  return false;
}
