import type { LocalCoreConfig, PlayedSeat } from '#battle/launch-config';
import { DEFAULT_HERO_ROSTER_IDS, sharedHeroRegistry } from '#core/heroes/hero-roster';
import { findHeroFor } from '#core/heroes/profiles/bot-hero-profiles';
import { getModeRules } from '#core/map/mode-rules';
import type { PlayTeam } from '#core/model/basics';
import { SEAT_ROLES, type SeatRole } from '#core/model/systems';
import { teamLanesOn } from '#shared/lanes/lane-defaults';

/** A match of bots alone. These few values name it, on the page and without a screen alike. */
export interface BotMatch {
  modeId: string;
  seed: number;
  tiers: Record<PlayTeam, string>;
  /** By role; the other seats get suitable heroes, which depend on the seed. */
  heroIds?: Record<PlayTeam, readonly string[]>;
}

/** Roles that suit few heroes choose first. */
const PICK_ORDER: readonly SeatRole[] = ['jungle', 'bot', 'support', 'top', 'mid'];

/** The start configuration with which a local host plays the match. */
export function botMatchConfig(match: BotMatch): LocalCoreConfig {
  const { modeId, seed, tiers } = match;
  const picks = pickHeroes(match);
  const seatsOf = (team: PlayTeam): PlayedSeat[] =>
    picks[team].map((heroId, index) => ({ heroId, lane: roleOfSeat(modeId, index), rankRealm: tiers[team] }));
  const localHeroId = picks.blue[0]!;
  return {
    modeId,
    seed,
    spectate: true,
    localHeroId,
    localRunePage: sharedHeroRegistry.get(localHeroId)?.defaultRunePage,
    blueSeats: seatsOf('blue'),
    redSeats: seatsOf('red'),
  };
}

/** Uses a hero twice only when all are taken, and never in the same team. */
function pickHeroes({ modeId, seed, heroIds: given }: BotMatch): Record<PlayTeam, string[]> {
  const picks = { blue: [...(given?.blue ?? [])], red: [...(given?.red ?? [])] };
  const taken = new Set([...picks.blue, ...picks.red]);
  const start = seed % DEFAULT_HERO_ROSTER_IDS.length;
  const roster = [...DEFAULT_HERO_ROSTER_IDS.slice(start), ...DEFAULT_HERO_ROSTER_IDS.slice(0, start)];
  const teams = seed % 2 === 0 ? (['blue', 'red'] as const) : (['red', 'blue'] as const);
  const seats = Array.from({ length: getModeRules(modeId).teamSize }, (_, index) => index).sort(
    (a, b) => PICK_ORDER.indexOf(roleOfSeat(modeId, a)) - PICK_ORDER.indexOf(roleOfSeat(modeId, b)),
  );
  for (const seat of seats) {
    for (const team of teams) {
      if (picks[team][seat]) continue;
      const free = roster.filter((id) => !taken.has(id));
      const candidates = free.length > 0 ? free : roster.filter((id) => !picks[team].includes(id));
      const heroId = findHeroFor(roleOfSeat(modeId, seat), candidates) ?? candidates[0]!;
      picks[team][seat] = heroId;
      taken.add(heroId);
    }
  }
  return picks;
}

function roleOfSeat(modeId: string, index: number): SeatRole {
  const lanes = teamLanesOn(getModeRules(modeId).mapVariant);
  const roles = SEAT_ROLES.filter((role) => lanes.includes(role));
  return roles[index % roles.length]!;
}
