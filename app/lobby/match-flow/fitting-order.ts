import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import type { SeededRandom } from '#core/kernel/random-streams';
import type { SeatRole } from '#core/model/systems';

/** Swaps in a row that bring nobody to a better place: a better order is then unlikely. */
const PATIENCE = 600;

function canPlay(heroId: string, lane: SeatRole): boolean {
  const { primaryRole, secondaryRole } = getBotHeroProfile(heroId);
  return lane === primaryRole || lane === secondaryRole;
}

/** How many of the lanes have a hero who can't play them. */
export function countMisfits(heroIds: readonly string[], lanes: readonly SeatRole[]): number {
  let misfits = 0;
  for (let seat = 0; seat < lanes.length; seat++) if (!canPlay(heroIds[seat] ?? '', lanes[seat]!)) misfits++;
  return misfits;
}

/** The lanes in an order that suits as many of the heroes as can be. */
export function lanesFor(heroIds: readonly string[], lanes: readonly SeatRole[]): SeatRole[] {
  const seatOf = new Map<SeatRole, number>();
  /** The player who has the lane may move to another one that suits them. */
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
 * The heroes in an order with the fewest misfits that a short search finds. It changes no more than it must: the
 * faces stay while the player makes up his mind.
 */
export function inFittingOrder(
  heroIds: readonly string[],
  misfitsOf: (order: readonly string[]) => number,
  random: SeededRandom,
): string[] {
  const order = [...heroIds];
  const swap = (a: number, b: number) => {
    [order[a], order[b]] = [order[b]!, order[a]!];
  };
  let best = [...heroIds];
  let fewest = misfitsOf(order);
  for (let idle = 0; idle < PATIENCE && fewest > 0; idle++) {
    const a = random.int(0, order.length);
    const b = random.int(0, order.length);
    swap(a, b);
    const misfits = misfitsOf(order);
    if (misfits > fewest) swap(a, b);
    if (misfits >= fewest) continue;
    best = [...order];
    fewest = misfits;
    idle = 0;
  }
  return best;
}
