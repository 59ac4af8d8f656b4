import { type MacroOrder, macroOrderIndex } from '#core/bots/policy/macro-orders';
import { type MacroPolicyOutput, NeuralPolicy } from '#core/bots/policy/neural-policy';
import { Xoshiro128Random } from '#core/kernel/random-streams';
import type { PlayTeam } from '#core/model/basics';
import type { MatchWorld } from '#core/world/match-world';

/**
 * A decision in which the rules gave two orders similar scores, and a random choice determined which one the
 * side preferred for a while.
 */
export interface Trial {
  team: PlayTeam;
  atSec: number;
  /** What the commander knew before the random choice. */
  features: number[];
  favoured: MacroOrder;
  slighted: MacroOrder;
}

/** Long enough for a team to reach the place to which an order sends it. */
const TRIAL_SEC = 25;
/**
 * A network changes a score by about one point, so it can never change a decision with a larger difference
 * than this.
 */
const CLOSE_CALL = 8;
/** Points added to the favoured order: enough to be chosen, and to replace an order in progress. */
export const TRIAL_POINTS = 16;

/**
 * Replaces the network while both sides explore. The choice is random, so later differences are effects of
 * the order, not of a side having been ahead before.
 */
export class TrialPolicy extends NeuralPolicy {
  readonly trials: Trial[] = [];
  private readonly random: Xoshiro128Random;
  private readonly latest: Partial<Record<PlayTeam, Trial>> = {};

  constructor(private readonly world: MatchWorld) {
    super();
    this.random = new Xoshiro128Random(world.rng.seed);
  }

  /** Each commander always writes its features into the same list, which identifies it. */
  override inferMacro(features: Float32Array): MacroPolicyOutput {
    const { macroOut, world } = this;
    const team = features === world.ai.commanders.blue.macroFeatScratch ? 'blue' : 'red';
    const latest = this.latest[team];
    const trial = latest && world.timeSec < latest.atSec + TRIAL_SEC ? latest : this.begin(team, features);
    macroOut.active = true;
    macroOut.orderLogits.fill(0);
    if (trial) {
      macroOut.orderLogits[macroOrderIndex(trial.favoured)] = TRIAL_POINTS / 2;
      macroOut.orderLogits[macroOrderIndex(trial.slighted)] = -TRIAL_POINTS / 2;
    }
    return macroOut;
  }

  /**
   * Undefined unless the side's last decision was a close call. After each trial, one decision is left to the
   * rules, because the scores of those during a trial include its points.
   */
  private begin(team: PlayTeam, features: Float32Array): Trial | undefined {
    const isAfterTrial = this.latest[team] !== undefined;
    delete this.latest[team];
    const { candidateOrder, runnerUpOrder, top2EvGap } = this.world.ai.commanders[team].getPlan();
    if (isAfterTrial || !candidateOrder || !runnerUpOrder || candidateOrder === runnerUpOrder)
      return undefined;
    if (top2EvGap! > CLOSE_CALL) return undefined;
    const isBestFavoured = this.random.chance(0.5);
    const favoured = isBestFavoured ? candidateOrder : runnerUpOrder;
    const slighted = isBestFavoured ? runnerUpOrder : candidateOrder;
    const seen = Array.from(features, (value) => Math.round(value * 1000) / 1000 || 0);
    const trial = { team, atSec: this.world.timeSec, features: seen, favoured, slighted };
    this.latest[team] = trial;
    this.trials.push(trial);
    return trial;
  }
}
