/*
 * Turns the full draft state into what the player of one seat may know, without changing the
 * state. `getDraftSeatView` fills the fields about the whole draft and calls `viewOfSeat` for each
 * seat, which blanks out the secrets of rivals. The bans of rivals stay hidden during the ban
 * phase, their wishes throughout, and their heroes in a blind draft until it is done.
 */
import type { PlayTeam } from '#core/model/basics';
import {
  actingSeats,
  allowsEnemyMirror,
  availableHeroesForSeat,
  bansOfSide,
  currentDraftStep,
  isChoosing,
} from '#shared/draft/draft-sets';
import type {
  DraftLoadout,
  DraftSeat,
  DraftState,
  DraftStep,
  DraftSwapRequest,
} from '#shared/draft/draft-state';

/** A draft as visible to the player of one seat. */
export interface DraftView
  extends Pick<DraftState, 'kind' | 'phase' | 'deadline' | 'bansPerTeam' | 'swaps' | 'orderSwaps'> {
  /** The host's time, used to correct the countdown. */
  serverTime?: number;
  seats: DraftViewSeat[];
  bans: Record<PlayTeam, string[]>;
  stepKind: DraftStep['kind'] | null;
  /** In a ranked draft: the current pick step, starting at 1, and their total number. */
  pickWave?: number;
  totalPickWaves?: number;
  mySeat: number;
  /**
   * Empty once choosing is over; may hold heroes outside `myPool` if none of those is left.
   */
  myPickable: string[];
  myPool: string[];
  allowEnemyMirror: boolean;
}

/** Requests, loadout and `banLocked` are only included for the viewer's team. */
export interface DraftViewSeat extends Omit<DraftSeat, 'accountId' | 'pool' | 'loadout'>, DraftLoadout {
  /**
   * Position among the team's picks, and the number of the step, both starting at 1. Absent in a blind
   * draft.
   */
  pickOrder?: number;
  pickWave?: number;
  banLocked?: boolean;
  acting: boolean;
}

export function getDraftSeatView(state: DraftState, seat: number, serverTime?: number): DraftView {
  const { kind, phase, deadline, bansPerTeam, seats, steps, stepIndex } = state;
  const { side, pool } = seats[seat]!;
  const shownBans = (of: PlayTeam) => (phase === 'ban' && of !== side ? [] : bansOfSide(state, of));
  // Checking the sender is enough, as requests are made between teammates.
  const isOurs = ({ from }: DraftSwapRequest) => seats[from]!.side === side;
  // A ban step may come first, so the wave is counted in pick steps: [ban] [pick] with `stepIndex`
  // 1 gives wave 1.
  const isInWaves = kind === 'ranked' && phase === 'pick';
  return {
    kind,
    phase,
    deadline,
    bansPerTeam,
    ...(serverTime !== undefined && { serverTime }),
    seats: seats.map((_, index) => viewOfSeat(state, index, side)),
    bans: { blue: shownBans('blue'), red: shownBans('red') },
    stepKind: currentDraftStep(state)?.kind ?? null,
    ...(isInWaves && {
      pickWave: waves(steps.slice(0, stepIndex + 1)).length,
      totalPickWaves: waves(steps).length,
    }),
    swaps: state.swaps.filter(isOurs),
    orderSwaps: state.orderSwaps.filter(isOurs),
    mySeat: seat,
    myPickable: isChoosing(state) ? availableHeroesForSeat(state, seat) : [],
    myPool: [...pool],
    allowEnemyMirror: allowsEnemyMirror(state),
  };
}

function viewOfSeat(state: DraftState, index: number, viewerSide: PlayTeam): DraftViewSeat {
  // `accountId` and `pool` are taken out so that no seat's view has them. Any new field of
  // `DraftSeat` would be shown to rivals unless blanked below.
  const { accountId, pool, loadout, ...seat } = state.seats[index]!;
  const picks = waves(state.steps);
  // 0 if the seat is in no pick step, as in a blind draft. In [0] [3,4] [1,2] [5], seat 5 has wave
  // 4 but is third of its team.
  const pickWave = picks.findIndex((wave) => wave.includes(index)) + 1;
  const sideOrder = picks.flat().filter((other) => state.seats[other]!.side === seat.side);
  const shown = {
    ...seat,
    ...(pickWave > 0 && { pickOrder: sideOrder.indexOf(index) + 1, pickWave }),
    acting: actingSeats(state).includes(index),
  };
  if (seat.side === viewerSide)
    return { ...shown, ...loadout, ...(state.phase === 'ban' && { banLocked: state.bans[index] !== null }) };
  const isSecret = state.kind === 'blind' && state.phase !== 'done';
  // The nulls must follow the spread to override it.
  return {
    ...shown,
    intent: null,
    banSuggest: null,
    helpPickHeroId: null,
    heroId: isSecret ? null : seat.heroId,
  };
}

function waves(steps: readonly DraftStep[]): number[][] {
  return steps.filter(({ kind }) => kind === 'pick').map(({ seats }) => seats);
}
