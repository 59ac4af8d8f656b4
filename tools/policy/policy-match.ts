import { NeuralPolicy } from '#core/bots/policy/neural-policy';
import type { NeuralWeightsBundle } from '#core/bots/policy/neural-weights';
import { enemyTeam, type PlayTeam, TICKS_PER_SECOND } from '#core/model/basics';
import { MatchWorld } from '#core/world/match-world';
import { seatBots } from '../matches/match-seats';
import { type Trial, TrialPolicy } from './trial-policy';

export interface PolicyMatch {
  seed: number;
  tier: string;
  minutes: number;
  /**
   * The network under test and its team; the other team uses only the rules. Without it, both sides run
   * trials.
   */
  candidate?: { bundle: NeuralWeightsBundle; team: PlayTeam };
}

export interface PlayedPolicyMatch {
  seed: number;
  winner: PlayTeam | null;
  /** Blue's lead, valued in gold, every `LEAD_EVERY_SEC` from the start, and at the end. */
  leads: number[];
  trials: Trial[];
  /** Share of the candidate's decisions in which the rules alone would have chosen a different order. */
  overruledShare: number;
}

export const LEAD_EVERY_SEC = 5;

/** Value in gold, in addition to the gold that each pays. */
const WORTH = { xp: 0.35, turret: 500, inhibitor: 1200, dragon: 600 };

export function playPolicyMatch({ seed, tier, minutes, candidate }: PolicyMatch): PlayedPolicyMatch {
  const world = new MatchWorld({ seed });
  const { ai } = world;
  seatBots(world, { tiers: { blue: tier, red: tier } });
  const explorer = new TrialPolicy(world);
  ai.setNeuralPolicyRuntime(candidate ? new NeuralPolicy(candidate.bundle) : explorer);
  if (candidate) ai.setNeuralPolicyMode(enemyTeam(candidate.team), 'off');

  const leads: number[] = [];
  while (!world.winner && world.timeSec < minutes * 60) {
    if (world.tick % (LEAD_EVERY_SEC * TICKS_PER_SECOND) === 0) leads.push(blueLead(world));
    world.stepTick();
    world.drainEvents();
  }
  leads.push(blueLead(world));
  const { neuralOverrideCount, decisionSeq } = ai.commanders[candidate?.team ?? 'blue'];
  return {
    seed,
    winner: world.winner,
    leads,
    trials: explorer.trials,
    overruledShare: neuralOverrideCount / decisionSeq,
  };
}

function blueLead({ heroes, allStructures, jungle }: MatchWorld): number {
  let lead = WORTH.dragon * (jungle.teamDragonTotal.blue - jungle.teamDragonTotal.red);
  for (const { team, totalGoldEarned, xp } of heroes) {
    lead += (team === 'blue' ? 1 : -1) * (totalGoldEarned + WORTH.xp * xp);
  }
  for (const { team, alive, kind } of allStructures) {
    if (!alive) lead += (team === 'red' ? 1 : -1) * (kind === 'inhibitor' ? WORTH.inhibitor : WORTH.turret);
  }
  return Math.round(lead);
}
