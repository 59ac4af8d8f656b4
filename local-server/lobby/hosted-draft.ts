/*
 * Runs the draft between a found match and its start. beginDraft builds the shared draft state and
 * makes it the stage of every player; after that, requests of players and the passing of time both
 * go through stepDraft, which moves the clock, settles clone votes, and either shows the draft or
 * finishes it. Seats are addressed by their index in the found match, so the state must keep the
 * same order. The draft ends in a launched match, or in disbanding when a player leaves or no
 * match can be launched.
 */
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { PlayTeam } from '#core/model/basics';
import { tickDraft } from '#shared/draft/draft-clock';
import { applyDraftRequest, type DraftRequest } from '#shared/draft/draft-requests';
import { seatsOfSide } from '#shared/draft/draft-sets';
import { createDraftState, type DraftState } from '#shared/draft/draft-state';
import { getDraftSeatView } from '#shared/draft/draft-view';
import { isSpellAllowedIn } from '#shared/lobby/mode-spells';
import { DRAFT_TIMING } from '#shared/matchmaking/matchmaking-config';
import { refuse } from '../frame/refusal';
import {
  type FoundMatch,
  type HostedDraft,
  nowOf,
  type Player,
  playersOf,
  type Seat,
  seatOf,
  tell,
} from './lobby';
import { launchMatch } from './matches';
import { ALL_HEROES, heroPoolOf } from './profiles';
import { disband } from './queue';
import { SIDES, shuffled, teamSizeOf, usualSpells } from './seating';

const HERO_ROLES = Object.fromEntries([...HERO_DATA_TABLE].map(([id, { role }]) => [id, role]));

export function beginDraft(found: FoundMatch): void {
  const players = playersOf(found);
  // Made once for the whole draft, because the dealer's decks shrink with each seat. A new dealer
  // per seat could give the same hero to two players of a team.
  const poolOf = found.mode.draft === 'aram_random' ? dealer(found) : ownPool(found);
  const state = createDraftState({
    kind: found.mode.draft === 'ranked' ? 'ranked' : 'blind',
    seats: found.seats.map((seat) => {
      const { playerId, name, side, lane, isBot } = seat;
      return {
        playerId,
        name,
        side,
        lane,
        isBot,
        pool: poolOf(seat),
        loadout: { spells: usualSpells(found.mode, lane) },
      };
    }),
    bansPerTeam: bansPerTeam(found),
    isVote: found.mode.draft === 'clone_vote',
    allHeroes: ALL_HEROES,
    heroRoles: HERO_ROLES,
    now: nowOf(players[0]!),
  });
  const draft: HostedDraft = { kind: 'draft', found, state, shown: new Map() };
  for (const player of players) player.stage = draft;
  stepDraft(draft);
}

export function actInDraft(player: Player, request: DraftRequest): void {
  const draft = draftOf(player);
  const { found, state } = draft;
  const spells = request.t === 'draft.loadout' ? request.loadout.spells : undefined;
  if (spells?.some((spellId) => !isSpellAllowedIn(found.mode.id, spellId)))
    refuse('VALIDATION_FAILED', { field: 'spells' });
  const result = applyDraftRequest(state, found.seats.indexOf(seatOf(found, player)), request, nowOf(player));
  // The draft is stepped even if the request was refused. Throwing first would hold back whatever
  // the clock has changed until the next step.
  stepDraft(draft);
  if (!result.ok) refuse('DRAFT_ACTION_INVALID', { reason: result.error });
}

export function leaveDraft(dodger: Player): void {
  const { found } = draftOf(dodger);
  const { name } = seatOf(found, dodger);
  disband(found, [dodger], (player, requeued) =>
    tell(player, { t: 'draft.end', reason: 'aborted', dodger: player === dodger ? '' : name, requeued }),
  );
}

export function stepDraft(draft: HostedDraft): void {
  const { found, state } = draft;
  const players = playersOf(found);
  const now = nowOf(players[0]!);
  // If everyone picks at the same time, bots wait, so that they do not take heroes wanted by players.
  const arePeopleChoosing =
    state.kind === 'blind' && state.seats.some(({ isBot, locked }) => !isBot && !locked);
  if (!arePeopleChoosing || now >= state.deadline) tickDraft(state, now, Math.random);
  // This runs on each step of the final phase, not just on the first. Once the whole team holds
  // one hero, countVotes finds nobody to change, so skins chosen afterwards are kept.
  if (state.isVote && state.phase === 'final') for (const side of SIDES) countVotes(state, side);
  if (state.phase === 'done') finishDraft(draft);
  else for (const player of players) showDraft(draft, player);
}

/**
 * Only changes visible to the viewer are sent, so that not even the time of a message reveals secrets of
 * the other team.
 */
export function showDraft({ found, state, shown }: HostedDraft, viewer: Player): void {
  const view = getDraftSeatView(state, found.seats.indexOf(seatOf(found, viewer)));
  // The text is compared without serverTime, which is added only to what is sent. With it, the
  // text would differ whenever time has passed, and nothing would be held back.
  const text = JSON.stringify(view);
  if (shown.get(viewer) === text) return;
  shown.set(viewer, text);
  // The player is the server's own record, with his connection and account, so he is taken out of
  // what pages receive.
  const seatsMeta = found.seats.map(({ player, ...meta }) => meta);
  tell(viewer, {
    t: 'draft',
    draft: { ...view, serverTime: nowOf(viewer) },
    modeId: found.mode.id,
    seatsMeta,
  });
}

function draftOf({ stage }: Player): HostedDraft {
  return stage?.kind === 'draft' ? stage : refuse('DRAFT_ACTION_INVALID');
}

function finishDraft({ found, state }: HostedDraft): void {
  const picks = state.seats.map(({ loadout, heroId }) => ({ ...loadout, heroId: heroId! }));
  if (launchMatch(found, picks)) return;
  disband(found, [], (player) => {
    tell(player, { t: 'draft.end', reason: 'aborted' });
    tell(player, { t: 'notice', code: 'battle_unavailable' });
  });
}

/** Gives the whole team the hero with the most votes, before its players choose their skins. */
function countVotes(state: DraftState, side: PlayTeam): void {
  const team = seatsOfSide(state, side);
  // If a team of three votes lyra, lyra and vagner, the seats score 2, 2 and 1, and lyra wins in
  // whatever order. With one vote each, no seat beats the first of the shuffled team, so chance
  // decides.
  const votesFor = (heroId: string | null) => team.filter((seat) => seat.heroId === heroId).length;
  // The order decides between equal numbers.
  const { heroId } = shuffled(team).reduce((most, seat) =>
    votesFor(seat.heroId) > votesFor(most.heroId) ? seat : most,
  );
  for (const seat of team.filter((other) => other.heroId !== heroId)) {
    seat.heroId = heroId;
    // Skins belong to heroes.
    seat.loadout.skinId = undefined;
  }
}

function ownPool({ mode }: FoundMatch): (seat: Seat) => readonly string[] {
  return ({ player }) => (player ? heroPoolOf(player, mode) : ALL_HEROES);
}

/** Both teams get equally good random heroes from one shuffled list, regardless of which ones they own. */
function dealer({ mode }: FoundMatch): (seat: Seat) => string[] {
  const decks = { blue: shuffled(ALL_HEROES), red: shuffled(ALL_HEROES) };
  // With 43 heroes and teams of five, each hand has 8, and 3 heroes stay in the deck. Each side
  // draws from a deck of its own, so teammates share no hero, while opponents may.
  const hand = Math.floor(ALL_HEROES.length / teamSizeOf(mode));
  return ({ side }) => decks[side].splice(0, hand);
}

/** The higher number of bans is only used if enough heroes remain. */
function bansPerTeam({ seats, mode }: FoundMatch): number {
  const { bansPerTeam: counts, highBanTierIndex } = DRAFT_TIMING;
  // A single high seat raises the number for both teams. Seats without a rank count as tier 0.
  const isHigh = seats.some(({ rank }) => (rank?.tierIndex ?? 0) >= highBanTierIndex);
  // With 20 heroes, a high count of 5 and teams of five, 10 heroes remain after the bans, which is
  // enough. With 14, only 4 would remain, so the low count applies.
  return isHigh && ALL_HEROES.length - 2 * counts.high >= teamSizeOf(mode) ? counts.high : counts.low;
}
