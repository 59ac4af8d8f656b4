/*
 * Moves a draft between its phases and sets the deadline of each. When the last seat of a step has
 * acted, the step index advances in ranked drafts and the next step, or the phase after all steps,
 * is entered. Wishes for heroes that are gone are cleared along the way.
 */
import { actingSeats } from '#shared/draft/draft-sets';
import type { DraftPhase, DraftSeat, DraftState } from '#shared/draft/draft-state';
import { DRAFT_TIMING } from '#shared/matchmaking/matchmaking-config';

const PHASE_SECONDS = {
  intent: DRAFT_TIMING.intentSec,
  ban: DRAFT_TIMING.stepSec,
  pick: DRAFT_TIMING.stepSec,
  swap: DRAFT_TIMING.swapSec,
  final: DRAFT_TIMING.finalSec,
  done: 0,
} satisfies Partial<Record<DraftPhase, number>>;

export function enterPhase(state: DraftState, phase: keyof typeof PHASE_SECONDS, now: number): void {
  state.phase = phase;
  // Times are in milliseconds, the settings in seconds.
  state.deadline = now + PHASE_SECONDS[phase] * 1000;
  if (phase !== 'swap' && phase !== 'final') return;
  // The last two phases each need a new confirmation from everybody.
  for (const seat of state.seats) seat.ready = false;
  state.orderSwaps = [];
  if (phase === 'final') state.swaps = [];
}

export function enterCurrentDraftStep(state: DraftState, now: number): void {
  // A swap time of 0 turns the swap phase off.
  const afterSteps = state.kind === 'ranked' && PHASE_SECONDS.swap > 0 ? 'swap' : 'final';
  // Past the last step there is no entry, which leads to the phase after the steps.
  enterPhase(state, state.steps[state.stepIndex]?.kind ?? afterSteps, now);
}

export function completeDraftStepIfDone(state: DraftState, now: number): void {
  // Makes it harmless to call this after every single action.
  if (actingSeats(state).length > 0) return;
  // Runs before the phase changes, and for both sides, because draftBan clears only the wishes of
  // the banning side.
  if (state.phase === 'ban') for (const ban of state.bans) dropWishesFor(ban, state.seats);
  if (state.kind === 'ranked') state.stepIndex++;
  enterCurrentDraftStep(state, now);
}

/** Removes requests for a hero that is no longer available to these seats. */
export function dropWishesFor(hero: string | null, seats: readonly DraftSeat[]): void {
  for (const seat of seats) {
    if (seat.intent === hero) seat.intent = null;
    if (seat.helpPickHeroId === hero) seat.helpPickHeroId = null;
  }
}
