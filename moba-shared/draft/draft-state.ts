import type { PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import { DRAFT_TIMING } from '#shared/matchmaking/matchmaking-config';

/*
 * The bans and picks between a found match and its battle. The rules keep no clock and draw no numbers: the host, a
 * page or the lobby server, hands both in. Seats are addressed by their index, times are the host's milliseconds.
 */

export type DraftPhase = 'lanes' | 'intent' | 'ban' | 'pick' | 'swap' | 'final' | 'done' | 'aborted';

export interface DraftState {
  kind: 'ranked' | 'blind';
  phase: DraftPhase;
  deadline: number;
  bansPerTeam: number;
  seats: DraftSeat[];
  /** By seat: null before it has banned, empty when it has skipped. */
  bans: (string | null)[];
  /** A blind draft has none. */
  steps: DraftStep[];
  stepIndex: number;
  swaps: DraftSwapRequest[];
  orderSwaps: DraftSwapRequest[];
  /** The host's own note of who has left. */
  dodgers: string[];
  allHeroes: string[];
  /** By hero id, the Chinese name of its class. */
  heroRoles: Readonly<Record<string, string>>;
}

export interface DraftSeatInput {
  playerId: string;
  accountId?: string | number | null;
  name: string;
  side: PlayTeam;
  lane: SeatRole | null;
  isBot: boolean;
  /** The heroes that the seat may play. */
  pool: readonly string[];
  loadout?: DraftLoadout;
}

export interface DraftSeat extends DraftSeatInput {
  intent: string | null;
  banSuggest: string | null;
  /** What the seat asks a teammate who picks earlier to take for it. */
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

/** Its seats act at the same time. */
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

/** Answers a number from 0 up to 1. */
export type DraftRandom = () => number;

export const ACCEPTED: DraftResult = { ok: true };

export function refused(error: DraftError): DraftResult {
  return { ok: false, error };
}

interface DraftSetup extends Pick<DraftState, 'kind' | 'bansPerTeam' | 'heroRoles'> {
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

/** The sides take turns, blue first: so many seats as `order` says, and then one by one. */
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
