import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import type { SeededRandom } from '#core/kernel/random-streams';
import type { SeatRole } from '#core/model/systems';

/** The search ends after this many attempts without an improvement. */
const PATIENCE = 600;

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
 * Sorts heroes so that their order has few faults. An order without faults is not changed, and others as little as
 * possible, so that heroes do not jump around while the player is choosing.
 */
export function inFittingOrder(
  heroIds: readonly string[],
  faultsOf: (order: readonly string[]) => number,
  random: SeededRandom,
): string[] {
  let best = [...heroIds];
  let fewest = faultsOf(best);
  for (let before = Infinity; fewest > 0 && fewest < before; ) {
    before = fewest;
    for (const next of singleSwaps(best)) {
      const faults = faultsOf(next);
      if (faults < fewest) [best, fewest] = [next, faults];
    }
  }
  // Where no single swap helps, two at once may.
  for (let idle = 0; idle < PATIENCE && fewest > 0; idle++) {
    const next = randomSwap(randomSwap(best, random), random);
    const faults = faultsOf(next);
    if (faults < fewest) [best, fewest, idle] = [next, faults, 0];
  }
  return best;
}

/** Begins with the last heroes, who play in no team. */
function singleSwaps(order: readonly string[]): string[][] {
  return order.flatMap((_, b) => order.slice(0, b).map((_, a) => swap(order, a, b))).reverse();
}

function randomSwap(order: readonly string[], random: SeededRandom): string[] {
  return swap(order, random.int(0, order.length), random.int(0, order.length));
}

function swap(order: readonly string[], a: number, b: number): string[] {
  return order.with(a, order[b]!).with(b, order[a]!);
}
