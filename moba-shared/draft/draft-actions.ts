/*
 * Checks and carries out what a single seat asks for during a draft: wishes, bans, picks, loadout
 * and readiness. Each action tests phase, seat and hero before it writes to the shared state, and
 * reports the first reason for refusal. Bans and picks then call completeDraftStepIfDone, which
 * moves the draft on once nobody in the step is left to act. Locking a hero also removes wishes
 * that can no longer come true.
 */
import { completeDraftStepIfDone, dropWishesFor, enterPhase } from '#shared/draft/draft-phases';
import {
  allowsEnemyMirror,
  areTeammates,
  bansOfSide,
  currentDraftStep,
  heroFault,
  isChoosing,
  seatsOfSide,
} from '#shared/draft/draft-sets';
import {
  ACCEPTED,
  type DraftLoadout,
  type DraftResult,
  type DraftState,
  refused,
} from '#shared/draft/draft-state';
import { requestsWithout } from '#shared/draft/draft-swaps';

/*
 * Actions that a player takes for their own seat. A refused action changes nothing. A hero of null
 * withdraws a request.
 */

export function draftSetIntent(state: DraftState, seat: number, hero: string | null): DraftResult {
  const me = state.seats[seat];
  if (!isChoosing(state)) return refused('bad_phase');
  if (!me) return refused('bad_target');
  if (me.locked) return refused('already_locked');
  const fault = hero === null ? undefined : heroFault(state, seat, hero);
  // Outside the pick phase, a wish is refused only for a hero that is unavailable; other faults
  // are tolerated until picking starts. Null skips the hero check, so withdrawing cannot fail
  // because of a hero.
  if (fault && (fault === 'hero_unavailable' || state.phase === 'pick')) return refused(fault);
  me.intent = hero;
  return ACCEPTED;
}

export function draftSetBanSuggest(state: DraftState, seat: number, hero: string | null): DraftResult {
  const me = state.seats[seat];
  if (state.phase !== 'intent' && state.phase !== 'ban') return refused('bad_phase');
  if (!me) return refused('bad_target');
  // A hero that is already banned is accepted here, because chooseBotBan skips suggestions that
  // are no longer open.
  if (hero !== null && !state.allHeroes.includes(hero)) return refused('hero_unavailable');
  me.banSuggest = hero;
  return ACCEPTED;
}

export function draftSetHelpPick(state: DraftState, seat: number, hero: string | null): DraftResult {
  const me = state.seats[seat];
  if (state.kind !== 'ranked' || !isChoosing(state)) return refused('bad_phase');
  if (!me) return refused('bad_target');
  if (me.locked) return refused('already_locked');
  const fault = hero === null ? undefined : heroFault(state, seat, hero);
  if (fault) return refused(fault);
  me.helpPickHeroId = hero;
  // Asking for a hero also makes it the player's own wish. Withdrawing the request keeps that
  // wish.
  me.intent = hero ?? me.intent;
  return ACCEPTED;
}

/** Picks a hero that a teammate has asked for; both can swap heroes after locking. */
export function draftFulfillHelpPick(
  state: DraftState,
  seat: number,
  forSeat: number,
  now: number,
): DraftResult {
  const asker = state.seats[forSeat];
  if (state.kind !== 'ranked' || state.phase !== 'pick') return refused('bad_phase');
  // An unknown player arrives as seat -1, for which there is no asker, and is refused here as
  // well.
  if (!asker?.helpPickHeroId || asker.locked || !areTeammates(state.seats[seat], asker))
    return refused('bad_target');
  // Turn, lock and hero are checked for the seat that picks, not for the one that asked.
  const result = draftPick(state, seat, asker.helpPickHeroId, now);
  // Needed for votes, where lockHero returns before it drops wishes. After a refused pick the
  // request stays open.
  if (result.ok) asker.helpPickHeroId = null;
  return result;
}

/** Null skips the ban. Both teams may ban the same hero. */
export function draftBan(state: DraftState, seat: number, hero: string | null, now: number): DraftResult {
  const step = currentDraftStep(state);
  if (step?.kind !== 'ban') return refused('bad_phase');
  if (!step.seats.includes(seat)) return refused('not_your_turn');
  // Null means that this seat has not banned yet.
  if (state.bans[seat] !== null) return refused('already_locked');
  if (hero !== null) {
    const { side } = state.seats[seat]!;
    if (!state.allHeroes.includes(hero)) return refused('hero_unavailable');
    if (bansOfSide(state, side).includes(hero)) return refused('hero_banned');
    // Only the own side loses its wishes now. The other side's are dropped when the ban step is
    // complete.
    dropWishesFor(hero, seatsOfSide(state, side));
  }
  // A skipped ban is stored as a value other than null, so it counts as used and a second attempt
  // is refused.
  state.bans[seat] = hero ?? '';
  // Has to follow the write, because it looks for seats that still need to act.
  completeDraftStepIfDone(state, now);
  return ACCEPTED;
}

export function draftPick(state: DraftState, seat: number, hero: string, now: number): DraftResult {
  const step = currentDraftStep(state);
  if (step?.kind !== 'pick') return refused('bad_phase');
  if (!step.seats.includes(seat)) return refused('not_your_turn');
  if (state.seats[seat]!.locked) return refused('already_locked');
  const fault = heroFault(state, seat, hero);
  if (fault) return refused(fault);
  lockHero(state, seat, hero);
  completeDraftStepIfDone(state, now);
  return ACCEPTED;
}

/** Performs no checks, because it is also used for bots. */
export function lockHero(state: DraftState, seat: number, hero: string): void {
  const me = state.seats[seat]!;
  me.heroId = hero;
  me.locked = true;
  me.helpPickHeroId = null;
  // Comes before the exit for votes, so that order swaps are updated there too.
  state.orderSwaps = requestsWithout(state.orderSwaps, seat);
  // In a vote the wishes of the others must survive, because chooseBotPick counts them as votes.
  if (state.isVote) return;
  // If both teams may play the same hero, only teammates lose their wish for it, otherwise
  // everybody does. The seat itself is already marked as locked, so the filter below leaves its
  // own intent alone.
  const rivals = allowsEnemyMirror(state) ? seatsOfSide(state, me.side) : state.seats;
  dropWishesFor(
    hero,
    rivals.filter((other) => !other.locked),
  );
}

/** Replaces the given fields and keeps the others. */
export function draftSetLoadout(state: DraftState, seat: number, partial: DraftLoadout): DraftResult {
  const me = state.seats[seat];
  if (state.phase === 'done' || state.phase === 'aborted') return refused('bad_phase');
  if (!me) return refused('bad_target');
  // A field that is present but undefined would overwrite the stored value when the objects are
  // merged.
  const given = Object.entries(partial).filter(([, value]) => value !== undefined);
  me.loadout = { ...me.loadout, ...Object.fromEntries(given) };
  return ACCEPTED;
}

export function draftSetReady(state: DraftState, seat: number, now: number): DraftResult {
  const me = state.seats[seat];
  if (state.phase !== 'swap' && state.phase !== 'final') return refused('bad_phase');
  if (!me) return refused('bad_target');
  me.ready = true;
  // Players who are ready for the battle no longer trade heroes.
  if (state.phase === 'final') state.swaps = requestsWithout(state.swaps, seat);
  // Bots never need to confirm. Entering the final phase resets all confirmations, so each player
  // has to confirm once in each of the two phases.
  if (state.seats.every(({ isBot, ready }) => isBot || ready))
    enterPhase(state, state.phase === 'swap' ? 'final' : 'done', now);
  return ACCEPTED;
}
