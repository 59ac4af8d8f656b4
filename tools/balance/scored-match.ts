/*
 * Plays one match between bots and scores all heroes twice: after ten minutes and after the
 * requested time. Both scores come from the same world and list the players in the same order, so
 * an index means the same hero in both.
 */
import { type PlayTeam, TICKS_PER_SECOND } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import { MatchWorld } from '#core/world/match-world';
import { type Player, seatBots } from '../matches/match-seats';
import type { LineUp } from './line-ups';

export interface MatchRequest {
  seed: number;
  lineUp: LineUp;
  tier: string;
  minutes: number;
}

export interface MatchScore {
  seed: number;
  winner: PlayTeam | null;
  seconds: number;
  atTen: HeroScore[];
  atEnd: HeroScore[];
}

export interface HeroScore {
  heroId: string;
  team: PlayTeam;
  role: SeatRole;
  /** All gold earned so far, whether spent or not. */
  gold: number;
  creeps: number;
  kills: number;
  deaths: number;
  assists: number;
}

export const JUDGED_MINUTE = 10;

export function playScoredMatch({ seed, lineUp, tier, minutes }: MatchRequest): MatchScore {
  const world = new MatchWorld({ modeId: 'classic_5v5', seed });
  const players = seatBots(world, { tiers: { blue: tier, red: tier }, heroIds: lineUp });
  const scoreAt = (minute: number): HeroScore[] => {
    // The limit counts from the start of the match, so the second call continues where the first
    // stopped. A win ends either early; with 10 minutes or fewer requested, the second call plays
    // nothing.
    while (!world.winner && world.tick < minute * 60 * TICKS_PER_SECOND) {
      world.stepTick();
      world.drainEvents();
    }
    return players.map(scoreOf);
  };
  const atTen = scoreAt(JUDGED_MINUTE);
  const atEnd = scoreAt(minutes);
  return { seed, winner: world.winner, seconds: world.timeSec, atTen, atEnd };
}

function scoreOf({ hero, seat: { team, role } }: Player): HeroScore {
  const { heroId = '', totalGoldEarned, cs: creeps, kills, deaths, assists } = hero;
  return { heroId, team, role, gold: Math.round(totalGoldEarned), creeps, kills, deaths, assists };
}
