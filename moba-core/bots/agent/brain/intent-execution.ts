/*
 * Steps that read the intent stored on the seat: siegeTower and workWave act only when it is
 * theirs, and false hands the turn to the next step.
 */
import type { BrainTurn } from '#core/bots/agent/brain/brain-turn';
import { runLaneWaveRoutine } from '#core/bots/behaviours/lane/lane-routine';

/** Carries out the chosen intent. */

export function invadeBuff(_turn: BrainTurn): boolean {
  return false;
}

export function siegeTower({ seat, context, siegeStructure, isSiegeSafe }: BrainTurn): boolean {
  if (seat.currentIntent !== 'SIEGE_TOWER' || !siegeStructure || !isSiegeSafe) return false;
  context.attackUnit(siegeStructure.id);
  return true;
}

export function layAmbush(_turn: BrainTurn): boolean {
  return false;
}

export function gankOrRoam(_turn: BrainTurn): boolean {
  return false;
}

export function clearJungle(_turn: BrainTurn): boolean {
  return false;
}

export function workWave({ seat, context }: BrainTurn): boolean {
  const { currentIntent } = seat;
  if (currentIntent !== 'WAVE_CONTROL' && currentIntent !== 'CATCH_WAVE') return false;
  // A matching intent does not end the turn by itself: if the routine answers false, the later
  // steps still get their chance.
  return runLaneWaveRoutine(context);
}
