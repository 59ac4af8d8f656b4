/*
 * Drives a draft forward in time. Each pass first lets the bots act, then checks the deadline and,
 * if it has passed, fills in what is missing and enters the next phase. Passes repeat until the
 * draft has ended or is waiting for a player or the clock.
 */
import { chooseBotPick, runDraftBots } from '#shared/draft/draft-bots';
import { completeDraftStepIfDone, enterCurrentDraftStep, enterPhase } from '#shared/draft/draft-phases';
import { actingSeats } from '#shared/draft/draft-sets';
import type { DraftRandom, DraftState } from '#shared/draft/draft-state';
import { requestsWithout } from '#shared/draft/draft-swaps';

const MAX_PASSES = 64;

/**
 * Lets bots act and ends phases whose time is up. The host calls it after every action and several times a
 * second.
 */
export function tickDraft(state: DraftState, now: number, rng: DraftRandom): void {
  for (let pass = 0; pass < MAX_PASSES; pass++) {
    // A finished step may open another one in which bots act, so they get their turn before the
    // deadline is checked. The limit on passes guarantees that the call returns.
    if (runDraftBots(state, now, rng)) continue;
    if (state.phase === 'done' || state.phase === 'aborted' || now < state.deadline) return;
    advanceDraftPhase(state, now, rng);
  }
}

function advanceDraftPhase(state: DraftState, now: number, rng: DraftRandom): void {
  switch (state.phase) {
    case 'lanes':
      enterPhase(state, 'intent', now);
      break;
    case 'intent':
      enterCurrentDraftStep(state, now);
      break;
    case 'ban':
      // Gives up the bans that were not used, so that no seat is left to act and the step can end.
      for (const seat of actingSeats(state)) state.bans[seat] = '';
      completeDraftStepIfDone(state, now);
      break;
    case 'pick':
      for (const seat of actingSeats(state)) {
        // Each hero is stored before the next seat chooses, so later choices are based on the
        // updated state.
        Object.assign(state.seats[seat]!, { heroId: chooseBotPick(state, seat, rng), locked: true });
        state.orderSwaps = requestsWithout(state.orderSwaps, seat);
      }
      completeDraftStepIfDone(state, now);
      break;
    case 'swap':
      enterPhase(state, 'final', now);
      break;
    case 'final':
      state.phase = 'done';
  }
}
