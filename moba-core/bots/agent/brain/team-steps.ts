import type { BrainTurn } from '#core/bots/agent/brain/brain-turn';

/** What the team wants of the hero, or the hero of its team. */

export function teleportToTask(_turn: BrainTurn): boolean {
  return false;
}

/** Answers a person's call to retreat or rally. */
export function followTeamSignal(_turn: BrainTurn): boolean {
  return false;
}

/** Heals and shields allies outside fights. */
export function supportAllies(_turn: BrainTurn): boolean {
  return false;
}

/** Helps the jungler with its first buff. */
export function leashFirstBuff(_turn: BrainTurn): boolean {
  return false;
}

/** Takes a buff that the jungler leaves to this hero. */
export function receiveBuff(_turn: BrainTurn): boolean {
  return false;
}

/** Summons the siege pioneer where there is a turret for it. */
export function summonPioneer(_turn: BrainTurn): boolean {
  return false;
}
