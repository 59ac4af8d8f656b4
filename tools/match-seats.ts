/*
 * Chooses a hero for each seat that has none given, then spawns the heroes and attaches a bot to
 * each. The picks follow from the seed, the mode, the roster and the given ids without a random
 * draw, so the same input seats the same heroes. A seat's index within its team links the steps:
 * it selects the role, the picked hero and the player id.
 */
import type { BotSeat } from '#core/bots/behaviours/bot-seat';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import type { PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';

/** Fills the seats of a match of bots. */

export const BOT_TIERS: readonly string[] = ['novice', 'normal', 'hard', 'nightmare', 'doom'];
const ROLES: readonly SeatRole[] = ['top', 'jungle', 'mid', 'bot', 'support'];
/** Roles that few heroes play choose first. */
const PICK_ORDER: readonly SeatRole[] = ['jungle', 'bot', 'support', 'top', 'mid'];

export interface Lineup {
  tiers: Record<PlayTeam, string>;
  /** In the order of the roles; the other seats get heroes that fit them. */
  heroIds?: Record<PlayTeam, readonly string[]>;
}

export interface Player {
  hero: Unit;
  seat: BotSeat;
}

/** The blue team first. Every seed brings other heroes. */
export function seatBots(world: MatchWorld, { tiers, heroIds }: Lineup): Player[] {
  const picks = pickHeroes(world, heroIds);
  return (['blue', 'red'] as const).flatMap((team) =>
    picks[team].map((picked, index) => {
      // In clone mode the whole team plays the hero of its first seat.
      const heroId = world.mode.isCloneMode ? picks[team][0]! : picked;
      const role = roleOfSeat(index);
      const spells = role === 'jungle' ? ['s_smite', 's_flash'] : getBotHeroProfile(heroId).defaultSpells;
      const hero = world.spawnHero({ playerId: `${team}_${index + 1}`, team, heroId, spells });
      return { hero, seat: world.ai.attachBot(hero, { role, tier: tiers[team] }) };
    }),
  );
}

/** No hero plays twice while there are enough. */
function pickHeroes({ mode, rng }: MatchWorld, given: Lineup['heroIds']): Record<PlayTeam, string[]> {
  // Copies, so that filling the seats leaves the caller's lists alone.
  const picks = { blue: [...(given?.blue ?? [])], red: [...(given?.red ?? [])] };
  const taken = new Set([...picks.blue, ...picks.red]);
  // The seed turns the roster: with seed 7 and more than seven heroes, the search starts at the
  // eighth. It also decides which team picks first for each role, blue if it is even.
  const start = rng.seed % DEFAULT_HERO_ROSTER_IDS.length;
  const roster = [...DEFAULT_HERO_ROSTER_IDS.slice(start), ...DEFAULT_HERO_ROSTER_IDS.slice(0, start)];
  const teams = rng.seed % 2 === 0 ? (['blue', 'red'] as const) : (['red', 'blue'] as const);
  // A team of five is filled in the seat order 1, 3, 4, 0, 2, so the arrays can have gaps until
  // the loop ends.
  const seats = Array.from({ length: mode.teamSize }, (_, index) => index).sort(
    (a, b) => PICK_ORDER.indexOf(roleOfSeat(a)) - PICK_ORDER.indexOf(roleOfSeat(b)),
  );
  for (const seat of seats) {
    for (const team of teams) {
      if (picks[team][seat]) continue;
      const heroId = pickHeroFor(roleOfSeat(seat), roster, taken);
      picks[team][seat] = heroId;
      taken.add(heroId);
    }
  }
  return picks;
}

/**
 * Once all heroes are taken, the whole roster is open again and repeats occur. A primary role
 * beats a secondary one, and without either the first candidate plays.
 */
function pickHeroFor(role: SeatRole, roster: readonly string[], taken: ReadonlySet<string>): string {
  const free = roster.filter((heroId) => !taken.has(heroId));
  const candidates = free.length > 0 ? free : roster;
  return (
    candidates.find((heroId) => getBotHeroProfile(heroId).primaryRole === role) ??
    candidates.find((heroId) => getBotHeroProfile(heroId).secondaryRole === role) ??
    candidates[0]!
  );
}

function roleOfSeat(index: number): SeatRole {
  return ROLES[index % ROLES.length]!;
}
