import type { PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import { DRAFT_TIMING } from '#shared/matchmaking/matchmaking-config';

/*
 * Bans and picks between finding a match and its start. The rules have no clock or random numbers of their
 * own; the host (a page or the lobby server) provides both. Seats are identified by their index; times are
 * the host's milliseconds.
 */

export type DraftPhase = 'lanes' | 'intent' | 'ban' | 'pick' | 'swap' | 'final' | 'done' | 'aborted';

export interface DraftState {
  kind: 'ranked' | 'blind';
  phase: DraftPhase;
  deadline: number;
  bansPerTeam: number;
  /** The picks are votes: each team plays one hero, so that several seats may want the same. */
  isVote?: boolean;
  seats: DraftSeat[];
  /** By seat: null before banning, an empty string if skipped. */
  bans: (string | null)[];
  /** Empty for a blind draft. */
  steps: DraftStep[];
  stepIndex: number;
  swaps: DraftSwapRequest[];
  orderSwaps: DraftSwapRequest[];
  /** Players who left, recorded by the host. */
  dodgers: string[];
  allHeroes: string[];
  /** The Chinese name of each hero's class, by hero id. */
  heroRoles: Readonly<Record<string, string>>;
}

export interface DraftSeatInput {
  playerId: string;
  accountId?: string | number | null;
  name: string;
  side: PlayTeam;
  lane: SeatRole | null;
  isBot: boolean;
  /** Heroes available to the seat. */
  pool: readonly string[];
  loadout?: DraftLoadout;
}

export interface DraftSeat extends DraftSeatInput {
  intent: string | null;
  banSuggest: string | null;
  /** The hero that this seat asks a teammate with an earlier turn to pick for it. */
  helpPickHeroId: string | null;
  heroId: string | null;
  locked: boolean;
  loadout: DraftLoadout;
  ready: boolean;
}

export interface DraftLoadout {
  skinId?: string;
  spells?: readonly string[];
  runePageId?: string;
  buildPresetId?: string;
}

/** All seats of a step act at the same time. */
export interface DraftStep {
  kind: 'ban' | 'pick';
  seats: number[];
}

export interface DraftSwapRequest {
  from: number;
  to: number;
}

export type DraftError =
  | 'bad_phase'
  | 'bad_target'
  | 'already_locked'
  | 'hero_unavailable'
  | 'hero_banned'
  | 'hero_taken'
  | 'not_your_turn';

export type DraftResult = { ok: true } | { ok: false; error: DraftError };

/** Returns a number from 0 up to, but excluding, 1. */
export type DraftRandom = () => number;

export const ACCEPTED: DraftResult = { ok: true };

export function refused(error: DraftError): DraftResult {
  return { ok: false, error };
}

interface DraftSetup extends Pick<DraftState, 'kind' | 'bansPerTeam' | 'isVote' | 'heroRoles'> {
  seats: readonly DraftSeatInput[];
  allHeroes: readonly string[];
  now: number;
}

export function createDraftState(setup: DraftSetup): DraftState {
  const { kind, seats, now } = setup;
  const isRanked = kind === 'ranked';
  const bansPerTeam = isRanked ? Math.max(0, setup.bansPerTeam) : 0;
  const banners = seatsBySide(seats).flatMap((side) => side.slice(0, bansPerTeam));
  const banSteps: DraftStep[] = banners.length > 0 ? [{ kind: 'ban', seats: banners }] : [];
  return {
    kind,
    phase: isRanked ? 'lanes' : 'pick',
    deadline: now + (isRanked ? DRAFT_TIMING.laneRevealSec : DRAFT_TIMING.blindSec) * 1000,
    bansPerTeam,
    isVote: setup.isVote,
    seats: seats.map((seat) => ({
      ...seat,
      intent: null,
      banSuggest: null,
      helpPickHeroId: null,
      heroId: null,
      locked: false,
      loadout: { ...seat.loadout },
      ready: false,
    })),
    bans: seats.map(() => null),
    steps: isRanked ? [...banSteps, ...buildPickOrderSteps(seats)] : [],
    stepIndex: 0,
    swaps: [],
    orderSwaps: [],
    dodgers: [],
    allHeroes: [...setup.allHeroes],
    heroRoles: setup.heroRoles,
  };
}

/**
 * The teams alternate, blue first. `order` gives the number of seats per step; any remaining seats follow
 * one by one.
 */
export function buildPickOrderSteps(
  seats: readonly Pick<DraftSeatInput, 'side'>[],
  order: readonly number[] = DRAFT_TIMING.pickOrder,
): DraftStep[] {
  const waiting = seatsBySide(seats);
  const turns = order.map((count, turn) => waiting[turn % 2]!.splice(0, count));
  while (waiting.some((side) => side.length > 0)) turns.push(...waiting.map((side) => side.splice(0, 1)));
  return turns.filter((turn) => turn.length > 0).map((turn) => ({ kind: 'pick', seats: turn }));
}

function seatsBySide(seats: readonly Pick<DraftSeatInput, 'side'>[]): number[][] {
  return ['blue', 'red'].map((side) => [...seats.keys()].filter((seat) => seats[seat]!.side === side));
}
