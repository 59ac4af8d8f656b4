import type { TrajectoryRecorder } from '#core/bots/command/commander-turn';
import { type MacroOrder, macroOrderIndex } from '#core/bots/policy/macro-orders';
import { type MacroPolicyOutput, NeuralPolicy } from '#core/bots/policy/neural-policy';
import { Xoshiro128Random } from '#core/kernel/random-streams';
import type { PlayTeam } from '#core/model/basics';
import type { MatchWorld } from '#core/world/match-world';

/** The rules rated two orders almost alike, and a coin decided which of them the side preferred for a while. */
export interface Trial {
  team: PlayTeam;
  atSec: number;
  /** What the commander saw before the coin fell. */
  features: number[];
  favoured: MacroOrder;
  slighted: MacroOrder;
}

/** Long enough for a team to walk to where an order sends it. */
const TRIAL_SEC = 25;
/** A network moves a score by about one point: calls that are less close than this it can never turn. */
const CLOSE_CALL = 8;
/** The favoured order gains this many points on the other: enough to win the call, and to end an order that is held. */
export const TRIAL_POINTS = 16;

/**
 * Stands in for the network while both sides explore. The coin knows nothing of the match, so whatever goes with it in
 * the further course is its effect, and never merely the mark of a side that was ahead anyway.
 */
export class TrialPolicy extends NeuralPolicy implements TrajectoryRecorder {
  readonly trials: Trial[] = [];
  private readonly random: Xoshiro128Random;
  private readonly latest: Partial<Record<PlayTeam, Trial>> = {};
  /** Of each side's last decision. */
  private readonly scores = { blue: new Map<MacroOrder, number>(), red: new Map<MacroOrder, number>() };

  constructor(private readonly world: MatchWorld) {
    super();
    this.random = new Xoshiro128Random(world.rng.seed);
  }

  onOrderScored(team: PlayTeam, order: MacroOrder, ruleScore: number): void {
    const scores = this.scores[team];
    scores.set(order, Math.max(ruleScore, scores.get(order) ?? ruleScore));
  }

  /** A commander is known by its features, which it always writes into the same list. */
  override inferMacro(features: Float32Array): MacroPolicyOutput {
    const { macroOut, world } = this;
    const team = features === world.ai.commanders.blue.macroFeatScratch ? 'blue' : 'red';
    const latest = this.latest[team];
    const trial = latest && world.timeSec < latest.atSec + TRIAL_SEC ? latest : this.begin(team, features);
    this.scores[team].clear();
    macroOut.active = true;
    macroOut.orderLogits.fill(0);
    if (trial) {
      macroOut.orderLogits[macroOrderIndex(trial.favoured)] = TRIAL_POINTS / 2;
      macroOut.orderLogits[macroOrderIndex(trial.slighted)] = -TRIAL_POINTS / 2;
    }
    return macroOut;
  }

  /** Nothing unless the side's last decision was a close call. */
  private begin(team: PlayTeam, features: Float32Array): Trial | undefined {
    const [best, second] = [...this.scores[team]].sort(([, a], [, b]) => b - a);
    if (!best || !second || best[1] - second[1] > CLOSE_CALL) return undefined;
    const [[favoured], [slighted]] = this.random.chance(0.5) ? [best, second] : [second, best];
    const seen = Array.from(features, (value) => Math.round(value * 1000) / 1000 || 0);
    const trial = { team, atSec: this.world.timeSec, features: seen, favoured, slighted };
    this.latest[team] = trial;
    this.trials.push(trial);
    return trial;
  }
}
