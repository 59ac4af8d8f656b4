import type { Exhibition } from '#app/battle/launch/spectator-launches';
import { teamNamesOf } from '#app/shell/team-names';
import {
  buildSpectatorMatchRoster,
  type SpectatorMatchRoster,
} from '#core/bots/exhibitions/spectator-roster';
import { SpectatorTierCatalog } from '#core/bots/exhibitions/spectator-tiers';
import { clamp } from '#core/kernel/geometry';
import { getModeRules } from '#core/map/mode-rules';
import type { PlayTeam } from '#core/model/basics';

/*
 * Matches between bots for the watch centre: ten with random teams, and one whose teams are chosen by the
 * viewer.
 */

export const EXHIBITION_MODES = ['classic_5v5', 'classic_3v3', 'classic_1v1', 'aram', 'urf'];
const EXHIBITION_DEFAULT_BLUE = ['vagner', 'pk_jianxian', 'lyra', 'aeria_frost_archer', 'agis'];
const EXHIBITION_DEFAULT_RED = ['wukong_jade', 'libai', 'vespera', 'valeria_hex_sheriff', 'orik'];
const SEATS = 5;

export function buildAllSpectatorRosters(seed: number): SpectatorMatchRoster[] {
  return SpectatorTierCatalog.map(({ tierKey }) => buildSpectatorMatchRoster(tierKey, seed));
}

export function freshSeed(): number {
  return Date.now() & 0x7fffffff || 1;
}

export function exhibitionOf(roster: SpectatorMatchRoster): Exhibition {
  const { tierKey, blueSeats, redSeats, avgMmr } = roster;
  return {
    modeId: 'classic_5v5',
    aiTier: roster.realmId,
    matchId: `local_${tierKey}_${roster.seed.toString(36)}`,
    blueHeroes: blueSeats.map(({ heroId }) => heroId),
    redHeroes: redSeats.map(({ heroId }) => heroId),
    blueSeats,
    redSeats,
    blueTeamName: roster.blueTeamName,
    redTeamName: roster.redTeamName,
    tierKey,
    tierTitle: roster.titleZh,
    tierBadge: roster.badgeZh,
    avgMmr,
  };
}

export interface Casting {
  modeId: string;
  aiTier: string;
  /** Always five heroes for each team, even if the mode has smaller teams. */
  picks: Record<PlayTeam, readonly string[]>;
  names: Record<PlayTeam, string>;
  /** The seat for which the next hero is chosen. */
  seat: { team: PlayTeam; index: number };
}

export function startCasting(modeId: string, aiTier: string): Casting {
  const { blueTeamName: blue, redTeamName: red } = teamNamesOf({});
  return {
    modeId: EXHIBITION_MODES.includes(modeId) ? modeId : 'classic_5v5',
    aiTier,
    picks: { blue: EXHIBITION_DEFAULT_BLUE, red: EXHIBITION_DEFAULT_RED },
    names: { blue, red },
    seat: { team: 'blue', index: 0 },
  };
}

export function seatedHeroes({ modeId, picks }: Casting, team: PlayTeam): string[] {
  return picks[team].slice(0, clamp(getModeRules(modeId).teamSize, 1, SEATS));
}

/** Selects the first seat, since the current one may not exist in the new mode. */
export function changeMode(casting: Casting, modeId: string): Casting {
  return { ...casting, modeId, seat: { team: 'blue', index: 0 } };
}

/**
 * Seats the hero and selects the next seat: the first red one after the last blue one. The last red seat
 * stays selected.
 */
export function pickHero(casting: Casting, heroId: string): Casting {
  const { picks, seat } = casting;
  const { team, index } = seat;
  const isLast = index + 1 >= seatedHeroes(casting, team).length;
  const afterLast: Casting['seat'] = team === 'blue' ? { team: 'red', index: 0 } : seat;
  return {
    ...casting,
    picks: { ...picks, [team]: picks[team].with(index, heroId) },
    seat: isLast ? afterLast : { team, index: index + 1 },
  };
}

export function splitAtRandom(casting: Casting, pool: readonly string[]): Casting {
  const heroes = [...pool];
  for (let last = heroes.length - 1; last > 0; last--) {
    const drawn = Math.floor(Math.random() * (last + 1));
    [heroes[last], heroes[drawn]] = [heroes[drawn]!, heroes[last]!];
  }
  return { ...casting, picks: { blue: heroes.slice(0, SEATS), red: heroes.slice(SEATS, 2 * SEATS) } };
}

export function exhibitionOfCasting(casting: Casting): Exhibition {
  const { modeId, aiTier, names } = casting;
  const usual = teamNamesOf({});
  // The usual names are left out, so that replays show them in the language of the viewer.
  const typed = (name: string, usualName: string) => (name.trim() === usualName ? '' : name.trim());
  return {
    modeId,
    aiTier,
    blueHeroes: seatedHeroes(casting, 'blue'),
    redHeroes: seatedHeroes(casting, 'red'),
    blueTeamName: typed(names.blue, usual.blueTeamName),
    redTeamName: typed(names.red, usual.redTeamName),
  };
}
