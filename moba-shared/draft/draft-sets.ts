import type { PlayTeam } from '#core/model/basics';
import type { DraftError, DraftSeat, DraftState, DraftStep } from '#shared/draft/draft-state';

/* Values derived from a draft's state: whose turn it is, and which heroes are available. */

export function currentDraftStep(state: DraftState): DraftStep | null {
  if (state.phase !== 'ban' && state.phase !== 'pick') return null;
  if (state.kind === 'blind') return { kind: 'pick', seats: [...state.seats.keys()] };
  return state.steps[state.stepIndex] ?? null;
}

/** Seats of the current step that have not banned or picked yet. */
export function actingSeats(state: DraftState): number[] {
  const seats = currentDraftStep(state)?.seats ?? [];
  return seats.filter((seat) =>
    state.phase === 'ban' ? state.bans[seat] === null : !state.seats[seat]!.locked,
  );
}

/** -1 if the seat has already had its turn. */
export function pickStepIndexOfSeat(state: DraftState, seat: number): number {
  return state.steps.findIndex(
    (step, index) => index >= state.stepIndex && step.kind === 'pick' && step.seats.includes(seat),
  );
}

/** Whether players may still say which hero they would like. */
export function isChoosing({ phase }: DraftState): boolean {
  return phase === 'intent' || phase === 'ban' || phase === 'pick';
}

export function seatsOfSide(state: DraftState, side: PlayTeam): DraftSeat[] {
  return state.seats.filter((seat) => seat.side === side);
}

export function areTeammates(one: DraftSeat | undefined, other: DraftSeat | undefined): boolean {
  return one !== undefined && one !== other && one.side === other?.side;
}

export function bansOfSide(state: DraftState, side: PlayTeam): string[] {
  return state.bans.filter((ban, seat): ban is string => !!ban && state.seats[seat]!.side === side);
}

/** The bans visible to a team; those of the other team are hidden until the ban phase ends. */
export function bannedHeroes(state: DraftState, side: PlayTeam): Set<string> {
  return new Set(
    state.phase === 'ban' ? bansOfSide(state, side) : state.bans.filter((ban): ban is string => !!ban),
  );
}

/**
 * In ranked drafts, a hero can be picked by only one team, unless so many are banned that there would not
 * be enough.
 */
export function allowsEnemyMirror(state: DraftState): boolean {
  return state.kind !== 'ranked' || heroesInPlay(state) < state.seats.length;
}

export function takenHeroesForSeat(state: DraftState, seat: number): Set<string> {
  const me = state.seats[seat]!;
  const team = seatsOfSide(state, me.side);
  if (state.isVote || heroesInPlay(state) < team.length) return new Set();
  const rivals = allowsEnemyMirror(state) ? team : state.seats;
  return new Set(rivals.flatMap((other) => (other !== me && other.heroId ? [other.heroId] : [])));
}

export function availableHeroesForSeat(state: DraftState, seat: number): string[] {
  return freeHeroesAmong(state, seat, choiceOfSeat(state, seat));
}

/** Whoever has none of his own left may pick any other, as he would get one when the time is over. */
function choiceOfSeat(state: DraftState, seat: number): readonly string[] {
  const { pool } = state.seats[seat]!;
  return freeHeroesAmong(state, seat, pool).length > 0 ? pool : state.allHeroes;
}

function freeHeroesAmong(state: DraftState, seat: number, heroes: readonly string[]): string[] {
  const banned = bannedHeroes(state, state.seats[seat]!.side);
  const taken = takenHeroesForSeat(state, seat);
  return heroes.filter((hero) => !banned.has(hero) && !taken.has(hero));
}

/** The reason why the seat cannot have the hero, if there is one. */
export function heroFault(state: DraftState, seat: number, hero: string): DraftError | undefined {
  if (!choiceOfSeat(state, seat).includes(hero)) return 'hero_unavailable';
  if (bannedHeroes(state, state.seats[seat]!.side).has(hero)) return 'hero_banned';
  return takenHeroesForSeat(state, seat).has(hero) ? 'hero_taken' : undefined;
}

/** Hidden bans are not included, because the number would reveal them. */
function heroesInPlay({ allHeroes, bans, phase }: DraftState): number {
  return phase === 'ban' ? allHeroes.length : allHeroes.filter((hero) => !bans.includes(hero)).length;
}
