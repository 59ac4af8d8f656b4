/*
 * Decides and carries out what bots do when it is their turn to ban or pick. Bans go through the
 * same checked action as those of players, while picks first try to serve a teammate's request and
 * otherwise lock a hero directly. Choices narrow a list of heroes by preference and draw one at
 * random from what remains. The clock uses the same pick choice for players whose time is up.
 */
import { draftBan, draftFulfillHelpPick, lockHero } from '#shared/draft/draft-actions';
import { completeDraftStepIfDone } from '#shared/draft/draft-phases';
import {
  actingSeats,
  areTeammates,
  availableHeroesForSeat,
  bansOfSide,
  seatsOfSide,
} from '#shared/draft/draft-sets';
import type { DraftRandom, DraftSeat, DraftState } from '#shared/draft/draft-state';
import { MATCHMAKING_CONFIG } from '#shared/matchmaking/matchmaking-config';

const LANES_OF_ROLE: ReadonlyMap<unknown, readonly unknown[]> = new Map(
  Object.entries(MATCHMAKING_CONFIG.roleLanes),
);

/** Lets bots in the current step act. Returns whether the draft changed. */
export function runDraftBots(state: DraftState, now: number, rng: DraftRandom): boolean {
  const { phase, stepIndex } = state;
  // The list is fixed before anyone acts, so seats of a step that opens during the loop wait for
  // the next call.
  for (const seat of actingSeats(state).filter((seat) => state.seats[seat]!.isBot)) {
    // Each bot chooses after the previous ban is stored, so two bots of one side do not ban the
    // same hero.
    if (phase === 'ban') draftBan(state, seat, chooseBotBan(state, seat, rng), now);
    else if (!serveHelpPick(state, seat, now)) {
      // Unlike draftPick, lockHero does not end the step, so that has to be done here.
      lockHero(state, seat, chooseBotPick(state, seat, rng));
      completeDraftStepIfDone(state, now);
    }
  }
  // False if bots acted but the step is still waiting for a player.
  return state.phase !== phase || state.stepIndex !== stepIndex;
}

/**
 * Also used for players who run out of time: the hero they selected, otherwise one that suits their lane
 * and that no teammate wants. In a vote they join their team.
 */
export function chooseBotPick(state: DraftState, seat: number, rng: DraftRandom): string {
  const me = state.seats[seat]!;
  const available = availableHeroesForSeat(state, seat);
  if (me.intent && available.includes(me.intent)) return me.intent;
  const team = state.seats.filter((other) => areTeammates(me, other));
  // Each teammate counts with the locked hero or else the wish. Popular heroes are more likely:
  // with the votes A, A, B, hero A is drawn two times out of three.
  const votes = state.isVote ? team.flatMap(({ heroId, intent }) => heroId ?? intent ?? []) : [];
  if (votes.length > 0) return drawFrom(votes, rng)!;
  const claimed = wishesOf(team.filter(({ locked }) => !locked));
  // Both filters are preferences: if no hero satisfies one, the list stays as it was.
  const candidates = preferring(available, (hero) => !claimed.includes(hero));
  const suited = preferring(
    candidates,
    (hero) => !!LANES_OF_ROLE.get(state.heroRoles[hero])?.includes(me.lane),
  );
  return drawFrom(suited, rng) ?? state.allHeroes[0]!;
}

/** A ban suggested by the team, otherwise any hero that no teammate wants to play. */
function chooseBotBan(state: DraftState, seat: number, rng: DraftRandom): string | null {
  const { side } = state.seats[seat]!;
  const team = seatsOfSide(state, side);
  // Sparing the wishes also means that a suggested ban is ignored while a teammate wants that
  // hero.
  const spared = [...bansOfSide(state, side), ...wishesOf(team)];
  const open = state.allHeroes.filter((hero) => !spared.includes(hero));
  const suggested = team.map(({ banSuggest }) => banSuggest).find((hero) => hero && open.includes(hero));
  return suggested ?? drawFrom(open, rng) ?? null;
}

function serveHelpPick(state: DraftState, seat: number, now: number): boolean {
  // Stops at the first request that succeeds, since the seat is then locked. Refused attempts
  // change nothing.
  return state.seats.some((_, asker) => draftFulfillHelpPick(state, seat, asker, now).ok);
}

function wishesOf(seats: readonly DraftSeat[]): (string | null)[] {
  return seats.flatMap(({ intent, helpPickHeroId }) => [intent, helpPickHeroId]);
}

function preferring(heroes: string[], isBetter: (hero: string) => boolean): string[] {
  return heroes.some(isBetter) ? heroes.filter(isBetter) : heroes;
}

function drawFrom(heroes: readonly string[], rng: DraftRandom): string | undefined {
  // The remainder keeps the index valid even if the generator returns exactly 1: with 5 heroes,
  // index 5 becomes 0.
  return heroes.length > 0 ? heroes[Math.floor(rng() * heroes.length) % heroes.length] : undefined;
}
