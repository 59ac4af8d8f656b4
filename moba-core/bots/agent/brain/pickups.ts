import type { BrainTurn } from '#core/bots/agent/brain/brain-turn';

/** Heals at a spirit fruit nearby. */
export function takeSpiritFruit(_turn: BrainTurn): boolean {
  return false;
}

/** Fetches essence for the team's minions; a support's task. */
export function takeSpiritCrystal(_turn: BrainTurn): boolean {
  return false;
}
