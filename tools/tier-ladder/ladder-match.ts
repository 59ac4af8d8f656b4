import { type PlayTeam, TICKS_PER_SECOND } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { MatchWorld } from '#core/world/match-world';
import { seatBots } from '../matches/match-seats';

export interface LadderRequest {
  modeId: string;
  seed: number;
  minutes: number;
  lowerTier: string;
  higherTier: string;
  /** The side that plays the higher tier. */
  side: PlayTeam;
}

/** How much the higher tier is ahead. */
export interface Lead {
  gold: number;
  kills: number;
  creeps: number;
}

export interface LadderResult {
  outcome: 'won' | 'lost' | 'open';
  minutes: number;
  /** After ten minutes, or at the end of a shorter match. */
  earlyLead: Lead;
  finalLead: Lead;
}

const EARLY_TICK = 600 * TICKS_PER_SECOND;

/** The heroes depend only on the seed, so its two matches differ only in which side plays the higher tier. */
export function playLadderMatch(request: LadderRequest): LadderResult {
  const { modeId, seed, minutes, lowerTier, higherTier, side } = request;
  const world = new MatchWorld({ modeId, seed });
  seatBots(world, { tiers: { blue: lowerTier, red: lowerTier, [side]: higherTier } });
  let earlyLead: Lead | undefined;
  while (!world.winner && world.timeSec < minutes * 60) {
    world.stepTick();
    world.drainEvents();
    if (world.tick === EARLY_TICK) earlyLead = measureLead(world.heroes, side);
  }
  const finalLead = measureLead(world.heroes, side);
  const outcome = !world.winner ? 'open' : world.winner === side ? 'won' : 'lost';
  return { outcome, minutes: world.timeSec / 60, earlyLead: earlyLead ?? finalLead, finalLead };
}

function measureLead(heroes: readonly Unit[], side: PlayTeam): Lead {
  const lead = (read: (hero: Unit) => number) =>
    heroes.reduce((sum, hero) => sum + (hero.team === side ? read(hero) : -read(hero)), 0);
  return {
    gold: lead((hero) => hero.totalGoldEarned),
    kills: lead((hero) => hero.kills),
    creeps: lead((hero) => hero.cs),
  };
}
