import { MACRO_ORDERS } from '#core/bots/policy/macro-orders';
import { type MacroPolicyOutput, NeuralPolicy } from '#core/bots/policy/neural-policy';
import { Xoshiro128Random } from '#core/kernel/random-streams';
import type { PlayTeam } from '#core/model/basics';
import type { MatchWorld } from '#core/world/match-world';
import { MACRO_OUTPUT_COUNT } from './macro-net';

/** For a while a commander was given advice that coins had decided. */
export interface Trial {
  team: PlayTeam;
  atSec: number;
  /** What the commander saw before the coins fell. */
  features: number[];
  /** 1 or -1 for each output of the network. */
  coins: number[];
}

/** Long enough for a team to walk to where an order sends it. */
const TRIAL_SEC = 25;
/**
 * A network may move a score by about one point, which changes so little that no affordable number of matches would
 * show what it brings. Trials speak this many times as loudly as it can for the most skilled side.
 */
export const TRIAL_LOUDNESS = 9;
const MOST = { logit: 0.63, style: 0.18 };

/**
 * Stands in for the network while both sides explore. Coins know nothing of the match, so whatever goes with them in
 * its further course is their effect, and never merely the mark of a side that was ahead anyway.
 */
export class TrialPolicy extends NeuralPolicy {
  private readonly random: Xoshiro128Random;
  private readonly running: Partial<Record<PlayTeam, Trial>> = {};

  constructor(
    private readonly world: MatchWorld,
    private readonly trials: Trial[],
  ) {
    super();
    this.random = new Xoshiro128Random(world.rng.seed);
  }

  override inferMacro(features: Float32Array): MacroPolicyOutput {
    const { coins } = this.trialFor(features);
    const { macroOut } = this;
    const orders = MACRO_ORDERS.length;
    for (let i = 0; i < orders; i++) macroOut.orderLogits[i] = coins[i]! * MOST.logit * TRIAL_LOUDNESS;
    macroOut.aggression = coins[orders]! * MOST.style * TRIAL_LOUDNESS;
    macroOut.objCommit = coins[orders + 1]! * MOST.style * TRIAL_LOUDNESS;
    macroOut.splitBias = coins[orders + 2]! * MOST.style * TRIAL_LOUDNESS;
    macroOut.baitProb = coins[orders + 3]! > 0 ? 1 : 0;
    macroOut.active = true;
    return macroOut;
  }

  /** A commander is known by its features, which it always writes into the same list. */
  private trialFor(features: Float32Array): Trial {
    const { ai, timeSec } = this.world;
    const team = features === ai.commanders.blue.macroFeatScratch ? 'blue' : 'red';
    const running = this.running[team];
    if (running && timeSec < running.atSec + TRIAL_SEC) return running;
    const trial: Trial = {
      team,
      atSec: timeSec,
      features: Array.from(features, (value) => Math.round(value * 1000) / 1000 || 0),
      coins: Array.from({ length: MACRO_OUTPUT_COUNT }, () => (this.random.chance(0.5) ? 1 : -1)),
    };
    this.running[team] = trial;
    this.trials.push(trial);
    return trial;
  }
}
