/*
 * Plays one match in a worker thread and posts a single result back. The match comes in through
 * `workerData` and starts as soon as the module loads, so each match needs its own worker. During
 * play the commanders' decisions are collected and blue's lead is noted once a second. Only
 * afterwards is each decision rated, because that takes the leads that followed it.
 */
import { parentPort, workerData } from 'node:worker_threads';
import type { MacroDecisionSample } from '#core/bots/command/commander-turn';
import { NeuralPolicy } from '#core/bots/policy/neural-policy';
import type { NeuralWeightsBundle } from '#core/bots/policy/neural-weights';
import { type PlayTeam, TICKS_PER_SECOND } from '#core/model/basics';
import { MatchWorld } from '#core/world/match-world';
import { seatBots } from '../match-seats';

/** One match for the training of the commander's network. */
export interface PolicyMatch {
  seed: number;
  /**
   * Limit in game time; the match ends earlier if somebody wins.
   */
  minutes: number;
  tier: string;
  /** Makes the commanders try orders that look a little worse. */
  explorationNoise: number;
  /** Plays for this side, against rules alone. */
  candidate?: { bundle: NeuralWeightsBundle; team: PlayTeam };
}

export interface PolicyMatchResult {
  seed: number;
  /**
   * Null if time ran out first.
   */
  winner: PlayTeam | null;
  /** Blue's share of all gold at the end. */
  blueGoldShare: number;
  samples: (MacroDecisionSample & { advantage: number })[];
}

/**
 * How far ahead of a decision its gain is measured.
 */
const HORIZON_SEC = 75;

parentPort!.postMessage(play(workerData as PolicyMatch));

function play({ seed, minutes, tier, explorationNoise, candidate }: PolicyMatch): PolicyMatchResult {
  const world = new MatchWorld({ seed });
  seatBots(world, { tiers: { blue: tier, red: tier } });
  for (const team of ['blue', 'red'] as const) world.ai.setNeuralPolicyMode(team, 'shadow');
  if (candidate) {
    world.ai.setNeuralPolicyRuntime(new NeuralPolicy(candidate.bundle));
    // Has to follow the loop above, which would otherwise put this team back into shadow mode.
    world.ai.setNeuralPolicyMode(candidate.team, 'neural');
  }
  const samples: MacroDecisionSample[] = [];
  // Without noise nothing is recorded, and the result has no samples.
  if (explorationNoise > 0) {
    world.ai.setTrajectoryRecorder({ explorationNoise, onMacroDecision: (sample) => samples.push(sample) });
  }
  /** Blue's lead, once a second. */
  const leads: number[] = [];
  while (!world.winner && world.timeSec < minutes * 60) {
    world.stepTick();
    world.drainEvents();
    if (world.tick % TICKS_PER_SECOND === 0) leads.push(blueLead(world));
  }
  // Times outside the match use the nearest recorded lead, and an empty list counts as 0.
  const leadAt = (sec: number): number =>
    leads[Math.min(leads.length - 1, Math.max(0, Math.round(sec)))] ?? 0;
  const wonLead = world.winner ? (world.winner === 'blue' ? 1.5 : -1.5) : 0;
  return {
    seed,
    winner: world.winner,
    blueGoldShare: goldShare(world),
    samples: samples.map((sample) => {
      // The horizon reaches the end of the match, so a win counts too. With 600 leads, a decision
      // at 550 looks ahead to 625: it is measured against the last lead, plus or minus 1.5 if
      // there is a winner. One at 500 gets no such bonus.
      const isDecided = sample.t + HORIZON_SEC >= leads.length;
      const gained = (isDecided ? wonLead : 0) + leadAt(sample.t + HORIZON_SEC) - leadAt(sample.t);
      // Leads are blue's, so the sign flips for red.
      return { ...sample, advantage: sample.team === 'blue' ? gained : -gained };
    }),
  };
}

/** What a lead is worth, in thousands of gold. */
function blueLead({ heroes, allStructures, jungle }: MatchWorld): number {
  let lead = 0;
  for (const { team, totalGoldEarned, xp } of heroes) {
    // A blue hero with 4000 gold and 2000 experience adds (4000 + 700) / 1000 = 4.7.
    lead += ((team === 'blue' ? 1 : -1) * (totalGoldEarned + 0.35 * xp)) / 1000;
  }
  for (const { team, alive, kind } of allStructures) {
    // A destroyed structure counts for the other side.
    if (!alive) lead += (team === 'red' ? 1 : -1) * (kind === 'inhibitor' ? 1.2 : 0.5);
  }
  return lead + 0.6 * (jungle.teamDragonTotal.blue - jungle.teamDragonTotal.red);
}

function goldShare({ heroes }: MatchWorld): number {
  let blue = 0;
  let all = 0;
  for (const { team, totalGoldEarned } of heroes) {
    all += totalGoldEarned;
    if (team === 'blue') blue += totalGoldEarned;
  }
  return blue / all;
}
