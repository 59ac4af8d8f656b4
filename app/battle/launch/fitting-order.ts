import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import type { SeededRandom } from '#core/kernel/random-streams';
import type { SeatRole } from '#core/model/systems';

/** The search ends after this many swaps without an improvement. */
const PATIENCE = 600;
/** For so long it only tries single swaps. After that it also takes those that change nothing. */
const FIRST_TRIES = 300;

function canPlay(heroId: string, lane: SeatRole): boolean {
  const { primaryRole, secondaryRole } = getBotHeroProfile(heroId);
  return lane === primaryRole || lane === secondaryRole;
}

/** Counts lanes whose hero cannot play them. */
export function countMisfits(heroIds: readonly string[], lanes: readonly SeatRole[]): number {
  let misfits = 0;
  for (let seat = 0; seat < lanes.length; seat++) if (!canPlay(heroIds[seat] ?? '', lanes[seat]!)) misfits++;
  return misfits;
}

/** Sorts the lanes so that as many heroes as possible can play theirs. */
export function lanesFor(heroIds: readonly string[], lanes: readonly SeatRole[]): SeatRole[] {
  const seatOf = new Map<SeatRole, number>();
  /** Tries to give the seat a suitable lane. Another seat that has the lane may move to a different one. */
  const takeLane = (seat: number, asked: Set<SeatRole>): boolean =>
    lanes.some((lane) => {
      if (asked.has(lane) || !canPlay(heroIds[seat]!, lane)) return false;
      asked.add(lane);
      const holder = seatOf.get(lane);
      if (holder !== undefined && !takeLane(holder, asked)) return false;
      seatOf.set(lane, seat);
      return true;
    });
  for (const seat of heroIds.keys()) takeLane(seat, new Set());
  const free = lanes.filter((lane) => !seatOf.has(lane));
  const laneOf = new Map([...seatOf].map(([lane, seat]) => [seat, lane]));
  return heroIds.map((_, seat) => laneOf.get(seat) ?? free.shift() ?? lanes[0]!);
}

/**
 * Sorts heroes so that their order has few faults, by swapping until a short search finds no improvement. An order
 * without faults is not changed, and others as little as possible, so that heroes do not jump around while the
 * player is choosing.
 */
export function inFittingOrder(
  heroIds: readonly string[],
  faultsOf: (order: readonly string[]) => number,
  random: SeededRandom,
): string[] {
  const order = [...heroIds];
  const swap = (a: number, b: number) => {
    [order[a], order[b]] = [order[b]!, order[a]!];
  };
  let best = [...heroIds];
  let fewest = faultsOf(order);
  for (let idle = 0; idle < PATIENCE && fewest > 0; idle++) {
    const a = random.int(0, order.length);
    const b = random.int(0, order.length);
    swap(a, b);
    const faults = faultsOf(order);
    if (faults > fewest || (faults === fewest && idle < FIRST_TRIES)) swap(a, b);
    if (faults >= fewest) continue;
    best = [...order];
    fewest = faults;
    idle = 0;
  }
  return best;
}
