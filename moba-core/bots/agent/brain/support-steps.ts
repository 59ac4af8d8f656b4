/*
 * Answering false, these steps leave the turn to whatever comes after them in the brain's list.
 */
import type { BrainTurn } from '#core/bots/agent/brain/brain-turn';

/** Where a support is most use. */

export function standBesideCarry(_turn: BrainTurn): boolean {
  return false;
}

export function roamToMid(_turn: BrainTurn): boolean {
  return false;
}

export function followJungler(_turn: BrainTurn): boolean {
  return false;
}
