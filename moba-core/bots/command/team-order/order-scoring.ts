import type { CommanderTurn, OrderChoice } from '#core/bots/command/commander-turn';
import type { MacroCoachDirective } from '#core/bots/command/team-plan';
import { type MacroOrder, macroOrderIndex } from '#core/bots/policy/macro-orders';
import {
  getDefaultNeuralPolicy,
  type MacroPolicyOutput,
  type NeuralPolicy,
} from '#core/bots/policy/neural-policy';
import { clamp } from '#core/kernel/geometry';
import type { LaneId, Vec2 } from '#core/model/basics';

export interface OrderCandidateOptions {
  immuneToNoise?: boolean;
  turn?: boolean;
  bait?: boolean;
  pullOff?: boolean;
  /** "top" by default. */
  tradeLane?: LaneId;
}

const PLAIN: OrderCandidateOptions = {};
const NO_SCORE = Number.NEGATIVE_INFINITY;

/**
 * Tracks the best order of a decision and the runner-up. The rules give each order a value between about 10
 * and 100; the network, a coach and random noise for weaker teams change it slightly.
 */
export class OrderScoring {
  readonly turn: CommanderTurn;
  readonly directive: MacroCoachDirective | null;
  /** Output of the neural network; undefined if it is disabled or has no result. */
  readonly policy: MacroPolicyOutput | undefined;
  best: OrderChoice | undefined;

  private readonly decidesByRules: boolean;
  private readonly styleStrength: number;
  private ruleScore = NO_SCORE;
  private blendedScore = NO_SCORE;
  private bestRuleOrder: MacroOrder | undefined;
  private bestBlendedOrder: MacroOrder | undefined;
  private availableMask = 0;

  constructor(turn: CommanderTurn) {
    const { options, commander, now, situation } = turn;
    const mode = options.policyMode ?? 'neural';
    this.turn = turn;
    this.directive = options.externalDirective ?? commander.getExternalDirective(now);
    this.decidesByRules = !isBlended(mode);
    this.policy =
      isBlended(mode) || mode === 'shadow'
        ? askPolicy(options.neuralPolicy ?? getDefaultNeuralPolicy(), turn)
        : undefined;
    this.styleStrength = Math.max(0, (situation.teamSkillElo - 0.35) / 0.65);
  }

  /** Scores an order proposed by the rules. `slot` is the number of the rule and determines its noise. */
  considerOrder(
    order: MacroOrder,
    utility: number,
    anchor: Vec2,
    slot: number,
    options: OrderCandidateOptions = PLAIN,
  ): void {
    const { immuneToNoise = false } = options;
    const ruleScore = utility + this.coachBonus(order) + this.noise(order, slot, immuneToNoise);
    const blendedScore = ruleScore + this.neuralTerm(order, immuneToNoise);
    this.availableMask |= 1 << macroOrderIndex(order);
    if (ruleScore > this.ruleScore) {
      this.ruleScore = ruleScore;
      this.bestRuleOrder = order;
    }
    if (blendedScore > this.blendedScore) {
      this.blendedScore = blendedScore;
      this.bestBlendedOrder = order;
    }

    const value = this.decidesByRules ? ruleScore : blendedScore;
    const { best } = this;
    if (best && value <= best.value) {
      if (!best.runnerUp || value > best.runnerUp.value) best.runnerUp = { order, value };
      return;
    }
    this.best = {
      order,
      anchor,
      value,
      tradeLane: options.tradeLane ?? 'top',
      turn: options.turn ?? false,
      bait: options.bait ?? false,
      pullOff: options.pullOff ?? false,
      availableMask: 0,
      ...(best && { runnerUp: { order: best.order, value: best.value } }),
    };
  }

  /**
   * The best order, with data about all candidates. There is always at least one: laning, or the only lane.
   */
  finish(): OrderChoice {
    const choice = this.best!;
    choice.bestRuleOrder = this.bestRuleOrder!;
    choice.bestBlendedOrder = this.bestBlendedOrder!;
    choice.availableMask = this.availableMask;
    return choice;
  }

  private coachBonus(order: MacroOrder): number {
    if (this.directive?.primaryOrder !== order) return 0;
    const { aggression } = this.directive;
    // Limited, because advice from outside must not be able to force an order.
    return 16 + 6 * (Number.isFinite(aggression) ? clamp(aggression!, 0, 1) : 0);
  }

  private noise(order: MacroOrder, slot: number, immuneToNoise: boolean): number {
    const { team, now, options, situation } = this.turn;
    const isBlue = team === 'blue';
    const exploration = options.trajectoryRecorder?.explorationNoise ?? 0;
    let noise = 0;
    if (exploration > 0) {
      const moment = Math.floor(2 * now);
      noise += hashNoise(moment, macroOrderIndex(order), isBlue ? 73 : 811) * exploration;
    }
    const { utilityNoise } = situation.cognition;
    if (!immuneToNoise && utilityNoise > 0.5) {
      noise += hashNoise(Math.floor(now / 6), slot, isBlue ? 131 : 977) * utilityNoise * 0.55;
    }
    return noise;
  }

  private neuralTerm(order: MacroOrder, immuneToNoise: boolean): number {
    const { policy } = this;
    if (!policy) return 0;
    const logit = policy.orderLogits[macroOrderIndex(order)]!;
    return (immuneToNoise && logit < 0 ? logit * 0.25 : logit) + this.stylePush(order, policy);
  }

  private stylePush(order: MacroOrder, policy: MacroPolicyOutput): number {
    const { now, situation } = this.turn;
    switch (order) {
      case 'GROUP_FIGHT':
        if (now < 840 && situation.enemyTurretCount > 8 && !situation.ownBuffed) return 0;
        return policy.aggression * 3 * this.styleStrength;
      case 'JOIN_SKIRMISH':
      case 'BACKDOOR':
        return policy.aggression * 3 * this.styleStrength;
      case 'CONTEST_DRAGON':
      case 'CONTEST_BARON':
      case 'CONTEST_HERALD':
      case 'PREPARE_DRAGON':
      case 'PREPARE_BARON':
        return policy.objCommit * 3.4 * this.styleStrength;
      case 'SPLIT_PUSH':
      case 'CROSS_MAP_TRADE':
        return policy.splitBias * 3 * this.styleStrength;
      default:
        return 0;
    }
  }
}

/** Whether the network influences the choice; in "shadow" mode its output is only recorded. */
export function isBlended(mode: string): boolean {
  return mode === 'neural' || mode === 'macro_only';
}

function askPolicy(
  policy: NeuralPolicy,
  { commander, situation }: CommanderTurn,
): MacroPolicyOutput | undefined {
  const output = policy.inferMacro(commander.macroFeatScratch, situation.teamSkillElo);
  return output.active ? output : undefined;
}

/** Deterministic noise between -1 and 1 for the same three numbers. */
function hashNoise(a: number, b: number, salt: number): number {
  const hash = (Math.imul(a, 2654435761) ^ Math.imul(b, 2246822519) ^ salt) >>> 0;
  return (hash % 1000) / 500 - 1;
}
