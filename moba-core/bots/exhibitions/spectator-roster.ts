/*
 * Builds a complete exhibition match from a tier and a seed. One random stream first draws the
 * heroes of both teams, then shuffles the rating offsets of blue, then those of red, so a change
 * in the order of these draws changes the roster of a seed. Seat index ties everything together:
 * it selects the role, the hero and the name of a player.
 */
import { type BotRealmId, BotRealmProfiles } from '#core/bots/difficulty/realm-profiles';
import { realmForMmr } from '#core/bots/difficulty/realms';
import { type SpectatorTier, SpectatorTierCatalog } from '#core/bots/exhibitions/spectator-tiers';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { findHeroFor } from '#core/heroes/profiles/bot-hero-profiles';
import { clamp } from '#core/kernel/geometry';
import { Mulberry32Random, type SeededRandom, shuffled } from '#core/kernel/random-streams';
import type { PlayTeam } from '#core/model/basics';
import { SEAT_ROLES, type SeatRole } from '#core/model/systems';

export interface SpectatorSeat {
  id: string;
  name: string;
  heroId: string;
  team: PlayTeam;
  lane: SeatRole;
  rankRealm: BotRealmId;
  rankLabel: string;
  mmr: number;
}

export interface SpectatorMatchRoster
  extends Omit<SpectatorTier, 'targetAvgMmr' | 'blueMmrOffsets' | 'redMmrOffsets' | 'seatNames'> {
  avgMmr: number;
  blueAvgMmr: number;
  redAvgMmr: number;
  seed: number;
  blueSeats: SpectatorSeat[];
  redSeats: SpectatorSeat[];
  players: SpectatorSeat[];
}

const MMR = { least: 820, most: 2860 };

/** The same tier and seed always give the same ten players. Unknown tiers count as the first one. */
export function buildSpectatorMatchRoster(
  tierKey: string,
  seed: number,
  pool: readonly string[] = [],
): SpectatorMatchRoster {
  const found = SpectatorTierCatalog.find((tier) => tier.tierKey === tierKey) ?? SpectatorTierCatalog[0]!;
  // What remains in the rest object is copied into the result; the rating inputs and the joined
  // names stay out of it.
  const { targetAvgMmr, blueMmrOffsets, redMmrOffsets, seatNames, ...tier } = found;
  // Mixing in the tier's order gives tiers different streams for the same seed.
  const random = new Mulberry32Random(seed ^ Math.imul(tier.order, 2654435761));
  const heroes = drawSpectatorLineups(random, pool);
  const names = seatNames.split(' ');
  const isPro = tier.tierKey === 'pro';

  // Only the offsets are shuffled, so a team's average stays the same while the strong seats move
  // between roles. Names go by position: with five roles, blue takes names 0 to 4 and red 5 to 9.
  const seatsOf = (team: PlayTeam, offsets: readonly number[]): SpectatorSeat[] =>
    shuffled(offsets, random).map((offset, index) => {
      // Limited before the realm is looked up, so that label and rating agree: a sum of 2900
      // becomes 2860.
      const mmr = clamp(targetAvgMmr + offset, MMR.least, MMR.most);
      const rankRealm = isPro ? 'xianzun' : realmForMmr(mmr);
      return {
        id: `sc_${tier.tierKey}_${team}_${index + 1}`,
        name: names[team === 'blue' ? index : SEAT_ROLES.length + index]!,
        heroId: heroes[team][index]!,
        team,
        lane: SEAT_ROLES[index]!,
        rankRealm,
        rankLabel: `${isPro ? '职业' : BotRealmProfiles[rankRealm].realmLabel} ${mmr}`,
        mmr,
      };
    });
  const blueSeats = seatsOf('blue', blueMmrOffsets);
  const redSeats = seatsOf('red', redMmrOffsets);
  const [blueAvgMmr, redAvgMmr] = [meanMmr(blueSeats), meanMmr(redSeats)];
  // Averages the two rounded team values: 2061 and 2062 give 2061.5, which rounds up to 2062.
  const avgMmr = Math.round((blueAvgMmr + redAvgMmr) / 2);
  // The reported seed is positive: its low 31 bits, or 1 if these are zero.
  return {
    ...tier,
    avgMmr,
    blueAvgMmr,
    redAvgMmr,
    seed: seed & 0x7fffffff || 1,
    blueSeats,
    redSeats,
    players: [...blueSeats, ...redSeats],
  };
}

function meanMmr(seats: readonly SpectatorSeat[]): number {
  return Math.round(seats.reduce((sum, { mmr }) => sum + mmr, 0) / seats.length);
}

/**
 * One hero for each role; the teams alternate in choosing first. Heroes are repeated only if there are
 * fewer than ten.
 */
function drawSpectatorLineups(random: SeededRandom, pool: readonly string[]): Record<PlayTeam, string[]> {
  const order = shuffled(pool.length > 0 ? pool : [...HERO_DATA_TABLE.keys()], random);
  if (order.length === 0) throw new Error('观战阵容需要至少一位可用英雄');
  // The set drops duplicates from the pool but keeps the shuffled order, so its first entry is a
  // random unused hero.
  const free = new Set(order);
  let repeats = 0;

  // Prefers an unused hero that suits the role, then takes an unused one that does not, and
  // repeats heroes only when none are left.
  const pick = (role: SeatRole): string => {
    const unused = [...free];
    const fresh = findHeroFor(role, unused) ?? unused[0];
    if (fresh !== undefined) {
      free.delete(fresh);
      return fresh;
    }
    const turn = repeats++;
    // Even repeats look for the first suitable hero, odd ones go through the order. With three
    // heroes, repeats 1 and 3 take entries 1 and 0; repeat 2 takes entry 2 if nobody suits the
    // role.
    const suited = turn % 2 === 0 ? order.find((heroId) => findHeroFor(role, [heroId])) : undefined;
    return suited ?? order[turn % order.length]!;
  };

  const lineups: Record<PlayTeam, string[]> = { blue: [], red: [] };
  // Each role adds one hero to each team, which keeps the lineups aligned with the roles by index.
  SEAT_ROLES.forEach((role, index) => {
    for (const team of index % 2 === 0 ? (['blue', 'red'] as const) : (['red', 'blue'] as const))
      lineups[team].push(pick(role));
  });
  return lineups;
}
